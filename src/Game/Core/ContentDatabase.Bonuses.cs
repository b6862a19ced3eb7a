namespace Game;

public partial class ContentDatabase
{
    /// <summary>An amount of a stat. What items give grows with rank, quality and level.</summary>
    public struct BonusStat
    {
        public Stat stat;
        public float amount;
    }

    /// <summary>What a rank, or a relic's level, adds: an amount of a stat, a change of a talent, or something the behaviour does itself.</summary>
    public sealed class ItemRankBonus
    {
        public bool isStatBonus;
        public Stat stat;
        public float bonus;

        /// <summary>The words of what the behaviour does, with {{values}} of its own.</summary>
        public string specialBonusDescriptionTemplate = "";

        /// <summary>Their key among the special descriptions.</summary>
        public string specialBonusDescriptionKey = "";

        public bool isTalentModifier;
        public string TalentModifierKey = "";
        public float[] TalentModifierValue = [];
    }

    /// <summary>What an enemy can leave besides ordinary loot; id -1 for nothing.</summary>
    public readonly record struct SpecificItemDrop(int itemId, float dropChance);
}
