namespace Game;

/// <summary>The window for salvaging many items at once. The player sets rules for selecting items, and sees what they would receive.</summary>
public class SalvagePopUp : PanelWindow
{
    public RectTransform salvageRankSelectorGrid = null!;
    public SceneObject salvageRankSelectorPrefab = null!;
    public RectTransform youWillReceiveTextGrid = null!;
    public Label youWillReceiveTextPrefab = null!;
    public Label nothingMatches = null!;

    public Toggle rankPowerThresholdToggle = null!;
    public Slider rankPowerThresholdSlider = null!;
    public Label rankPowerThresholdText = null!;
    public CanvasGroup rankPowerThresholdGroup = null!;

    public Toggle refinementThresholdToggle = null!;
    public Slider refinementThresholdSlider = null!;
    public Label refinementThresholdText = null!;
    public CanvasGroup refinementThresholdGroup = null!;

    public Toggle includePetsToggle = null!;
    public CanvasGroup includePetsGroup = null!;
    public Toggle autoSalvageToggle = null!;
    public Button salvageButton = null!;
    public Button helpButton = null!;

    /// <summary>Opacity of rules that are turned off.</summary>
    private const float DisabledAlpha = 0.6f;

    private readonly Dictionary<ItemRank, Toggle> toggles = [];

    private static Options Rules => SaveManager.options;

    /// <summary>
    /// Returns the items selected by the rules, in the order they will be salvaged. Items in loadouts are kept, because the player still needs them.
    /// </summary>
    private static IEnumerable<QVInventory.QVItemData> SelectedItems() => ST.GameplayManager.player.inventory.GetInventory()
        .Where(static item => !Salvage.MustStay(item) && Salvage.IsChosen(item, Rules)
            && !ST.SaveManager.playerProgressData.LoadoutContainsUniqueId(item.uniqueId ?? ""))
        .Reverse();

    /// <summary>Returns the selected items without the player's last weapon, which is always kept.</summary>
    private static List<QVInventory.QVItemData> WithoutLastWeapon()
    {
        var items = SelectedItems().ToList();
        if (items.FindLast(IsWeapon) is { } last && items.Count(IsWeapon) == ST.GameplayManager.player.inventory.GetInventory().Count(IsWeapon))
            items.Remove(last);
        return items;

        static bool IsWeapon(QVInventory.QVItemData item) => item.itemType == ItemGreaterType.Weapon;
    }

    protected override Pace Motion => Pace.Usual with { BackgroundOpacity = 0.9f };

    protected override string? CloseSound => "ButtonNegative";

    protected override void Opening()
    {
        ST.AudioManager.PlaySound("SalvagePopUp");
        SetUp();
        Updated();
    }

    protected override void Closing() => ST.SaveManager.SaveOptions();

    public void SetUp()
    {
        foreach (var rank in Enum.GetValues<ItemRank>())
        {
            var toggle = salvageRankSelectorPrefab.Instantiate(salvageRankSelectorGrid).Get<Toggle>()!;
            toggle.SetSilently(Rules.selectedSalvageRanks.GetValueOrDefault(rank));
            toggle.Changed.Add(isOn => ToggleChanged(rank, isOn));
            toggles[rank] = toggle;
        }
        Threshold(
            rankPowerThresholdToggle, rankPowerThresholdSlider, rankPowerThresholdGroup, Rules.rankPowerThresholdOn, Rules.salvageRankPowerThreshold,
            static isOn => Rules.rankPowerThresholdOn = isOn, value => Rules.salvageRankPowerThreshold = value);
        Threshold(
            refinementThresholdToggle, refinementThresholdSlider, refinementThresholdGroup, Rules.refinementThresholdOn, Rules.refinementRankThreshold,
            static isOn => Rules.refinementThresholdOn = isOn, value => Rules.refinementRankThreshold = (int)value);
        Switch(includePetsToggle, includePetsGroup, Rules.petsIncludedToSalvage, static isOn => Rules.petsIncludedToSalvage = isOn);
        autoSalvageToggle.SetSilently(Rules.autoSalvage);
        autoSalvageToggle.Changed.Add(static isOn =>
        {
            Rules.autoSalvage = isOn;
            ST.SaveManager.SaveOptions();
        });
        salvageButton.Click.Add(SalvageAllItems);
        helpButton.Click.Add(static () => ST.UIManager.Explain("mass_salvaging", "mass_salvage_info", 750));
    }

    private void Threshold(Toggle toggle, Slider slider, CanvasGroup group, bool isOn, float value, Action<bool> setOn, Action<float> setValue)
    {
        slider.SetSilently(value);
        slider.Interactable = isOn;
        slider.Changed.Add(newValue =>
        {
            setValue(newValue);
            Updated();
        });
        Switch(toggle, group, isOn, on =>
        {
            setOn(on);
            slider.Interactable = on;
        });
    }

    private void Switch(Toggle toggle, CanvasGroup group, bool isOn, Action<bool> set)
    {
        toggle.SetSilently(isOn);
        group.Alpha = isOn ? 1 : DisabledAlpha;
        toggle.Changed.Add(on =>
        {
            set(on);
            group.Alpha = on ? 1 : DisabledAlpha;
            Updated();
        });
    }

    public void ToggleChanged(ItemRank rank, bool isOn)
    {
        Rules.selectedSalvageRanks[rank] = isOn;
        ST.SaveManager.SaveOptions();
        Updated();
    }

    public void UpdateRankPowerText() => rankPowerThresholdText.Text = ST.Text(
        "salvage_rank_power_threshold",
        string.Create(System.Globalization.CultureInfo.CurrentCulture, $"<color=green>{(Rules.salvageRankPowerThreshold - 0.5f) / 1.5f * 100:0.0}%</color>"));

    public void UpdateRefinementText() => refinementThresholdText.Text = ST.Text(
        "salvage_refinement_threshold", $"<color=green>{ST.ContentManager.GetRefinementName((ItemRefinementQuality)Rules.refinementRankThreshold)}</color>");

    /// <summary>Updates the texts of the rules, and what the player would receive.</summary>
    public void Updated()
    {
        UpdateRankPowerText();
        UpdateRefinementText();
        foreach (var (rank, toggle) in toggles)
        {
            var color = ST.ContentManager.GetItemGradePresentationData(rank).color.WithAlpha(1);
            var label = toggle.Object.GetInChildren<Label>()!;
            label.Text = ST.ContentManager.GetItemRankName(rank);
            label.Color = toggle.IsOn ? Color.White : Color.Lerp(color, Color.White, 0.35f);
            toggle.Get<Image>()!.Color = toggle.IsOn ? color : Color.White;
        }
        var returns = GetReturns(SelectedItems());
        youWillReceiveTextGrid.DestroyAllChildren();
        foreach (var (currency, amount) in returns)
            youWillReceiveTextPrefab.Instantiate(youWillReceiveTextGrid).Text =
                $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\"> x {ST.FormatNumber(amount)}";

        nothingMatches.Object.Active = returns.Count == 0;
        salvageButton.Interactable = WithoutLastWeapon().Count > 0;
    }

    /// <summary>Returns what the player gets for salvaging all these items.</summary>
    private static OrderedDictionary<CurrencyType, long> GetReturns(IEnumerable<QVInventory.QVItemData> items)
    {
        var returns = new OrderedDictionary<CurrencyType, long>();
        foreach (var item in items)
        {
            var value = GameProgressConfig.GetSalvageReturn(item);
            Add(CurrencyType.Gold, value.TotalGoldSpent);
            Add(value.ScrollCurrencyType, value.TotalScrollsSpent);
            foreach (var (currency, amount) in value.ForgingMaterialReward)
                Add(currency, amount);
        }
        return returns;

        void Add(CurrencyType currency, long amount)
        {
            if (amount > 0)
                returns[currency] = returns.GetValueOrDefault(currency) + amount;
        }
    }

    public void SalvageAllItems()
    {
        ST.AudioManager.PlaySound("SalvageMenu");
        ST.UIManager.ShowGenericPopUp(
            ST.Text("mass_salvaging"), ST.Text("mass_salvage_confirmation", WithoutLastWeapon().Count),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Neutral),
                new(ST.Text("salvage"), ButtonGenericTypes.Negative, SalvageAccepted),
            ],
            400);
    }

    private void SalvageAccepted()
    {
        ST.AudioManager.PlaySound("Salvaged");
        if (ST.UIManager.HeroTab is { } tab)
        {
            var items = WithoutLastWeapon();
            foreach (var item in items)
                tab.SalvageItem(item, updateBadges: false, doWeaponCheck: true);
            // This window closes, so a notification shows what the player has received.
            if (items.Count > 0)
                ST.UIManager.AddNotification(
                    ST.Text("page_gave", string.Join("  ", GetReturns(items).Select(static gain => CraftingTools.Line(gain.Key, gain.Value)))),
                    NotificationType.Currency);
            tab.UpdateCapacityIndicator();
            tab.UpdateEquipmentSlotBadges();
        }
        ST.UIManager.footer.OrNull()?.UpdateFooterBadges();
        if (this.Alive())
            Close();
    }
}
