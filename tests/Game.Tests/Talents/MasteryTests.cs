namespace Game.Tests;

public class MasteryTests
{
    private const WeaponMasteryType Bow = WeaponMasteryType.Bow;

    private readonly GameplayManager hub = TestGame.Start();
    private readonly MasteryManager masteries = ST.MasteryManager;
    private readonly List<string> events = [];

    public MasteryTests()
    {
        // The digits of an id are the talent's row and column. Talent 10 requires 0, and 20 requires 10.
        var rows = new List<TalentTreeNodeRow>
        {
            new() { nodes = [Node(0, maxLevel: 3), Node(1), Node(2), new()] },
            new() { nodes = [Node(10, requiredTalent: 0), Node(11), new(), new()] },
            new() { nodes = [Node(20, requiredTalent: 10), Node(21), new(), new()] },
        };
        masteries.masteryPresentationData = new()
        {
            Masteries =
            [
                .. Enum.GetValues<WeaponMasteryType>().Select(type => new MasteryEntry
                {
                    masteryType = type,
                    talentTree = new() { tree = new() { rows = type == Bow ? rows : [] } },
                    masteryStatBonus = type == Bow ? Stat.RangedDamage : Stat.MaxHp,
                    masteryStatBonusPerLevel = 2,
                }),
            ],
        };
        masteries.activeMasteryCache = Bow;
        masteries.OnMasteryGainXp += amount => events.Add($"xp {amount}");
        masteries.OnMasteryLevelUp += () => events.Add($"level {masteries.GetMasteryLevel()}");
    }

    [Fact]
    public void Experience_can_raise_several_levels_and_increases_hero_stats()
    {
        var stats = TestGame.AddHero(hub).stats;
        masteries.AddMasteryXp(2000);
        Assert.Equal(["xp 2000", "level 2", "level 3", "level 4"], events);
        // The other masteries count as level 1 and also grant their bonus.
        Assert.Equal((8, 12 * 2 + 8 * 2), (stats.GetUnCappedStat(Stat.RangedDamage), stats.GetUnCappedStat(Stat.MaxHp)));
        masteries.ApplyMasteryBonuses();
        Assert.Equal(8, stats.GetUnCappedStat(Stat.RangedDamage));
    }

    [Fact]
    public void Reapplying_bonuses_does_not_heal_the_hero()
    {
        var stats = TestGame.AddHero(hub).stats;
        foreach (var type in Enum.GetValues<WeaponMasteryType>())
            masteries.GetMastery(type).level = 50;
        masteries.ApplyMasteryBonuses();
        stats.SetStat(Stat.CurrentHp, 5);
        masteries.SetActiveMasteryType(default);
        Assert.Equal(5, stats.GetActualStatCapped(Stat.CurrentHp));
        stats.SetStat(Stat.CurrentHp, 0);
        masteries.AddMasteryXp(masteries.GetMasteryNextLevelXp());
        Assert.Equal(0, stats.GetActualStatCapped(Stat.CurrentHp));
    }

    [Fact]
    public void Resetting_a_health_talent_does_not_reduce_low_health()
    {
        const int stalwart = 168;
        var stats = TestGame.AddHero(hub).stats;
        stats.SetStat(Stat.MaxHp, 500);
        Spend((stalwart, 5));
        masteries.ApplyPlayerTalents(validateFirst: false);
        stats.SetStat(Stat.CurrentHp, 40);
        masteries.ResetActiveMasteryPoints();
        Assert.Equal(40, stats.GetActualStatCapped(Stat.CurrentHp));
    }

    [Fact]
    public void Labyrinth_and_remote_settings_multiply_experience_below_the_maximum_level()
    {
        masteries.mastery_xp_multiplier_config = 1.5f;
        hub.gameMode = GameMode.Labyrinth;
        hub.labyrinthController.activeLabyrinthLevel = 4;
        masteries.AddMasteryXp(10, WeaponMasteryType.Rifle);
        masteries.GetMastery(Bow).level = 250;
        masteries.AddMasteryXp(1e9f);
        Assert.Equal(["xp 75"], events);
        Assert.Equal((250, 0), (masteries.GetMasteryLevel(), masteries.GetMasteryCurrentXp()));
    }

    [Fact]
    public void Points_come_from_levels_shrines_and_tomes()
    {
        Assert.Equal(1, masteries.GetActiveMasteryAvailablePoints());
        var shrines = ST.SaveManager.playerWorldData.CollectedShrines;
        shrines["a"] = ShrineType.MasteryPoint;
        shrines["b"] = ShrineType.Power;
        shrines["c"] = ShrineType.MasteryPoint;
        Spend((0, 3), (1, 4));
        (masteries.GetMastery(Bow).level, masteries.GetMastery(Bow).tomesUsed) = (75, 2);
        Assert.Equal(60 + 2 + 2 - 7, masteries.GetActiveMasteryAvailablePoints());
        masteries.AddMasteryTalentPoints(Bow, 2, 99);
        Assert.Equal(5, masteries.GetMasteryTalentPoint(Bow, 2));
        masteries.GetMastery(Bow).level = 0;
        masteries.AddMasteryTalentPoints(Bow, 11, 1);
        Assert.Equal(0, masteries.GetMasteryTalentPoint(Bow, 11));
    }

    public static TheoryData<(int, int)[], int, string> Removals => new()
    {
        // Talents that require this one lose all points because it is no longer at its maximum.
        { [(0, 3), (1, 5), (10, 5), (11, 5), (20, 1), (21, 1)], 0, "0:2 1:5 11:5 21:1" },
        // A row with too few points above it loses its points, and so do all rows below.
        { [(0, 3), (1, 2), (10, 4), (11, 3), (21, 1)], 1, "0:3 1:1" },
        { [(0, 3), (1, 2), (10, 4), (11, 1), (21, 2)], 11, "0:3 1:2 10:4" },
        { [(0, 3), (1, 5)], 1, "0:3 1:4" },
        { [(0, 3)], 1, "0:3" },
    };

    [Theory]
    [MemberData(nameof(Removals))]
    public void Removing_a_point_also_removes_the_points_that_depend_on_it((int, int)[] before, int removed, string after)
    {
        Spend(before);
        int spent = masteries.GetMasteryPointsSpent(Bow);
        int estimate = masteries.EstimateCascadePointsIfRemoveOne(Bow, removed);
        masteries.RemoveMasteryTalentPoints(Bow, removed, 1);
        Assert.Equal(after, string.Join(' ', masteries.GetTalentPoints().Select(talent => $"{talent.Key}:{(int)talent.Value}")));
        Assert.Equal(spent - estimate, masteries.GetMasteryPointsSpent(Bow));
    }

    [Fact]
    public void Validation_removes_points_of_missing_talents_and_excess_points()
    {
        Spend((0, 9), (77, 2), (1, 1));
        masteries.ValidateTalentPoints();
        Assert.Equal([(0, 3), (1, 1)], masteries.GetTalentPoints().Select(talent => (talent.Key, (int)talent.Value)));
    }

    [Fact]
    public void Loadout_keeps_its_own_points()
    {
        var loadout = new OrderedDictionary<int, SecureInt> { [1] = 4 };
        masteries.UpdateTalentPoints(Bow, loadout);
        masteries.RemoveMasteryTalentPoints(Bow, 1, 1);
        Assert.Equal(4, (int)loadout[1]);
    }

    private static TalentTreeNode Node(int id, int requiredTalent = -1, int maxLevel = 5) =>
        new() { talentData = new() { id = id }, prequistedTalentId = requiredTalent, maxLevel = maxLevel };

    private void Spend(params (int Id, int Points)[] talents)
    {
        foreach (var (id, points) in talents)
            masteries.GetMastery(Bow).points[id] = points;
    }
}
