namespace Game;

public partial class ContentDatabase
{
    /// <summary>An amount of a stat. For items, it is the base value, which grows with rank, refinement and upgrade level.</summary>
    public struct BonusStat
    {
        public Stat stat;
        public float amount;
    }

    /// <summary>
    /// A bonus that an item gets with a rank, or a relic with a level. It is either an amount of a stat, a change to a talent, or an effect of the item's own
    /// code.
    /// </summary>
    public sealed class ItemRankBonus
    {
        public bool isStatBonus;
        public Stat stat;
        public float bonus;

        /// <summary>Not used by the game: describes an effect of the item's own code. Placeholders such as {{value}} stand for values of that code.</summary>
        public string specialBonusDescriptionTemplate = "";

        /// <summary>Key of the localized description.</summary>
        public string specialBonusDescriptionKey = "";

        public bool isTalentModifier;
        public string TalentModifierKey = "";
        public float[] TalentModifierValue = [];
    }

    /// <summary>An item that only a certain enemy drops. The ID is -1 if there is none.</summary>
    public readonly record struct SpecificItemDrop(int itemId, float dropChance);
}
