using System.Numerics;

namespace Game.Tests;

/// <summary>Runs of the rift as somebody plays them who is strong enough: from the door in the world back to it.</summary>
public class RiftRunTests
{
    private const double Frame = 1 / 25.0;
    private static readonly Vector3 door = new(28.5f, 0, -26.5f);

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    private static PlayerController Hero => ST.GameplayManager.player;

    private static PlayerEternalRiftData Record => ST.SaveManager.playerProgressData.eternalRiftData;

    [Fact]
    public void A_won_run_leads_through_all_floors_and_back_to_the_door()
    {
        GoInside();
        for (int floor = 1; floor <= 3; floor++)
        {
            Assert.Equal((floor, floor), (Rift.floorCount, Record.lastSavedSession!.floorCount));
            Until(() => Rift.activeFloorEnded, () => Fight());
            if (floor == 3)
                break;
            Until(() => Rift.floorTransitioning, () => WalkTo(new(0, 0, 6)));
            Until(() => !Rift.floorTransitioning);
        }
        Assert.Equal((1, null), (Record.highestCompletedLevel.Value, Record.lastSavedSession));
        Until(() => Scene.Find("EternalRiftGate") is not null, () => WalkTo(default));
        Until(() => Scene.FindFirst<EternalRiftEndPanel>() is not null, () => WalkTo(new(0, 0, 10)));
        TestInput.HoldStick(default);
        Wait(1);
        TestInput.Click("LeaveRiftButton");
        ComeHome();
        Assert.True(ST.QuestManager.IsQuestObjectivesComplete(18));
        Assert.Equal(1, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.EternalRift));
    }

    /// <summary>In front of the door, with the quest that leads through it.</summary>
    private static void Land()
    {
        Authoring.Register(typeof(RootManager).Assembly);
        GameLoop.Reset();
        Log.Clear();
        Rng.Seed(3);
        var start = SceneObject.Create("Start");
        start.Active = false;
        start.Transform.Position = new(24, 0.2f, -22);
        start.Add<PathService>();
        var game = start.Add<TestGround>();
        (game.opensWorld, game.withLanding, game.weapon, game.heroLevel, game.questsDone, game.takesQuests) = ("World1", false, 8, 25, 17, true);
        start.Active = true;
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads = true;
        GameLoop.Step(Frame);
        Hero.Transform.SetParent(null);
        Hero.Object.SurvivesSceneLoads = true;
        ST.TutorialManager.MarkAsCompleteTutorial("EternalRiftInterfaceTutorial");
        Preferences.Delete("AutoSelectRiftUpgrades");
        Preferences.Delete("EternalRiftSpeedModeSpeed");
    }

    private static void GoInside()
    {
        Land();
        Until(() => Scene.FindFirst<BottomPopUpController>() is not null, () => WalkTo(door));
        TestInput.HoldStick(default);
        Wait(1);
        TestInput.Click("ActionButton");
        Until(() => Scene.FindFirst<EternalRiftInterfaceRework>() is not null);
        Wait(1);
        TestInput.Click("EnterButton");
        Until(() => Scene.FindFirst<EternalRiftStartingUiController>() is not null);
        Wait(1);
        TestInput.Click("ReadyButton");
        Until(() => Rift.canExit);
    }

    private static void ComeHome()
    {
        Until(() => ST.GameplayManager.gameMode == GameMode.OpenWorld && Hero.CanOperate);
        Assert.True(Vector3.Distance(Hero.Transform.Position, door) < 12, $"{Hero.Transform.Position}");
        Assert.Null(Rift.activeRiftData);
        Assert.Equal((1, false), (Time.Scale, Hero.isImmune));
        Assert.Empty(Log.Entries.Where(entry => entry.Level == LogLevel.Error).Select(entry => entry.Text));
    }

    /// <summary>Strikes everybody down who has come, and takes the first upgrade of each choice.</summary>
    private static void Fight()
    {
        if (Scene.FindFirst<ERTemporaryUpgradeHolder>() is { button.Reacts: true } card)
            TestInput.Click(card.button.Rect.ToScreen(default));
        if (Time.Frame % 10 == 0)
            foreach (var enemy in ST.EnemyManager.activeEnemies.ToArray())
                if (enemy.Alive() && enemy.CanBeTargeted && enemy.genericType != EnemyGenericType.Crate)
                    Hero.DealDamage(enemy, 1e9f, ignoreArmor: true);
    }

    private static void WalkTo(Vector3 place)
    {
        var way = (place - Hero.Transform.Position).Flat();
        var camera = GameCamera.World!.Transform;
        TestInput.HoldStick(new Vector2(Vector3.Dot(way, camera.Right.Flat().Unit()), Vector3.Dot(way, camera.Forward.Flat().Unit())).Unit());
    }

    private static void Until(Func<bool> condition, Action? meanwhile = null, double most = 120)
    {
        double since = Time.RealNow;
        while (!condition())
        {
            Assert.True(Time.RealNow - since < most, $"It never comes true: hero at {Hero.Transform.Position}, can operate: {Hero.CanOperate}, 18: {ST.QuestManager.IsQuestActive(18)}, floor {Rift.floorCount}, to kill {Rift.activeWaveExactAmountToKill}, enemies {ST.EnemyManager.activeEnemies.Count}. {string.Join("; ", Log.Entries.Where(entry => entry.Level >= LogLevel.Warning).TakeLast(6).Select(entry => entry.Text))}");
            if (Time.Frame % 30 == 0)
                Playing.SetHealth(Hero, 1e7f);
            meanwhile?.Invoke();
            GameLoop.Step(Frame);
        }
    }

    private static void Wait(double seconds)
    {
        double end = Time.RealNow + seconds;
        Until(() => Time.RealNow >= end);
    }
}
