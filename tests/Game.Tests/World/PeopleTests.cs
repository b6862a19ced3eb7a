using System.Numerics;

namespace Game.Tests;

public class PeopleTests
{
    private readonly PlayerController hero = ArmedHero.Create();

    public PeopleTests()
    {
        hero.Object.Tag = "Player";
        hero.Object.Layer = Layer.Player;
        hero.Object.Add<CapsuleCollider>();
        hero.Transform.Position = new(500, 0, 500);
        ST.GameplayManager.activeWorldLevel = 1;
        TestGame.AddWorld();
        ST.SaveManager.playerProgressData.questSaveData = new() { completedQuestIds = [0, 1, 2] };
    }

    private static QVNpc AddVendor()
    {
        var vendor = Templates.Get("PawlineTailswagPerson")!.Instantiate(new Vector3(0, 0, 0)).Get<QVNpc>()!;
        vendor.isWorldVendor = true;
        vendor.vendorType = VendorType.PetVendor;
        TestInput.Wait(0.1);
        return vendor;
    }

    [Fact]
    public void Vendor_greets_the_hero_and_gets_annoyed_if_he_returns_too_often()
    {
        var vendor = AddVendor();
        Assert.Equal("Pet Trainer", vendor.GetPoiStatus()!.Value.text);
        for (int visit = 1; visit <= 9; visit++)
        {
            hero.Transform.Position = new(1, 0, 1);
            TestInput.Wait(0.3);
            Assert.Equal(visit, vendor.annoyedCount);
            Assert.True(Scene.FindFirst<BottomPopUpController>() is { isDone: false });
            hero.Transform.Position = new(50, 0, 1);
            TestInput.Wait(0.3);
            Assert.True(Scene.FindFirst<BottomPopUpController>() is not { isDone: false });
        }
        Assert.Equal(ST.GetLocalizedString(LocalizationTable.Generic, "npc_talk_veryannoyed_1"), vendor.bubbleText.Text);
        TestInput.Wait(8.5);
        Assert.Equal(0, vendor.annoyedCount);
        Assert.True(vendor.nameText.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Name_fades_while_the_hero_fights_next_to_the_NPC()
    {
        var vendor = AddVendor();
        hero.Transform.Position = new(1, 0, 1);
        hero.targeter = hero.Object.Add<Targeter>();
        var enemy = TestGame.AddEnemy(new(3, 0, 1));
        (enemy.state, enemy.activeTarget, enemy.isTestDummy) = (EnemyState.Combat, hero, true);
        TestInput.Wait(0.5);
        Assert.Equal(1, vendor.nameText.Strength);
        enemy.isTestDummy = false;
        TestInput.Wait(0.5);
        Assert.Equal(0, vendor.nameText.Strength);
        hero.Transform.Position = new(50, 0, 1);
        TestInput.Wait(0.5);
        Assert.Equal(1, vendor.nameText.Strength);
    }

    [Fact]
    public void Vendor_shows_no_new_prompt_while_the_last_one_is_closing()
    {
        var smith = Templates.Get("ZarivorSteelbenderPerson")!.Instantiate(new Vector3(0, 0, 0));
        smith.Active = false;
        smith.Add<AutoSetupAugmentVendor>().npc = smith.Get<QVNpc>()!;
        smith.Active = true;
        TestInput.Wait(0.1);
        Assert.True(IsOfferingAt(1));
        Assert.False(IsOfferingAt(50));
        Assert.False(IsOfferingAt(1));
        Assert.False(IsOfferingAt(50));
        TestInput.Wait(0.3);
        Assert.True(IsOfferingAt(1));

        bool IsOfferingAt(float x)
        {
            hero.Transform.Position = new(x, 0, 1);
            TestInput.Wait(0.15);
            return Scene.FindAll<BottomPopUpController>().Any(static offer => !offer.isDone);
        }
    }

    [Fact]
    public void Vendor_turns_toward_the_hero()
    {
        hero.Transform.Position = new(50, 0, 0);
        var smith = Templates.Get("ZarivorSteelbenderPerson")!.Instantiate(Vector3.Zero);
        smith.Active = false;
        smith.Add<AutoSetupAugmentVendor>().npc = smith.Get<QVNpc>()!;
        smith.Active = true;
        TestInput.Wait(0.1);
        hero.Transform.Position = new(3, 0, 0);
        TestInput.Wait(1);
        Assert.True(smith.Get<QVNpc>()!.body.Forward.X > 0.95f);
    }

    /// <summary>Each registration delays the next update of the map by a second, so the status query must not register the NPC again.</summary>
    [Fact]
    public void Querying_the_status_of_an_NPC_does_not_delay_new_points_on_the_map()
    {
        var published = new List<MapPoiType>();
        ST.MapManager.OnPoiRegistered += (_, type) => published.Add(type);
        ST.QuestManager.Started();
        var npc = ST.QuestManager.GetExistingQuestNpc(3)!;
        for (int i = 0; i < 6; i++)
        {
            npc.GetPoiStatus();
            TestInput.Wait(0.4);
        }
        Assert.Equal([MapPoiType.QuestPickUpMain], published);
        ST.QuestManager.StartQuestById(3);
        TestInput.Wait(1.2);
        Assert.DoesNotContain(npc, ST.MapManager.GetPois().Keys);
    }

    [Fact]
    public void Name_of_an_NPC_who_leaves_while_speaking_disappears()
    {
        ST.QuestManager.Started();
        var npc = ST.QuestManager.GetExistingQuestNpc(3)!;
        npc.Speak("Hurry!");
        npc.QuestNpcDone();
        TestInput.Wait(5);
        Assert.False(npc.nameText.Object.ActiveInHierarchy);
    }

    /// <summary>While an NPC speaks, his quest mark is hidden.</summary>
    [Fact]
    public void Quest_mark_hovers_as_before_when_its_NPC_has_spoken()
    {
        ST.QuestManager.Started();
        var npc = ST.QuestManager.GetExistingQuestNpc(3)!;
        var mark = npc.activeMark!.GetInChildren<GenericAnimator>()!;
        TestInput.WaitUntil(() => mark.Transform.LocalPosition.Y > 0.9f * mark.hoverAmplitude);
        npc.Speak("Hi!");
        TestInput.Wait(0.1);
        TestInput.WaitUntil(() => mark.Object.ActiveInHierarchy);
        TestInput.Wait(1);
        float lowest = float.MaxValue;
        for (int i = 0; i < 20; i++, TestInput.Wait(0.1))
            lowest = MathF.Min(lowest, mark.Transform.LocalPosition.Y);
        Assert.InRange(lowest, 0, 0.1f * mark.hoverAmplitude);
    }

    [Fact]
    public void Quest_mark_stays_hidden_if_the_player_accepts_the_quest_while_its_NPC_speaks()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(3);
        ST.GameplayManager.playerLevelController.playerLevel = 2;
        ST.QuestManager.Started();
        var npc = ST.QuestManager.GetExistingQuestNpc(4)!;
        npc.Speak("Over here!");
        ST.QuestManager.StartQuestById(4);
        TestInput.Wait(1);
        Assert.False(npc.activeMark!.Active);
        TestInput.Wait(5);
        Assert.True(npc.activeMark.Active);
    }

    [Fact]
    public void Quest_listener_activates_its_objects_when_the_quest_starts()
    {
        var lamp = SceneObject.Create("Lamp");
        lamp.Active = false;
        var holder = SceneObject.Create("Holder");
        holder.Active = false;
        var listener = holder.Add<QuestListener>();
        listener.questId = 3;
        listener.listenerType = QuestListenerType.OnStart;
        listener.controlledObjects.Add(lamp);
        holder.Active = true;
        ST.QuestManager.Started();
        TestInput.Wait(0.1);
        Assert.False(lamp.Active);
        ST.QuestManager.StartQuestById(3);
        Assert.True(lamp.Active);
    }
}
