namespace Server.Tests;

/// <summary>Tests what other players can see of a player.</summary>
public sealed class ProfileTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void Public_profile_is_read_from_save()
    {
        var ann = world.LogIn(world.NewPlayer().Player);
        ann.Save("""
            {"playerProgressData":{"level":42,"sessionCount":1,"saveCount":9,"prestigeData":{"tier":3},
              "statistics":{"EnemiesKilled":512,"BossesKilled":7,"WorldTreasuresOpened":3,"LabyrinthCompleted":2,"AltarActivated":1,"JewelCarvings":4},
              "eternalRiftData":{"highestCompletedLevel":31,"highestCompletedLevel_Heroic":2},"bossTowerData":{"highestCompletedLevel":7},
              "provingGroundsData":{"highestWaveNormal":20,"highestWaveHeroic":5},
              "inventoryData":[
                {"itemId":75,"itemGrade":14,"itemRefinementQuality":4,"upgradeLevel":30,"itemXp":12,"isEquipped":true,"rankValueProc":1.5,"jewels":[{"rank":14,"family":5,"level":21,"star":1}]},
                {"itemId":9,"isEquipped":false},{"itemId":8,"isEquipped":true,"isTestItem":true}]},
             "playerWorldData":{},
             "playerAccountData":{"playerName":"Ann","avatarIndex":2,"lastHeroPower":300,"maxHeroPower":310,"totalClanPower":4,"outfitData":{"bodyType":1,"costume":3,"hairId":2}}}
            """);

        var profile = world.LogIn("Ben", 10).Get<PlayerInspectData>(PacketType.GetPlayerInspect, new GetPlayerInspectData { PlayerId = ann.Player });

        Assert.Equal(("Ann", 2u, 42u, 3, true), (profile.Name, profile.AvatarIndex, profile.CharLevel, profile.PrestigeLevel, profile.IsOnline));
        Assert.Equal((300u, 310u, 4u), (profile.AttackPower, profile.MaxAttackPower, profile.GuildPower));
        Assert.Equal((Costumes.Devil, BodyType.Female, 2), (profile.Costume, profile.Outfit.bodyType, profile.Outfit.hairId));
        Assert.Equal((512u, 7u, 3u, 2u, 1u, 4u), (
            profile.EnemiesKilledCount, profile.BossesDefeatedCount, profile.WorldTreasureChestsOpenCount, profile.LabyrinthsCompleted, profile.AltarsActivated,
            profile.JewelsCarved));
        Assert.Equal((31u, 2u, 7, 20u, 5u), (
            profile.HighestEternalRiftLevel, profile.HighestHeroicRiftLevel, profile.HighestTowerLevel, profile.HighestProvingGroundsWave,
            profile.HighestProvingGroundsWaveHeroic));
        var equippedItem = Assert.Single(profile.EquippedItems);
        Assert.Equal((75u, ItemRank.Eternal, 1.5f, JewelFamily.Ruby), (equippedItem.ItemId, equippedItem.ItemGrade, equippedItem.RankRoll, equippedItem.Jewels![0].Family));
    }

    /// <summary>The save contains numbers instead of texts and vice versa, but the server must store it anyway.</summary>
    [Fact]
    public void Invalid_values_are_ignored_and_save_is_accepted()
    {
        var ann = world.LogIn(world.NewPlayer().Player);

        Assert.Equal("SaveGameSuccess", ann.Save("""
            {"playerProgressData":{"level":-5,"sessionCount":1,"saveCount":9,"statistics":[],"inventoryData":{"a":1},"prestigeData":"high"},"playerWorldData":{},
             "playerAccountData":{"playerName":12,"avatarIndex":"two","maxHeroPower":1e300,"outfitData":{"costume":99,"hairId":"long"},"accountCreationDate":"soon"}}
            """)["type"]!.ToString());
        var profile = ann.Get<PlayerInspectData>(PacketType.GetPlayerInspect, new GetPlayerInspectData { PlayerId = ann.Player });

        Assert.Equal(
            ($"Player{ann.Player[^5..]}", 0u, 0u, Profiles.MaxPower, Costumes.None),
            (profile.Name, profile.CharLevel, profile.AvatarIndex, profile.MaxAttackPower, profile.Costume));
        Assert.Null(profile.PrestigeLevel);
        Assert.Empty(profile.EquippedItems);
    }

    [Theory]
    [InlineData("Ann", "Ann")]
    [InlineData("<size=400>Ann</size>", "size=400Ann/size")]
    [InlineData("  A\nn\u202En ", "Ann")]
    [InlineData("<>\u0007", "Player")]
    [InlineData("Zoë 王 😀", "Zoë 王 😀")]
    [InlineData("12345678901234567890123😀", "12345678901234567890123")]
    public void Formatting_is_removed_from_names(string written, string shown) => Assert.Equal(shown, PlayerText.Name(written));

    [Fact]
    public void Players_can_be_found_by_part_of_name()
    {
        var ann = world.LogIn("Annabel_100%", 10);
        world.LogIn("Ben", 10);

        string[] Found(string text) =>
            [.. ann.Get<SearchPlayerResultsData>(PacketType.SearchPlayer, new SearchPlayerData { PlayerName = text }).Players
                .Select(player => player.PlayerName)];

        Assert.Equal(["Annabel_100%"], Found("nabEL"));
        Assert.Equal(["Annabel_100%"], Found("_"));
        Assert.Equal(["Annabel_100%"], Found("%"));
        Assert.Equal(["Ben", "Annabel_100%"], Found(""));
        Assert.Empty(Found("' OR 1=1 --"));
    }

    [Fact]
    public void Missing_account_has_no_profile()
    {
        var ben = world.LogIn("Ben", 10);
        Assert.Equal("This player doesn't exist.", ben.Refusal(PacketType.GetPlayerInspect, new GetPlayerInspectData { PlayerId = "nobody" }));
        Assert.Equal("This player doesn't exist.", ben.Refusal(PacketType.GetPlayerInspect, new GetPlayerInspectData { PlayerId = null! }));
    }
}
