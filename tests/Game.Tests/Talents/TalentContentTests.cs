using System.Text.RegularExpressions;

namespace Game.Tests;

/// <summary>Checks that the trees, texts and abilities of all talents in the game's content fit together.</summary>
public class TalentContentTests
{
    private readonly MasteryManager masteries;

    public TalentContentTests()
    {
        TestGame.StartWithHero();
        masteries = ST.MasteryManager;
    }

    [Fact]
    public void Every_talent_has_a_tree_node_a_description_and_an_ability()
    {
        Log.Clear();
        var nodes = masteries.masteryPresentationData.Masteries
            .SelectMany(mastery => mastery.talentTree.tree.rows, (mastery, row) => (mastery.masteryType, row))
            .SelectMany(row => row.row.nodes, (row, node) => (Mastery: row.masteryType, Node: node))
            .Where(place => place.Node.talentData is not null)
            .ToDictionary(place => place.Node.talentData!.id);
        var wrong = new List<string>();
        foreach (var talent in masteries.talentDatabase.Talents)
        {
            if (!nodes.TryGetValue(talent.id, out var place) || place.Mastery != talent.masteryType)
                wrong.Add($"{talent}: not in the tree of {talent.masteryType}");
            else if (place.Node.prequistedTalentId >= 0 && !nodes.ContainsKey(place.Node.prequistedTalentId))
                wrong.Add($"{talent}: needs a talent that does not exist");
            string description = masteries.GetTalentDescription(talent.id, talent.masteryType, withNextLevel: true);
            if (description.Contains("{{") || !StringTables.Has("Talent", $"Talent_{talent.id}_Name"))
                wrong.Add($"{talent}: {description}");
            for (int level = 1; level <= masteries.GetMaxLevelOfTalent(talent.id); level++)
            {
                masteries.GetMastery(talent.masteryType).points[talent.id] = level;
                if (Regex.Match(masteries.GetTalentDescription(talent.id, talent.masteryType, withNextLevel: false), @"\b1</color> \w+s\b.*") is { Success: true } odd)
                    wrong.Add($"{talent} at {level}: {odd.Value}");
            }
            // The talent outlives the hero. A reference to him would keep his whole scene in memory.
            if (talent.DeepCopy().combinedEffects!.Exists(effect => effect.cachedOwner is not null))
                wrong.Add($"{talent}: references a hero");
            foreach (var effect in talent.DeepCopy().combinedEffects!.OfType<HandlerEffect>())
            {
                if (effect.methodName.Length > 0 && TalentAbilities.FindHandler(effect.methodName) is null)
                    wrong.Add($"{talent}: no ability {effect.methodName}");
                // If almost nothing remains of an interval at the highest level, the talent's numbers are wrong.
                (effect.level, effect.cachedOwner) = (masteries.GetMaxLevelOfTalent(talent.id), ST.GameplayManager.player);
                if (effect.EffectEveryXSeconds() < 0 || effect.properties.effectBaseEveryXSeconds > 0 && effect.EffectEveryXSeconds() < 0.2f)
                    wrong.Add($"{talent}: interval {effect.EffectEveryXSeconds()}");
            }
        }
        Check.None(wrong);
        Check.NoErrors();
    }

    [Theory]
    [InlineData(
        30, 2, true,
        "Every 6 attacks, you also fire a poisoned arrow at each target, dealing [24%] -> 36% of your damage per second for [5] seconds.")]
    [InlineData(
        30, 0, false, "Every 6 attacks, you also fire a poisoned arrow at each target, dealing [12%] of your damage per second for [5] seconds.")]
    [InlineData(47, 12, false, "Raises Life steal by [40] while your health is below [40%].")]
    [InlineData(17, 1, false, "Raises [Armor penetration] by [2].")]
    [InlineData(38, 1, false, "Raises [Attack range] by [3].")]
    public void Descriptions_show_the_values_of_the_current_and_the_next_level(int talent, int points, bool withNextLevel, string expected)
    {
        masteries.GetMastery(WeaponMasteryType.Bow).points[talent] = points;
        string description = masteries.GetTalentDescription(talent, WeaponMasteryType.Bow, withNextLevel);
        Assert.Equal(expected, Regex.Replace(description, "<color=green>(.*?)</color>", "[$1]").Replace("[6]", "6").Replace("[Life steal]", "Life steal"));
    }
}
