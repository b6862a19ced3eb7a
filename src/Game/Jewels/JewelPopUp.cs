using System.Numerics;

namespace Game;

/// <summary>
/// The window with the details of a jewel. Shows its bonuses, the item that contains it and, if the player owns it, the price of the next upgrade.
/// </summary>
public class JewelPopUp : Component
{
    /// <summary>One line for the global bonus, and one for each star from 0 to 5.</summary>
    private const int TotalLines = 7;
    private const float StatsHeight = 578, MaxedHeight = 730, ReadOnlyHeight = 835;

    /// <summary>Heights of the parts above and below the stats. The part below is smaller without a price, and smallest without buttons.</summary>
    private const float AboveStats = 376, BelowStats = 546, BelowMaxed = 206, BelowReadOnly = 50;

    public CurrencyContainerController currencyContainerPrefab = null!;
    public RectTransform currencyContainersParent = null!;
    public Image currencyContainersBg = null!;
    public JewelStatLine statLinePrefab = null!;
    public SceneObject statLineSeparatorPrefab = null!;
    public Sprite starFilledSprite = Sprite.Icon("Star");
    public Sprite starEmptySprite = Sprite.Icon("StarEmpty");
    public Image[] stars = [];
    public JewelSocketDisplayer jewel = null!;
    public Image containerBg = null!;
    public Image titleBg = null!;
    public Image glowBg = null!;
    public RectTransform statsContainer = null!;
    public RectTransform statsContainerParent = null!;
    public Label costsText = null!;
    public Label titleText = null!;
    public Label levelText = null!;
    public Label tierText = null!;
    public Label levelUpgCostText = null!;
    public GenericButton equipButton = null!;
    public GenericButton upgradeButton = null!;
    public SceneObject buttonGroup = null!;
    public SceneObject costGroup = null!;
    public SceneObject setInGroup = null!;
    public ItemContainer equippedToItemContainer = null!;
    public Label equippedToItemHeroPowerText = null!;
    public SceneObject levelUpVfx = null!;
    public RectTransform animateGroup = null!;
    public Color statLineUnlocked = new(1, 0.775f, 0.6f);
    public Color statLineLocked = new(0.125f, 0.2f, 0.27f);

    /// <summary>Whether the jewel is in another player's item.</summary>
    [NotAuthored] public bool isOtherPlayersJewel;

    private readonly List<JewelStatLine> statLines = [];
    private JewelProgress boundJewel = null!;

    /// <summary>Whether the player can equip and upgrade this jewel. False if the window only shows it, for example in another player's item.</summary>
    private bool isPlayerJewel;

    private static JewelsData jewelsData => ST.SaveManager.playerProgressData.jewelsData;

    private JewelIdentification Identity => new() { rank = boundJewel.rank, family = boundJewel.family };

    private string FullName => $"{JewelFeatureSettings.GetJewelTierName(boundJewel.rank)} {JewelFeatureSettings.GetJewelName(boundJewel.family)}";

    /// <summary>The player's item that contains this kind of jewel, or null if there is none or the jewel is another player's.</summary>
    private QVInventory.QVItemData? Holder =>
        !isOtherPlayersJewel && jewelsData.GetEquippedJewelUniqueId(boundJewel.rank, boundJewel.family) is { } id
            ? ST.GameplayManager.player.inventory.GetItemDataByUniqueId(id)
            : null;

    /// <summary>Sets the jewel and shows it. Can be called only once.</summary>
    public void Bind(JewelProgress jewelProgress)
    {
        if (boundJewel is not null)
        {
            Log.Error("JewelPopUp: Already bound to a jewel.");
            return;
        }
        boundJewel = jewelProgress;
        isPlayerJewel = jewelsData.IsJewelProgressExist(jewelProgress);
        titleText.Text = FullName;
        tierText.Text = JewelFeatureSettings.GetShortTierName(jewelProgress.rank);
        jewel.SetJewel(jewelProgress.rank, jewelProgress.family, enlargeIcon: false);
        var color = JewelFeatureSettings.GetJewelTierColor(jewelProgress.rank);
        glowBg.Color = color.Alpha(0.35f);
        titleBg.Color = color.Brightness(0.9f);
        containerBg.Color = currencyContainersBg.Color = color.Alpha();
        Play("ForgeAddItem");
        currencyContainersParent.Object.Active = currencyContainersBg.Object.Active = levelUpgCostText.Object.Active = isPlayerJewel;
        if (isPlayerJewel)
            foreach (var currency in JewelFeatureSettings.GetStarUpCost(jewelProgress.rank, jewelProgress.star).Keys)
                currencyContainerPrefab.Instantiate(currencyContainersParent).SetUp(currency);
        EnsureStatLines(TotalLines);
        jewelsData.OnJewelUpgraded += OnJewelChanged;
        jewelsData.OnJewelUnlocked += OnJewelChanged;
        jewelsData.OnJewelSocketedInAnItem += OnSocketChanged;
        jewelsData.OnJewelRemovedFromAnItem += OnSocketChanged;
        ST.CurrencyManager.OnCurrencyChange += OnCurrencyChange;
        UpdateSelf();
    }

    private void OnJewelChanged(ItemRank rank, JewelFamily family)
    {
        if (rank == boundJewel.rank && family == boundJewel.family)
            UpdateSelf();
    }

    private void OnSocketChanged(ItemRank rank, JewelFamily family, QVInventory.QVItemData? item) => OnJewelChanged(rank, family);

    /// <summary>Refreshes the window. Calls within the same frame are combined, because a payment can change several currencies.</summary>
    private void OnCurrencyChange(CurrencyType type, long before, long after) => this.OnceSoon(UpdateSelf);

    public void EnsureStatLines(int count)
    {
        while (statLines.Count < count)
        {
            if (statLines.Count > 0)
                statLineSeparatorPrefab.Instantiate(statsContainer);
            statLines.Add(statLinePrefab.Instantiate(statsContainer));
        }
    }

    public void UpdateSelf()
    {
        int star = Math.Clamp(boundJewel.star, 0, JewelFeatureSettings.maxStar), cap = JewelFeatureSettings.GetLevelCapForJewelStar(boundJewel.star);
        bool isMaxed = boundJewel.star >= JewelFeatureSettings.maxStar && boundJewel.level >= JewelFeatureSettings.maxJewelLevel;
        for (int i = 0; i < stars.Length; i++)
            stars[i].Sprite = i < star ? starFilledSprite : starEmptySprite;
        levelText.Text = $"{ST.Text("level")}: {boundJewel.level}/{cap}";
        UpdateStatLines(star);
        UpdateHolder();
        buttonGroup.Active = tierText.Object.Active = isPlayerJewel;
        costGroup.Active = isPlayerJewel && !isMaxed;
        upgradeButton.SetButtonVisibility(isPlayerJewel && !isMaxed);
        var (stats, below) = !isPlayerJewel ? (ReadOnlyHeight, BelowReadOnly) : isMaxed ? (MaxedHeight, BelowMaxed) : (StatsHeight, BelowStats);
        // In a wide game window, the stats are in a separate column with a fixed height.
        if (!Canvas.IsWide)
        {
            statsContainerParent.Height = stats;
            animateGroup.Height = AboveStats + stats + below;
        }
        if (isPlayerJewel && !isMaxed)
            OfferNextStep(star, isLevel: boundJewel.level < cap);
    }

    private void UpdateHolder()
    {
        var item = Holder;
        setInGroup.Active = item is not null;
        if (item is not null)
        {
            equippedToItemContainer.SetData(item);
            equippedToItemContainer.RemoveOnClick();
            equippedToItemContainer.HideBadges();
            equippedToItemHeroPowerText.Text = ST.HeroPowerText(JewelFeatureSettings.CalculateHeroPowerForJewel(boundJewel));
        }
        equipButton.SetButtonGenericType(item is null ? ButtonGenericTypes.Yellow : ButtonGenericTypes.Negative);
        equipButton.SetButtonTitle(ST.Text(item is null ? "equip" : "unequip"));
        equipButton.SetButtonOnClick(_ =>
        {
            if (Holder is { } holder)
            {
                jewelsData.UnequipJewel(Identity, holder);
                Play("JewelUnequip");
            }
            else
                ST.UIManager.OpenJewelEquipPopUp(boundJewel);
        });
    }

    private void OfferNextStep(int star, bool isLevel)
    {
        var price = (isLevel ? JewelFeatureSettings.GetLevelUpCost(boundJewel.rank, star) : JewelFeatureSettings.GetStarUpCost(boundJewel.rank, star)) ?? [];
        List<UpgradeCostDetails> costs = [.. price.Select(static cost => new UpgradeCostDetails(cost.Key, cost.Value))];
        costsText.Text = string.Join("   ", costs.Select(CraftingTools.Describe));
        levelUpgCostText.Text = ST.Text(isLevel ? "level_upg_cost" : "star_upg_cost");
        upgradeButton.SetButtonGenericType(isLevel ? ButtonGenericTypes.Positive : ButtonGenericTypes.Orange);
        upgradeButton.SetCurrencySpender(costs, ST.Text(isLevel ? "upgrade" : "star_up"), ignoreCostText: true);
        if (isLevel)
            upgradeButton.RemoveConfirmation();
        else
            upgradeButton.RequireConfirmation(ST.Text("star_upg_confirm_title"), ST.Text("star_upg_confirm_body", $"<color=green>{FullName}</color>"), 320);
        upgradeButton.SetButtonOnClick(isPaid =>
        {
            Play("ClickSound");
            if (!isPaid)
                return;
            if (isLevel)
                UpgradeJewel();
            else
                StarUpgradeJewel();
        });
    }

    private void UpdateStatLines(int currentStar)
    {
        if (ST.GameplayManager.jewelsController.GetJewelDefinition(boundJewel.rank, boundJewel.family) is not { } definition)
        {
            Show(0, isReached: true, ST.Text("global_bonus"), "");
            for (int star = 1; star < TotalLines; star++)
                Show(star, star <= currentStar, BuildStarsPrefix(star, JewelFeatureSettings.maxStar), "");
            return;
        }
        int level = boundJewel.level;
        string bonus = ContentDatabase.GetFormattedStatBonusText(
            definition.globalStatBonus, JewelFeatureSettings.AtLevel(definition.globalStatStatAmountAtMaxLevel, level), includeIcon: false, justValue: false);
        Show(
            0, isReached: true, ST.Text("global_bonus") + ":",
            $"{bonus}   {ST.HeroPowerText(JewelFeatureSettings.CalculateGlobalHeroPowerForJewel(boundJewel))}");
        for (int star = 0; star <= JewelFeatureSettings.maxStar; star++)
        {
            bool isReached = star <= currentStar;
            string text = Describe(definition, star, level);
            Show(star + 1, isReached, BuildStarsPrefix(star, JewelFeatureSettings.maxStar), isReached ? text : ST.StripColorTags(text));
        }

        void Show(int index, bool isReached, string prefix, string text)
        {
            var line = statLines[index];
            line.stars.Text = prefix;
            line.line.Text = text;
            line.stars.Color = line.line.Color = isReached ? statLineUnlocked : statLineLocked;
        }
    }

    private static string Describe(JewelDefinition definition, int star, int level) => definition.starBenefits.GetValueOrDefault(star) switch
    {
        null => "",
        { benefitType: StarBenefitType.SpecialEffect } => ST.GetLocalizedString(
            LocalizationTable.SpecialJewelDescriptions, $"{definition.rarity}_{definition.family}_star{star}_effect".ToLowerInvariant(),
            BuildSpecialEffectArgs(definition, star, level)),
        var boost => ContentDatabase.GetFormattedStatBonusText(boost.statType, boost.StatAmount(level), includeIcon: false, justValue: false),
    };

    /// <summary>Returns a row of <paramref name="total"/> star icons. The first <paramref name="filled"/> are filled, the others empty.</summary>
    public static string BuildStarsPrefix(int filled, int total)
    {
        total = Math.Max(total, 0);
        filled = Math.Clamp(filled, 0, total);
        return string.Concat(Enumerable.Range(0, total).Select(i => i < filled ? "<sprite index=11>" : "<sprite index=10>"));
    }

    /// <summary>Returns the values to insert into the description of a special effect.</summary>
    public static object?[] BuildSpecialEffectArgs(JewelDefinition def, int starIndex, int jewelLevel) =>
    [
        .. (def.starBenefits.GetValueOrDefault(starIndex)?.parameters.Values ?? Enumerable.Empty<StarBenefitSpecialEffect>())
            .Where(static parameter => parameter.localizationParameterId >= 0).DistinctBy(static parameter => parameter.localizationParameterId)
            .Select(parameter => (object?)parameter.ValueAt(jewelLevel)),
    ];

    // The player has already paid when the next two methods are called, so they work even if the window has been closed in the meantime.

    private void UpgradeJewel()
    {
        Play("JewelUpgrade");
        jewelsData.UpgradeJewelLevel(boundJewel.rank, boundJewel.family);
        if (!this.Alive())
            return;
        levelUpVfx.Active = false;
        levelUpVfx.Active = true;
        levelText.Transform.TweenScale(1, 0.3).From(new Vector3(1.5f)).Ease(Ease.OutBack);
        Pulse();
    }

    private void StarUpgradeJewel()
    {
        Play("ForgeSuccess");
        jewelsData.UpgradeJewelStar(boundJewel.rank, boundJewel.family);
        ST.UIManager.ShowJewelPromotion(boundJewel.rank, boundJewel.family, boundJewel.star, JewelPromotion.JewelPromotionType.JewelStarUpgrade, () =>
        {
            if (!this.Alive())
                return;
            stars[boundJewel.star - 1].Transform.TweenScale(1, 0.5).From(new Vector3(4)).Delay(0.1).Ease(Ease.OutBack);
            Pulse();
        });
    }

    private void Pulse() => animateGroup.TweenScale(1, 0.3).From(new Vector3(0.975f));

    private static void Play(string sound) => ST.AudioManager.PlaySound(sound, isForced: true);
}
