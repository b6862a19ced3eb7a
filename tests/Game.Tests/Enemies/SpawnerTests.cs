using System.Numerics;

namespace Game.Tests;

public class SpawnerTests
{
    private const string SaveKey = "_Spwnr_w1_spawner_1";
    private static readonly DateTime noon = new(2030, 5, 1, 12, 0, 0, DateTimeKind.Utc);

    public SpawnerTests()
    {
        EnemyField.Start(EnemyType.Wolf);
        ZavikTimeManager.ServerTime = noon;
    }

    private static OrderedDictionary<string, List<Spawner.SpawnerData>> Saved => ST.SaveManager.playerWorldData.Spawners;

    private static List<Enemy> Wolves => ST.EnemyManager.activeEnemies;

    private static Spawner AddPack(Action<Spawner.SpawnerDetail>? change = null)
    {
        var entry = new Spawner.SpawnerDetail { enemyType = EnemyType.Wolf, count = 6, respawnTimer = 10, level = 3 };
        change?.Invoke(entry);
        // The spawner reads its settings when it is activated, so set them first.
        var spawnerObject = SceneObject.Create("Place");
        spawnerObject.Active = false;
        spawnerObject.Transform.Position = new(20, 0, 0);
        var spawner = spawnerObject.Add<Spawner>();
        spawner.uniqueID = "w1_spawner_1";
        spawner.spawnerList.Add(entry);
        spawnerObject.Active = true;
        TestInput.Wait(1.1);
        return spawner;
    }

    private static void Kill(int count)
    {
        for (int i = 0; i < count; i++)
            Wolves[0].DieInstantly();
    }

    [Fact]
    public void Dead_enemies_respawn_together_when_the_first_respawn_time_is_over()
    {
        var spawner = AddPack();
        Assert.Equal((6, true), (Wolves.Count, Wolves.TrueForAll(w => w.level is >= 2 and <= 4 && w.spawner == spawner)));
        Assert.All(Wolves, w => Assert.InRange((w.Transform.Position - spawner.Transform.Position).Flat().Length(), 0, 4));
        Assert.Empty(Saved);

        Kill(1);
        Assert.Equal((1, noon.AddSeconds(10)), (Saved[SaveKey][0].deadCount, DateTime.FromBinary(Saved[SaveKey][0].cooldownEndTime)));
        ZavikTimeManager.ServerTime = noon.AddSeconds(9);
        Kill(5);
        TestInput.Wait(1.1);
        Assert.Equal((0, 6), (Wolves.Count, Saved[SaveKey][0].deadCount));

        ZavikTimeManager.ServerTime = noon.AddSeconds(10);
        TestInput.Wait(1.1);
        Assert.Equal(6, Wolves.Count);
        Assert.Empty(Saved);
    }

    /// <summary>The game is paused, or the player opens the bag in the middle of a fight.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void Enemies_do_not_respawn_while_the_game_is_paused_or_a_window_is_open(float timeScale, bool isWindowOpen)
    {
        AddPack();
        Kill(6);
        Time.Scale = timeScale;
        ST.GameplayManager.player.disabledByUi = isWindowOpen;
        TestInput.Wait(30);
        ZavikTimeManager.ServerTime = noon.AddSeconds(30);

        Time.Scale = 1;
        ST.GameplayManager.player.disabledByUi = false;
        TestInput.Wait(1.1);
        Assert.Empty(Wolves);

        ZavikTimeManager.ServerTime = noon.AddSeconds(41);
        TestInput.Wait(1.1);
        Assert.Equal(6, Wolves.Count);
    }

    [Fact]
    public void Enemies_of_a_pack_spawn_apart_from_each_other()
    {
        AddPack(static entry => entry.range = 8);
        Assert.All(Wolves, wolf => Assert.All(Wolves, other =>
            Assert.True(other == wolf || Vector3.Distance(other.Transform.Position, wolf.Transform.Position) > 1)));
    }

    [Fact]
    public void Saved_pack_keeps_its_dead_enemies_and_respawn_time()
    {
        Saved[SaveKey] = [new() { enemyType = EnemyType.Wolf, deadCount = 2, cooldownEndTime = noon.AddSeconds(5).ToBinary() }];
        AddPack();
        Assert.Equal(4, Wolves.Count);
        ZavikTimeManager.ServerTime = noon.AddSeconds(6);
        TestInput.Wait(1.1);
        Assert.Equal(6, Wolves.Count);
    }

    [Theory]
    [InlineData(false, false, 30)]
    [InlineData(true, false, 90)]
    [InlineData(false, true, 12 * 60 * 60)]
    public void Respawning_takes_longer_for_idle_players_and_until_midnight_if_daily(bool isIdle, bool isDaily, int seconds)
    {
        ST.GameplayManager.afkController = SceneObject.Create("Afk").Add<AfkController>();
        ST.GameplayManager.afkController.afkTimer = isIdle ? float.MaxValue : 0;
        AddPack(entry => (entry.respawnTimer, entry.dailySpawn) = (30, isDaily));
        Kill(1);
        Assert.Equal(noon.AddSeconds(seconds), DateTime.FromBinary(Saved[SaveKey][0].cooldownEndTime));
    }

    /// <summary>The hero owns the loot from that moment, even if the game ends before it has dropped.</summary>
    [Fact]
    public void Loot_goblin_counts_as_dead_before_its_loot_has_dropped()
    {
        AddPack(static entry => (entry.enemyType, entry.count, entry.respawnTimer) = (EnemyType.LootGoblin, 1, 3600));
        ST.EnemyManager.activeEnemies[0].Die();
        Assert.NotEmpty(ST.GameplayManager.Owed);
        Assert.Equal(1, Saved[SaveKey][0].deadCount);
        TestInput.WaitUntil(static () => ST.EnemyManager.activeEnemies.Count == 0);
        Assert.Equal(1, Saved[SaveKey][0].deadCount);
    }

    [Fact]
    public void Map_shows_that_a_boss_is_back_before_the_hero_goes_there()
    {
        var spawner = AddPack(static entry => (entry.count, entry.respawnTimer) = (1, 3600));
        spawner.spawnerType = SpawnerType.Boss;
        Kill(1);
        Assert.Equal((true, 3600), (spawner.GetPoiStatus()!.Value.isDepleted, spawner.GetPoiStatus()!.Value.timeLeftSeconds));
        ZavikTimeManager.ServerTime = noon.AddHours(2);
        Assert.Equal((false, 0), (spawner.GetPoiStatus()!.Value.isDepleted, spawner.GetPoiStatus()!.Value.timeLeftSeconds));
    }

    [Fact]
    public void Pack_does_not_spawn_far_from_the_hero()
    {
        ST.GameplayManager.player.Transform.Position = new(-22, 0, 0);
        AddPack();
        Assert.Empty(Wolves);
    }

    [Fact]
    public void Wandering_pack_stays_near_its_spawner_without_crowding_together()
    {
        var spawner = AddPack(entry => entry.range = 14);
        double averageMaxDistance = 0;
        for (int i = 0; i < 10; i++)
        {
            TestInput.Wait(10);
            averageMaxDistance += Wolves.Max(w => (w.Transform.Position - spawner.Transform.Position).Flat().Length()) / 10;
        }
        Assert.InRange(averageMaxDistance, 5.7, 10);
    }

    [Fact]
    public void Wandering_enemies_keep_away_from_where_others_are_going()
    {
        var spawner = AddPack(static entry => (entry.range, entry.count) = (8, 2));
        var goal = spawner.Transform.Position + new Vector3(2.5f, 0, 2.5f);
        Wolves[0].Transform.Position = spawner.Transform.Position - new Vector3(2.5f, 0, 2.5f);
        Wolves[0].SetState(EnemyState.Roaming);
        Wolves[0].StartMoving(EnemyMovement.Walk, goal);
        for (int i = 0; i < 100; i++)
            Assert.True(Vector3.Distance(spawner.GetPositionFor(Wolves[1]).Flat(), goal.Flat()) > 1.5f);
    }
}
