namespace Game;

/// <summary>The jewels of one tier in the collection.</summary>
public class JewelTierGroup : Component
{
    public Label tierName = null!;
    public RectTransform jewelsContainer = null!;
    public JewelProgressDisplayer jewelProgressDisplayerPrefab = null!;

    private readonly List<JewelProgressDisplayer> jewelDisplayers = [];

    [NotAuthored] public ItemRank BoundTier { get; private set; }

    /// <summary>Sets the tier and adds its jewels. Can be called only once.</summary>
    public void BindTier(ItemRank tier)
    {
        if (jewelDisplayers.Count > 0)
        {
            Log.Error("JewelTierGroup: Already bound to a tier.");
            return;
        }
        BoundTier = tier;
        tierName.Text = $"{JewelFeatureSettings.GetJewelTierName(tier)}  /  {JewelFeatureSettings.GetShortTierName(tier)}";
        tierName.Color = JewelFeatureSettings.GetJewelTierColor(tier);
        foreach (var family in ST.GameplayManager.jewelsController.Config.jewelDefinitions[tier].Keys)
        {
            var jewel = jewelProgressDisplayerPrefab.Instantiate(jewelsContainer);
            jewel.BindJewel(tier, family);
            jewelDisplayers.Add(jewel);
        }
    }

    public void UpdateSelf()
    {
        if (jewelDisplayers.Count == 0)
            Log.Error("JewelTierGroup: Not bound to a tier.");
        foreach (var jewel in jewelDisplayers)
            jewel.UpdateSelf();
    }

    /// <summary>Shows only the jewels that match the filters. If there are none, hides the whole group.</summary>
    public void ApplyFilter(bool equippedOnly, List<JewelFamily>? colorFamiliesOrNull, bool ownedOnly, Stat? statFilterOrNull)
    {
        foreach (var jewel in jewelDisplayers)
            jewel.Object.Active =
                (!equippedOnly || jewel.IsEquipped) && (colorFamiliesOrNull?.Contains(jewel.Family) ?? true) && (!ownedOnly || jewel.IsOwned)
                && (statFilterOrNull is not { } stat || JewelFeatureSettings.DoesJewelAffectStat(BoundTier, jewel.Family, stat));
        Object.Active = jewelDisplayers.Exists(jewel => jewel.Object.Active);
    }

    public JewelProgressDisplayer? GetJewelDisplayer(JewelFamily jewelFamily) => jewelDisplayers.Find(jewel => jewel.Family == jewelFamily);
}
