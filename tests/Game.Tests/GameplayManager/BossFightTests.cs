using System.Numerics;

namespace Game.Tests;

/// <summary>Tests how GameplayManager starts and ends boss fights.</summary>
public class BossFightTests
{
    private readonly PlayerController hero = TestGame.StartWithHero();
    private readonly List<string> events = [];

    public BossFightTests()
    {
        TestGame.AddWorld();
        Hub.seasonalEventsController = hero.Object.Add<SeasonalEventsController>();
        Hub.OnBossFightStart += _ => events.Add("start");
        Hub.OnBossFightEnd += () => events.Add("end");
    }

    private static GameplayManager Hub => ST.GameplayManager;

    private static EnemyBoss CreateBoss(float z)
    {
        var bossObject = SceneObject.Create("Boss");
        bossObject.Transform.Position = new(0, 0, z);
        var boss = bossObject.Add<EnemyBoss>();
        boss.type = EnemyType.BossGravemaw;
        boss.headTransform = bossObject.Transform;
        boss.Enabled = false;
        return boss;
    }

    [Fact]
    public void Camera_returns_to_the_hero_without_a_jerk()
    {
        Hub.SetBossHealthBar(CreateBoss(9));
        TestInput.Wait(3);
        var view = ST.CameraManager.Camera(CameraState.Default);
        var before = view.Transform.Position;
        Hub.ResetBossHealthBar();
        TestInput.Wait(2 / 60.0);
        Assert.InRange(Vector3.Distance(before, view.Transform.Position), 0, 0.4f);
        TestInput.Wait(2);
        Assert.Same(Hub.player.Transform, view.Follow);
    }

    [Fact]
    public void Only_one_boss_fight_is_active_at_a_time()
    {
        var first = CreateBoss(5);
        Hub.ResetBossHealthBar();
        Hub.SetBossHealthBar(first);
        Hub.SetBossHealthBar(CreateBoss(9));
        Assert.True(Hub.IsInBossFight());
        Assert.Same(first, Hub.activeBossFight);
        Hub.ResetBossHealthBar();
        Hub.ResetBossHealthBar();
        Assert.False(Hub.IsInBossFight());
        Assert.Equal(["start", "end"], events);
    }

    [Fact]
    public void Victory_slows_time_down_for_a_few_seconds()
    {
        var boss = CreateBoss(5);
        Hub.BossDefeated(boss).Forget();
        Hub.BossDefeated(boss).Forget();
        TestInput.Wait(1.3);
        Assert.Equal(0.4f, Time.Scale, 3);
        Assert.Equal(CameraState.Win, ST.CameraManager.currentCameraState);
        Assert.True(hero.isImmune);
        Assert.Equal(["Boss defeated!", boss.bossName], Scene.FindAll<WorldLabel>().Select(l => l.Text).Where(t => t.Length > 0).Order());
        // The hero may stand in front of the boss.
        Assert.DoesNotContain(Scene.FindAll<WorldLabel>(), l => l.Text.Length > 0 && l.Transform.Position.Y < 3);
        boss.Object.DestroyNow();
        TestInput.Wait(4);
        Assert.Equal(1, Time.Scale, 3);
        Assert.Equal(CameraState.Default, ST.CameraManager.currentCameraState);
        Assert.DoesNotContain(Scene.FindAll<WorldLabel>(), l => l.Text.Length > 0);
    }

    /// <summary>He can still drown or fall, although he is immune.</summary>
    [Fact]
    public void Camera_keeps_showing_a_hero_who_dies_during_the_celebration()
    {
        Hub.BossDefeated(CreateBoss(5)).Forget();
        TestInput.Wait(1.3);
        ST.CameraManager.SwitchCameraTo(CameraState.Lose);
        TestInput.Wait(4);
        Assert.Equal((1, CameraState.Lose), (Time.Scale, ST.CameraManager.currentCameraState));
    }
}
