using System.Numerics;

namespace Game.Tests;

public class RewardTests
{
    private readonly GameplayManager hub;
    private readonly List<string> drops = [];

    public RewardTests()
    {
        ArmedHero.Create();
        hub = ST.GameplayManager;
        RootManager.worldManager ??= SceneObject.Create("World").Add<WorldManager>();
        hub.OnItemDrop += _ => drops.Add("item");
        hub.OnLootDrop += _ => drops.Add("loot");
        Rng.Seed(5);
    }

    [Theory]
    [InlineData(GameMode.OpenWorld, true)]
    [InlineData(GameMode.Labyrinth, true)]
    [InlineData(GameMode.BossTower, false)]
    [InlineData(GameMode.ProvingGrounds, false)]
    [InlineData(GameMode.ClanRaid, false)]
    public void Game_modes_with_their_own_rewards_give_no_experience_for_kills(GameMode mode, bool givesXp)
    {
        hub.gameMode = mode;
        float gained = 0;
        hub.playerLevelController.OnPlayerGainXp += amount => gained += amount;
        hub.RewardContent(RewardingContentType.EliteMob, 1, Vector3.Zero);
        Assert.Equal(givesXp, gained > 0);
    }

    [Theory]
    [InlineData(WorldTreasureType.Epic, GameMode.OpenWorld, 10)]
    [InlineData(WorldTreasureType.Epic, GameMode.EternalRift, 0)]
    [InlineData(WorldTreasureType.Common, GameMode.OpenWorld, 0)]
    public void Epic_chests_in_the_open_world_give_pass_experience(WorldTreasureType chest, GameMode mode, int xp)
    {
        (hub.gameMode, hub.playerLevelController.playerLevel) = (mode, 50);
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.BossesKilled, 1);
        hub.RewardChest(chest, isSummoned: false, Vector3.Zero);
        Assert.Equal(xp, (int)ST.SaveManager.playerAccountData.shopData.heroPass.passXp);
    }

    [Theory]
    [InlineData(29, false)]
    [InlineData(30, true)]
    public void Items_drop_from_hero_level_30(int level, bool expected)
    {
        for (int i = 0; i < 40; i++)
        {
            hub.playerLevelController.playerLevel = level;
            hub.RewardContent(RewardingContentType.Boss, level, Vector3.Zero);
        }
        Assert.Equal(expected, drops.Contains("item"));
    }

    [Fact]
    public void Reward_is_saved_as_soon_as_it_is_earned_and_drops_only_once()
    {
        hub.isLootRestored = true;
        long gems = ST.CurrencyManager.GetAmount(CurrencyType.Gem);
        var chest = hub.Owe("the_tower", () => hub.Drop(CurrencyType.Gem, 50, Vector3.Zero));
        Assert.Empty(drops);
        Assert.Equal([("the_tower", 50)], Saved());
        hub.Pay(chest, new(50, 0, 0));
        hub.Pay(chest, new(50, 0, 0));
        Assert.Equal([("the_tower", 50)], Saved());
        hub.CollectAll();
        Assert.Empty(Saved());
        Assert.Equal(gems + 50, ST.CurrencyManager.GetAmount(CurrencyType.Gem));

        static IEnumerable<(string?, int)> Saved()
        {
            ST.SaveManager.GetCombinedPlayerSaveDataJson();
            return ST.SaveManager.playerWorldData.lyingLoot.Select(static loot => (loot.why, loot.amount));
        }
    }

    [Fact]
    public void Hero_power_is_calculated_once_per_frame_and_reports_only_changes()
    {
        var changes = new List<(int, int)>();
        hub.OnHeroPowerChange += (old, now) => changes.Add((old, now));
        hub.player.Give("RingOfMight", ItemRank.Rare);
        hub.CalculatePlayerPower();
        hub.CalculatePlayerPower();
        GameLoop.Step(0.1);
        hub.CalculatePlayerPower();
        GameLoop.Step(0.1);

        var (old, now) = Assert.Single(changes);
        Assert.True(now > old);
        Assert.Equal(now, (int)ST.SaveManager.playerAccountData.maxHeroPower);
    }
}
