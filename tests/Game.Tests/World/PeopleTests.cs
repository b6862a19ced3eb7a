using System.Numerics;

namespace Game.Tests;

public class PeopleTests
{
    private readonly PlayerController hero = Armed.Hero();

    public PeopleTests()
    {
        hero.Object.Tag = "Player";
        hero.Object.Layer = Layer.Player;
        hero.Object.Add<CapsuleCollider>();
        hero.Transform.Position = new(500, 0, 500);
        ST.GameplayManager.activeWorldLevel = 1;
        var world = SceneObject.Create("World");
        world.Add<WorldManager>().world = world.Transform;
        ST.SaveManager.playerProgressData.questSaveData = new() { completedQuestIds = [0, 1, 2] };
    }

    private static QVNpc AddVendor()
    {
        var vendor = Templates.Get("PawlineTailswagPerson")!.Instantiate(new Vector3(0, 0, 0)).Get<QVNpc>()!;
        (vendor.isWorldVendor, vendor.vendorType) = (true, VendorType.PetVendor);
        Playing.Run(0.1);
        return vendor;
    }

    [Fact]
    public void A_vendor_greets_who_comes_and_loses_patience_with_who_comes_again_and_again()
    {
        var vendor = AddVendor();
        Assert.Equal("Pet Trainer", vendor.GetPoiStatus()!.Value.text);
        for (int visit = 1; visit <= 9; visit++)
        {
            hero.Transform.Position = new(1, 0, 1);
            Playing.Run(0.3);
            Assert.Equal(visit, vendor.annoyedCount);
            Assert.True(Scene.FindFirst<BottomPopUpController>() is { isDone: false });
            hero.Transform.Position = new(50, 0, 1);
            Playing.Run(0.3);
            Assert.True(Scene.FindFirst<BottomPopUpController>() is not { isDone: false });
        }
        Assert.Equal(ST.GetLocalizedString(LocalizationTable.Generic, "npc_talk_veryannoyed_1"), vendor.bubbleText.Text);
        Playing.Run(8.5);
        Assert.Equal(0, vendor.annoyedCount);
        Assert.True(vendor.nameText.Object.ActiveInHierarchy);
    }

    [Fact]
    public void A_craftsman_offers_nothing_new_while_his_last_offer_slides_away()
    {
        var smith = Templates.Get("ZarivorSteelbenderPerson")!.Instantiate(new Vector3(0, 0, 0));
        smith.Active = false;
        smith.Add<AutoSetupAugmentVendor>().npc = smith.Get<QVNpc>()!;
        smith.Active = true;
        Playing.Run(0.1);
        Assert.True(IsOfferingAt(1));
        Assert.False(IsOfferingAt(50));
        Assert.False(IsOfferingAt(1));
        Assert.False(IsOfferingAt(50));
        Playing.Run(0.3);
        Assert.True(IsOfferingAt(1));

        bool IsOfferingAt(float x)
        {
            hero.Transform.Position = new(x, 0, 1);
            Playing.Run(0.15);
            return Scene.FindAll<BottomPopUpController>().Any(static offer => !offer.isDone);
        }
    }

    [Fact]
    public void A_craftsman_looks_at_whom_he_speaks_to()
    {
        hero.Transform.Position = new(50, 0, 0);
        var smith = Templates.Get("ZarivorSteelbenderPerson")!.Instantiate(Vector3.Zero);
        smith.Active = false;
        smith.Add<AutoSetupAugmentVendor>().npc = smith.Get<QVNpc>()!;
        smith.Active = true;
        Playing.Run(0.1);
        hero.Transform.Position = new(3, 0, 0);
        Playing.Run(1);
        Assert.True(smith.Get<QVNpc>()!.body.Forward.X > 0.95f);
    }

    /// <summary>Each registration puts the map's next batch off by a second.</summary>
    [Fact]
    public void An_open_map_that_asks_people_for_news_still_gets_new_points()
    {
        var published = new List<MapPoiType>();
        ST.MapManager.OnPoiRegistered += (_, type) => published.Add(type);
        ST.QuestManager.Started();
        var npc = ST.QuestManager.GetExistingQuestNpc(3)!;
        for (int i = 0; i < 6; i++)
        {
            npc.GetPoiStatus();
            Playing.Run(0.4);
        }
        Assert.Equal([MapPoiType.QuestPickUpMain], published);
        ST.QuestManager.StartQuestById(3);
        Playing.Run(1.2);
        Assert.DoesNotContain(npc, ST.MapManager.GetPois().Keys);
    }

    [Fact]
    public void Who_leaves_while_he_speaks_takes_his_name_along()
    {
        ST.QuestManager.Started();
        var npc = ST.QuestManager.GetExistingQuestNpc(3)!;
        npc.Speak("Hurry!");
        npc.QuestNpcDone();
        Playing.Run(5);
        Assert.False(npc.nameText.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Things_of_the_world_follow_a_quest()
    {
        var lamp = SceneObject.Create("Lamp");
        lamp.Active = false;
        var holder = SceneObject.Create("Holder");
        holder.Active = false;
        var listener = holder.Add<QuestListener>();
        (listener.questId, listener.listenerType) = (3, QuestListenerType.OnStart);
        listener.controlledObjects.Add(lamp);
        holder.Active = true;
        ST.QuestManager.Started();
        Playing.Run(0.1);
        Assert.False(lamp.Active);
        ST.QuestManager.StartQuestById(3);
        Assert.True(lamp.Active);
    }
}
