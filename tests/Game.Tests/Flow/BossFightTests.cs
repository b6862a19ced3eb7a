using System.Numerics;

namespace Game.Tests;

/// <summary>What the hub makes of a fight with a boss.</summary>
public class BossFightTests
{
    private readonly PlayerController hero = Playing.StartFight();
    private readonly List<string> told = [];

    public BossFightTests()
    {
        SceneObject.Create("Worlds").Add<WorldManager>().world = SceneObject.Create("World").Transform;
        Hub.seasonalEventsController = hero.Object.Add<SeasonalEventsController>();
        Hub.OnBossFightStart += _ => told.Add("start");
        Hub.OnBossFightEnd += () => told.Add("end");
    }

    private static GameplayManager Hub => ST.GameplayManager;

    private static EnemyBoss Boss(float z)
    {
        var made = SceneObject.Create("Boss");
        made.Transform.Position = new(0, 0, z);
        var boss = made.Add<EnemyBoss>();
        (boss.type, boss.headTransform, boss.Enabled) = (EnemyType.BossGravemaw, made.Transform, false);
        return boss;
    }

    [Fact]
    public void One_boss_holds_the_stage_until_it_withdraws()
    {
        var first = Boss(5);
        Hub.ResetBossHealthBar();
        Hub.SetBossHealthBar(first);
        Hub.SetBossHealthBar(Boss(9));
        Assert.True(Hub.IsInBossFight());
        Assert.Same(first, Hub.activeBossFight);
        Hub.ResetBossHealthBar();
        Hub.ResetBossHealthBar();
        Assert.False(Hub.IsInBossFight());
        Assert.Equal(["start", "end"], told);
    }

    [Fact]
    public void A_victory_slows_the_world_down_and_lets_it_go_again()
    {
        var boss = Boss(5);
        Hub.BossDefeated(boss).Forget();
        Hub.BossDefeated(boss).Forget();
        Playing.Run(1.3);
        Assert.Equal(0.4f, Time.Scale, 3);
        Assert.Equal(CameraState.Win, ST.CameraManager.currentCameraState);
        Assert.True(hero.isImmune);
        Assert.Equal(["Boss defeated!", boss.bossName], Scene.FindAll<WorldLabel>().Select(l => l.Text).Where(t => t.Length > 0).Order());
        boss.Object.DestroyNow();
        Playing.Run(4);
        Assert.Equal(1, Time.Scale, 3);
        Assert.Equal(CameraState.Default, ST.CameraManager.currentCameraState);
        Assert.DoesNotContain(Scene.FindAll<WorldLabel>(), l => l.Text.Length > 0);
    }
}
