namespace Game.Tests;

/// <summary>Tests the rules of the Path of Ascension with the real skill tree.</summary>
public class SkillTreeTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly PlayerSkillTreeData data = ST.SaveManager.playerProgressData.playerSkillTreeData;
    private readonly SkillTreeRules rules = new(ContentDatabase.SkillTreeImmutableData);

    public SkillTreeTests()
    {
        // Remove the preset that was created when the game started.
        data.presets.Clear();
        data.activePresetId = -1;
    }

    private static PlayerSkillTreePreset Preset(params (int Node, int Points)[] points) =>
        new() { name = "A", levelsByIndex = new(points.Select(p => KeyValuePair.Create(p.Node, p.Points))) };

    private static string Format(PlayerSkillTreePreset preset) => string.Join(' ', preset.levelsByIndex.Select(p => $"{p.Key}:{p.Value}"));

    [Fact]
    public void Every_perk_and_every_node_can_be_reached()
    {
        var capacity = rules.CountColors(rules.MaxPoints);
        Assert.True(capacity is { red: >= 200, green: >= 150, yellow: >= 100 }, capacity.ToString());
        Assert.DoesNotContain(SkillTreeNodeType.White, rules.Colors);
        Assert.All(
            ContentDatabase.SkillTreeImmutableData.activeSkillTreeAsset.connections, e => Assert.True(rules.Contains(e.fromIndex) && rules.Contains(e.toIndex)));
        var everything = Preset([.. Enumerable.Range(0, rules.Count).Select(i => (i, rules.MaxPoints[i]))]);
        Assert.False(data.ValidatePreset(everything));
        Assert.Equal(rules.Count, everything.levelsByIndex.Count);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(2, 300)]
    [InlineData(250, 3_137_500)]
    [InlineData(251, 3_162_500)]
    public void Price_of_a_point_rises_up_to_a_limit(int points, long total)
    {
        Assert.Equal(total, SkillTreeColorCounts.TotalCostOf(points));
        Assert.Equal(Math.Min(100 * points + 100, 25000), new SkillTreeColorCounts(points, 0, 0).NextCost(SkillTreeNodeType.Red));
    }

    [Fact]
    public void Points_without_a_full_parent_node_are_removed()
    {
        // Node 0 leads to 1, node 1 to 2 and 6, and node 2 to 3.
        var preset = Preset((0, 5), (1, 4), (2, 5), (3, 2), (999, 1), (6, -1));
        Assert.True(data.ValidatePreset(preset));
        Assert.Equal("0:5 1:4", Format(preset));
        preset = Preset((0, 9), (1, 5), (2, 1));
        Assert.True(data.ValidatePreset(preset));
        Assert.Equal("0:5 1:5 2:1", Format(preset));
        Assert.False(data.ValidatePreset(preset));
    }

    [Fact]
    public void Imported_preset_is_reduced_to_what_the_player_can_afford()
    {
        // Five yellow points cost 100 to 500 gems each, and two red ones 100 and 200.
        data.SetSoulGems(1800);
        string code = Preset((0, 5), (1, 5)).ExportPreset();
        Assert.Equal(0, data.ImportPreset(code, setAsActive: true));
        Assert.Equal(("0:5 1:2", 0), (Format(data.GetActivePreset()), data.activePresetId));
        Assert.False(data.AnyUpgradePossible());
        data.AddSoulGems(300);
        Assert.True(data.AnyUpgradePossible());
        Assert.Equal(1, data.ImportPreset(code, setAsActive: false));
        Assert.Equal("0:5 1:5", Format(data.presets[1]));
    }

    [Theory]
    [InlineData("")]
    [InlineData("AAAAA")]
    [InlineData("no code!")]
    [InlineData("AP____8")]
    [InlineData("_____w8")]
    public void Invalid_code_changes_nothing(string code)
    {
        Assert.Equal(-1, data.ImportPreset(code, setAsActive: true));
        Assert.Empty(data.presets);
    }

    [Fact]
    public void Codes_keep_the_format_that_players_already_share()
    {
        Assert.Equal("AAAAAAA", new PlayerSkillTreePreset().ExportPreset());
        Assert.Equal("AUEBAAAAAwAAAAIAAAA", Preset((3, 2)).ExportPreset());
    }

    [Theory]
    [InlineData("AUEBAAAAAAAAAAIAAAA\r\n")]
    [InlineData(" AUEBAAAA\nAAAAAAIAAAA")]
    public void Code_may_contain_spaces_and_line_breaks(string code)
    {
        data.SetSoulGems(1000);
        Assert.Equal(0, data.ImportPreset(code, setAsActive: true));
        Assert.Equal("0:2", Format(data.GetActivePreset()));
    }

    [Fact]
    public void Active_preset_grants_stats_hero_power_and_perks()
    {
        var path = ST.GameplayManager.pathOfAscensionController;
        float before = hero.stats.GetActualStatCapped(Stat.CriticalDamage);
        data.presets[0] = Preset((0, 5), (1, 5), (6, 5));
        data.activePresetId = 0;
        data.OnPresetChangedTrigger();
        data.OnPresetUpdatedTrigger();
        TestInput.Wait(0.1);
        Assert.Equal(before + 10, hero.stats.GetActualStatCapped(Stat.CriticalDamage), 3);
        Assert.Equal(262, data.CalculateHeroPowerForActiveTree());
        Assert.False(path.IsPerkActive(SkillTreeNodeType.Red, 1));

        // Node 1 is red, and the highest red perk requires 200 points.
        data.presets[1] = Preset((1, 200));
        data.activePresetId = 1;
        data.OnPresetChangedTrigger();
        TestInput.Wait(0.1);
        Assert.True(path.IsPerkActive(SkillTreeNodeType.Red, 5) && !path.IsPerkActive(SkillTreeNodeType.Green, 1));
        data.presets[1].levelsByIndex.Clear();
        data.OnPresetUpdatedTrigger();
        TestInput.Wait(0.1);
        Assert.Equal(before, hero.stats.GetActualStatCapped(Stat.CriticalDamage), 3);
    }

    [Fact]
    public void Chests_contain_more_gold_with_the_second_yellow_perk()
    {
        RootManager.worldManager ??= SceneObject.Create("World").Add<WorldManager>();
        int gold = OpenChest();
        int yellow = Enumerable.Range(0, rules.Count).First(node => rules.Colors[node] == SkillTreeNodeType.Yellow);
        data.presets[0] = Preset((yellow, ST.GameplayManager.pathOfAscensionController.GetRequirementForTypeLevel(SkillTreeNodeType.Yellow, 2)));
        data.activePresetId = 0;
        data.OnPresetChangedTrigger();
        TestInput.Wait(0.1);
        Assert.Equal(gold + gold * 3 / 2, OpenChest());

        // Returns the gold of all chests so far.
        static int OpenChest()
        {
            Rng.Seed(5);
            ST.GameplayManager.RewardContent(RewardingContentType.TreasureChest, 1, default);
            return Scene.FindAll<ItemDropController>().Where(static drop => drop.currencyType == CurrencyType.Gold).Sum(static drop => drop.currencyAmount);
        }
    }
}
