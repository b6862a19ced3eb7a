using System.Numerics;

namespace Game;

/// <summary>Shows one jewel of the collection. Jewels that the player doesn't own are covered.</summary>
public class JewelProgressDisplayer : Component
{
    public Sprite filledStarSprite = Sprite.Icon("Star");
    public Sprite emptyStarSprite = Sprite.Icon("StarEmpty");
    public JewelSocketDisplayer jewelDisplay = null!;
    public Image[] stars = [];
    public Label levelText = null!;
    public Label nameText = null!;
    public Label undiscoveredText = null!;
    public Image glowBg = null!;

    /// <summary>Shown while the jewel is in an equipped item.</summary>
    public SceneObject equippedIndicator = null!;

    /// <summary>Shown while the jewel is in an item that isn't equipped.</summary>
    public SceneObject socketedIndicator = null!;
    public SceneObject undiscoverCover = null!;
    public Button button = null!;

    private bool isBound;
    private ItemRank boundTier;

    [NotAuthored] public JewelFamily Family { get; private set; }

    public bool IsOwned => isBound && jewelsData.IsJewelUnlocked(boundTier, Family);

    /// <summary>Whether the jewel is in an item, equipped or not.</summary>
    public bool IsEquipped => isBound && jewelsData.IsJewelEquipped(boundTier, Family);

    private static JewelsData jewelsData => ST.SaveManager.playerProgressData.jewelsData;

    protected override void Created() => button.Click.Add(OnClick);

    protected override void Activated() => Transform.TweenScale(1, 0.3).From(new Vector3(0.8f)).Ease(Ease.OutBack);

    /// <summary>Sets the jewel and shows it. Can be called only once.</summary>
    public void BindJewel(ItemRank tier, JewelFamily jewelFamily)
    {
        if (isBound)
        {
            Log.Error("JewelProgressDisplayer: Already bound to a jewel.");
            return;
        }
        isBound = true;
        boundTier = tier;
        Family = jewelFamily;
        nameText.Text = JewelFeatureSettings.GetJewelName(jewelFamily);
        jewelDisplay.SetJewel(tier, jewelFamily, enlargeIcon: false);
        glowBg.Color = JewelFeatureSettings.GetJewelTierColor(tier).Alpha(0.35f);
        UpdateSelf();
    }

    public void UpdateSelf()
    {
        var progress = jewelsData.GetJewelProgress(boundTier, Family);
        bool isOwned = progress is not null, isInEquippedItem = ST.Hero?.inventory.OrNull()?.activeEquipment.Values
            .Any(item => item?.jewels?.Any(jewel => jewel.rank == boundTier && jewel.family == Family) == true) == true;
        equippedIndicator.Active = isInEquippedItem;
        socketedIndicator.Active = !isInEquippedItem && IsEquipped;
        undiscoveredText.Object.Active = undiscoverCover.Active = !isOwned;
        levelText.Object.Active = isOwned;
        levelText.Text = ST.Text("abbr_level_x", progress?.level);
        for (int i = 0; i < stars.Length; i++)
        {
            stars[i].Object.Active = isOwned;
            stars[i].Sprite = i < progress?.star ? filledStarSprite : emptyStarSprite;
        }
    }

    private void OnClick()
    {
        var progress = jewelsData.GetJewelProgress(boundTier, Family);
        bool isPreview = Preferences.GetInt(JewelsPanel.PP_PreviewMaxed) == 1;
        if (!isPreview && progress is not null && Preferences.GetInt(JewelsPanel.PP_QuickEquip) == 1)
            ST.UIManager.OpenJewelEquipPopUp(progress);
        else if (isPreview || progress is null)
            ST.UIManager.OpenJewelPopUp(
                new() { rank = boundTier, family = Family, level = JewelFeatureSettings.maxJewelLevel, star = JewelFeatureSettings.maxStar }, isPreview,
                openOnOverlay: true);
        else
            ST.UIManager.OpenJewelPopUp(progress, readOnly: false, openOnOverlay: true);
    }
}
