using System.Numerics;

namespace Game;

/// <summary>The stables: a page with all mounts and the 3D model of the current one. The player can upgrade it with gold and beast souls.</summary>
public class StablesPanelController : PlainWindow
{
    private const double FadeSeconds = 0.25;
    private const int SparkCount = 60;

    public CanvasGroup canvasGroup = null!;
    public Button infoButton = null!;
    public CanvasGroup infoPanel = null!;
    public Button infoCloseButton = null!;
    public Button totalStablesBonusPanelButton = null!;
    public Button totalStablesBonusPanelCloseButton = null!;
    public CanvasGroup totalStablesBonusStatsPanel = null!;
    public RectTransform totalStablesBonusStatsContainer = null!;
    public Label totalStablesPowerContributionText = null!;

    public MountContainerController mountContainerPrefab = null!;
    public RectTransform mountsContainer = null!;
    public StatLineController statLinePrefab = null!;
    public RectTransform specificMountStatsContainer = null!;
    public CanvasGroup specialityGroup = null!;
    public Label specialityText = null!;
    public Label specialityRankText = null!;
    public Image specialityIcon = null!;

    /// <summary>Parent of the 3D model. The player can rotate it by dragging.</summary>
    public Transform mountModelContainer = null!;
    public TouchEvents dragArea = null!;
    public SceneObject mountNameContainer = null!;
    public Label mountName = null!;
    public Label selectAMountText = null!;

    /// <summary>Shown in the list of total bonuses while the player has no mounts.</summary>
    public SceneObject noMounts = null!;
    public Label lockedEventMountText = null!;
    public Label levelText = null!;
    public Label rankText = null!;
    public GenericButton levelUpButton = null!;
    public GenericButton rankUpButton = null!;

    /// <summary>Shown on the upgrade buttons that the player can afford.</summary>
    public SceneObject levelUpIcon = null!;
    public SceneObject rankUpIcon = null!;
    public Label beastSoulAmount = null!;
    public Image fakeShadow = null!;
    public Image fakeLight = null!;
    public UiSparks changeVfx = null!;
    public UiSparks levelUpVfx = null!;
    public UiSparks rankUpVfx = null!;

    public Color availableColor = new(1, 0.775f, 0.6f);
    public Color disabledColor = new(0.125f, 0.2f, 0.27f);

    /// <summary>Speed at which the 3D model rotates, in degrees per second.</summary>
    [NotAuthored] public float rotationVelocity;

    /// <summary>About how long the model keeps rotating after the player has dragged it, in seconds.</summary>
    public float smoothTime = 0.4f;

    [NotAuthored] public readonly List<MountContainerController> mountContainers = [];
    [NotAuthored] public MountController? mountController;
    [NotAuthored] public Loading<SceneObject>? currentMountHandle;
    [NotAuthored] public MountType? viewingMount;

    /// <summary>Mount to show until the next update instead of the hero's current mount, or null.</summary>
    [NotAuthored] public MountType? overrideViewingMount;

    private SceneObject? genericBlocker;
    private Quaternion initialMountRotation;

    private static UIManager UI => ST.UIManager;

    private static PlayerMountData Record => ST.SaveManager.playerProgressData.mountData;

    private static PlayerMountController Stables => ST.GameplayManager.playerMountController;

    protected override CanvasGroup Content => canvasGroup;

    /// <summary>Closes immediately, because the 3D model can't fade out.</summary>
    protected override (float Seconds, float Size) Exit => (0, 1);

    protected override string CloseSound => "ButtonNegative";

    protected override void Closing() => UI.HideOverlayCanvas(false);

    protected override void Created()
    {
        infoButton.Click.Add(() => Open(infoPanel));
        infoCloseButton.Click.Add(CloseInfoPanel);
        totalStablesBonusPanelButton.Click.Add(OpenTotalStablesBonusPanel);
        totalStablesBonusPanelCloseButton.Click.Add(CloseTotalStablesBonusPanel);
        dragArea.Drag.Add(_ => OnDrag());
        foreach (var component in (ReadOnlySpan<Component>)[specialityGroup, lockedEventMountText, infoPanel, totalStablesBonusStatsPanel])
            component.Object.Active = false;
    }

    protected override void FirstFrame()
    {
        base.FirstFrame();
        Record.OnMountLevelUp += UpdateContent;
        Record.OnMountRankUp += UpdateContent;
        Record.OnMountUnlocked += UpdateContent;
        Stables.OnMountUp += UpdateContent;
        Stables.OnDismount += UpdateContent;
        ST.CurrencyManager.OnCurrencyChange += OnCurrencyChange;
        selectAMountText.Object.Active = true;
        if (Record.mountProgress.Count == 0)
            selectAMountText.TextKey =
                ST.GameplayManager.player.inventory.consumableInventory?.Any(static thing => thing.consumableType == ConsumableItemType.Mount) == true
                ? "stables_mount_in_bag"
                : "stables_no_mounts";
        UI.HideOverlayCanvas(true);
        UI.UnHideHeaderCanvas();
        UI.headerController.OrNull()?.SwitchToMenuView();
        initialMountRotation = mountModelContainer.LocalRotation;
        UpdateDisplayMount().Forget();
        SetUpMounts();
        UpdateTexts();
        UI.UnHideOverlayCanvas();
        ST.AudioManager.PlaySound("Stables");
    }

    protected override void Destroyed()
    {
        UnloadCurrentMount();
        genericBlocker.OrNull()?.Destroy();
    }

    /// <summary>Refreshes the page. Calls within the same frame are combined.</summary>
    public void UpdateContent()
    {
        this.OnceSoon(() =>
        {
            UpdateDisplayMount().Forget();
            UpdateMounts();
            UpdateTexts();
        });
    }

    private void UpdateTexts()
    {
        UpdateSpecificMountStats();
        UpdateButtons();
        UpdateLevelAndRankText();
        UpdateBeastSoulAmount();
    }

    /// <summary>Shows a mount until the next update.</summary>
    public void InspectMount(MountType mount)
    {
        overrideViewingMount = mount;
        UpdateContent();
    }

    private void OnCurrencyChange(CurrencyType currency, long before, long now)
    {
        if (currency == CurrencyType.BeastSoul)
            UpdateBeastSoulAmount();
        if (currency is CurrencyType.Gold or CurrencyType.BeastSoul)
            this.OnceSoon(UpdateButtons);
    }

    public void UpdateBeastSoulAmount() =>
        beastSoulAmount.Text = $"<sprite name={ST.CurrencyManager.GetCurrencyTag(CurrencyType.BeastSoul)}> "
            + $"{ST.FormatNumber(ST.CurrencyManager.GetAmount(CurrencyType.BeastSoul))}";

    private async Task UpdateDisplayMount()
    {
        var target = overrideViewingMount ?? Record.lastMountType;
        overrideViewingMount = null;
        UnloadCurrentMount();
        if (target is not { } mount)
        {
            HideMountUI();
            return;
        }
        viewingMount = mount;
        string model = ST.ContentManager.GetMountData(mount).prefabAsync.Key;
        if (string.IsNullOrEmpty(model))
        {
            Log.Error($"There is no model for the mount {mount}");
            return;
        }
        genericBlocker = genericBlocker.OrNull() ?? UI.ShowGenericLoading();
        var handle = currentMountHandle = Loader.Instance(model, mountModelContainer);
        var created = await handle;
        // The player may have chosen another mount or closed the page in the meantime.
        if (!this.Alive() || currentMountHandle != handle)
        {
            handle.Release();
            return;
        }
        genericBlocker.OrNull()?.Destroy();
        genericBlocker = null;
        if (created?.Get<MountController>() is not { } newMount)
        {
            Log.Error($"Failed to instantiate mount {mount}");
            return;
        }
        mountController = newMount;
        newMount.isDummy = true;
        newMount.AppearAnimation();
        rotationVelocity = 0;
        mountModelContainer.LocalRotation = initialMountRotation;
        mountName.Text = ContentDatabase.GetMountName(mount);
        changeVfx.Burst(SparkCount);
        ST.AudioManager.PlaySound("ItemEquip");
        ShowMountUI();
        created.SetLayerOfTree(Layer.UI);
    }

    public void UnloadCurrentMount()
    {
        currentMountHandle?.Release();
        currentMountHandle = null;
        mountController = null;
    }

    public void ShowMountUI()
    {
        Light(0.65f, 0.2f, 0.5);
        mountNameContainer.Active = true;
        selectAMountText.Object.Active = false;
    }

    public void HideMountUI()
    {
        Light(0, 0, FadeSeconds);
        mountNameContainer.Active = false;
        selectAMountText.Object.Active = true;
        viewingMount = null;
    }

    private void Light(float shadow, float light, double seconds)
    {
        foreach (var (image, alpha) in (ReadOnlySpan<(Image, float)>)[(fakeShadow, shadow), (fakeLight, light)])
        {
            Tweens.Stop(image);
            image.TweenAlpha(alpha, seconds);
        }
    }

    protected override void Frame()
    {
        mountModelContainer.LocalRotation *= Rotations.FromEuler(0, rotationVelocity * Time.Step, 0);
        rotationVelocity -= rotationVelocity * Math.Clamp(Time.Step / smoothTime, 0, 1);
    }

    public void OnDrag() => rotationVelocity += UIDummyCharacter.Push;

    private void SetUpMounts()
    {
        foreach (var mount in Enum.GetValues<MountType>())
        {
            var card = mountContainerPrefab.Instantiate(mountsContainer);
            card.Object.Active = true;
            card.SetFor(mount, this);
            card.GetInspectButton().PlainAdd(() => InspectMount(mount));
            mountContainers.Add(card);
        }
        OrderMounts();
        for (int i = 0; i < mountsContainer.Children.Count; i++)
            mountsContainer.Children[i].TweenScale(1, 0.5).From(0.35f).Delay(i * 0.025).Ease(Ease.OutBack);
    }

    private void UpdateMounts()
    {
        foreach (var card in mountContainers)
            card.UpdateSelf();
        OrderMounts();
    }

    /// <summary>Sorts the mounts: first new mounts from an active event, then the player's mounts, then all others by descending power.</summary>
    private void OrderMounts()
    {
        var ordered = mountContainers.OrderBy(static card => PriorityOf(card.MountType))
            .ThenByDescending(static card => PriorityOf(card.MountType) == 3 ? ST.ContentManager.GetMountData(card.MountType).baseHeroPower : 0)
            .ThenBy(static card => card.MountType).ToList();
        mountContainers.Clear();
        mountContainers.AddRange(ordered);
        foreach (var card in ordered)
            card.Transform.SetAsLastSibling();
    }

    private static int PriorityOf(MountType mount)
    {
        var definition = ST.ContentManager.GetMountData(mount);
        bool isOwned = Record.IsMountUnlocked(mount), isOfEvent = definition.acquisitionType == AcquisitionType.Event;
        if (isOwned)
            return isOfEvent ? 1 : 2;
        return isOfEvent && ST.GameplayManager.seasonalEventsController.OrNull()?.IsEventActive(definition.eventType) == true ? 0 : 3;
    }

    /// <summary>Returns the state of a mount. If the player doesn't have it yet, returns the state it will have when unlocked.</summary>
    public static MountProgressData StateOf(MountType mount) => Record.GetMountData(mount) ?? new(1, ST.ContentManager.GetMountData(mount).rank);

    public void UpdateLevelAndRankText()
    {
        levelText.Object.Active = rankText.Object.Active = viewingMount is not null;
        if (viewingMount is not { } mount)
            return;
        var state = StateOf(mount);
        levelText.Text = ST.Text("level_x", state.level.Value);
        rankText.Text = RankName(state.rank);
    }

    public static string RankName(ItemRank rank) =>
        $"<color={ST.ColorToHex(ST.ContentManager.GetItemGradePresentationData(rank).color)}>{ST.ContentManager.GetItemRankName(rank)}</color>";

    private void UpdateSpecificMountStats()
    {
        specificMountStatsContainer.DestroyAllChildren();
        specialityGroup.Object.Active = false;
        specificMountStatsContainer.Parent!.Object.Active = viewingMount is not null;
        if (viewingMount is not { } mount)
            return;
        var definition = ST.ContentManager.GetMountData(mount);
        var state = StateOf(mount);
        foreach (var (rank, bonus) in definition.ItemRankBonus)
        {
            bool isOpen = state.rank.Value >= rank;
            var grade = ST.ContentManager.GetItemGradePresentationData(rank);
            string color = ST.ColorToHex(grade.color), mark = isOpen ? $"<sprite index={grade.iconIndex}>" : $"<sprite index=0 color={color}>";
            string text = ContentDatabase.GetFormattedStatBonusText(
                bonus.stat, GameProgressConfig.MountSettings.GetMountStatBonus(bonus.bonus, state.level), includeIcon: false);
            if (!isOpen)
                text = text.Replace("<color=green>", "").Replace("</color>", "");
            AddLine(specificMountStatsContainer, $"{mark} {text}", isOpen ? availableColor : disabledColor);

            specialityGroup.Object.Active = bonus.specialBonusDescriptionKey.Length > 0;
            if (!specialityGroup.Object.Active)
                continue;
            specialityGroup.TweenAlpha(1, 0.5).From(0);
            specialityText.Text = ST.GetLocalizedString(LocalizationTable.SpecialItemDescriptions, bonus.specialBonusDescriptionKey);
            specialityText.Color = isOpen ? grade.color : disabledColor;
            specialityIcon.Sprite = definition.image;
            specialityRankText.Text = RankName(rank);
        }
    }

    private void AddLine(Transform list, string text, Color color)
    {
        var line = statLinePrefab.Instantiate(list);
        line.Object.Active = true;
        line.mainLine.Text = text;
        line.mainLine.Color = color;
    }

    private void UpdateButtons()
    {
        lockedEventMountText.Object.Active = false;
        if (viewingMount is not { } mount || Record.GetMountData(mount) is not { } state)
        {
            levelUpButton.SetButtonVisibility(false);
            rankUpButton.SetButtonVisibility(false);
            if (viewingMount is { } locked && ST.ContentManager.GetMountData(locked) is { acquisitionType: AcquisitionType.Event } definition)
            {
                lockedEventMountText.Object.Active = true;
                lockedEventMountText.Text = SeasonText(definition.eventType);
            }
            return;
        }
        var rank = GameProgressConfig.MountSettings.GetNextRankForCurrentRank(state.rank);
        Offer(levelUpButton, levelUpIcon, state.level < GameProgressConfig.MountSettings.maxMountLevel, "level_up_button",
            CurrencyType.Gold, GameProgressConfig.MountSettings.GetLevelUpCost(state.level), LevelUp);
        Offer(rankUpButton, rankUpIcon, state.rank.Value <= ItemRank.Celestial3, "rank_up_button",
            CurrencyType.BeastSoul, GameProgressConfig.MountSettings.GetRankUpCost(rank), RankUp);
    }

    public static string SeasonText(SeasonalEventType season) =>
        ST.GameplayManager.seasonalEventsController.OrNull()?.GetEventDefinition(season)?.GetAvailability() ?? "";

    private static void Offer(GenericButton button, SceneObject mark, bool isOpen, string caption, CurrencyType currency, int cost, Action<int> onClick)
    {
        button.SetButtonVisibility(isOpen);
        if (!isOpen)
            return;
        bool isAffordable = ST.CurrencyManager.CanAffordCurrency(currency, cost);
        button.SetButtonTitle($"{ST.Text(caption)}\n<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\"> {ST.FormatNumber(cost)}");
        button.SetTitleColor(isAffordable ? Color.White : Color.Red);
        button.SetButtonInteractivity(isAffordable);
        mark.Active = isAffordable;
        button.ClearOnClick();
        if (isAffordable)
            button.SetButtonOnClick(_ => onClick(cost));
    }

    private void LevelUp(int cost)
    {
        if (viewingMount is not { } mount || !ST.CurrencyManager.TryPay(CurrencyType.Gold, cost))
            return;
        Record.ProgressMountLevel(mount, 1);
        Celebrate("RefiningSuccess", levelUpVfx);
    }

    private void RankUp(int cost)
    {
        UI.ShowGenericPopUpForced(ST.Text("confirmation"), ST.Text("mount_rank_up_confirmation"),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Negative, static () => ST.AudioManager.PlaySound("ButtonNegative")),
                new(ST.Text("rank_up_button"), ButtonGenericTypes.Positive, Accept) { NeedsClick = true },
            ], 300);

        void Accept()
        {
            if (viewingMount is not { } mount || Record.GetMountData(mount) is not { } state
                || !ST.CurrencyManager.TryPay(CurrencyType.BeastSoul, cost))
                return;
            Record.ProgressMountRank(mount, GameProgressConfig.MountSettings.GetNextRankForCurrentRank(state.rank));
            Celebrate("ForgeSuccess", rankUpVfx);
        }
    }

    private void Celebrate(string sound, UiSparks sparks)
    {
        if (viewingMount is null || !mountController.Alive())
            return;
        ST.AudioManager.PlaySound(sound);
        sparks.Burst(SparkCount);
    }

    public void OpenTotalStablesBonusPanel()
    {
        Open(totalStablesBonusStatsPanel);
        totalStablesBonusStatsContainer.DestroyAllChildren();
        totalStablesPowerContributionText.Text = "";
        noMounts.Active = Record.mountProgress.Count == 0;
        if (noMounts.Active)
            return;
        var sums = new OrderedDictionary<Stat, float>();
        foreach (var (mount, progress) in Record.mountProgress)
            foreach (var (stat, amount) in PlayerMountController.GetBonusesOf(mount, progress))
                sums[stat] = sums.GetValueOrDefault(stat) + amount;
        var basic = ST.ContentManager.GetItemGradePresentationData(ItemRank.Basic);
        foreach (var (stat, amount) in sums)
            AddLine(totalStablesBonusStatsContainer,
                $"<sprite index={basic.iconIndex}> {ContentDatabase.GetFormattedStatBonusText(stat, amount, includeIcon: false)}", basic.color);
        totalStablesPowerContributionText.Text = ST.HeroPowerText(Stables.GetTotalMountPowerContribution());
    }

    public void CloseTotalStablesBonusPanel()
    {
        totalStablesBonusStatsContainer.DestroyAllChildren();
        Hide(totalStablesBonusStatsPanel);
    }

    public void CloseInfoPanel() => Hide(infoPanel);

    private static void Open(CanvasGroup panel)
    {
        Tweens.Stop(panel);
        panel.Object.Active = panel.Interactable = true;
        panel.TweenAlpha(1, FadeSeconds).From(0);
    }

    private static void Hide(CanvasGroup panel)
    {
        panel.Interactable = false;
        Tweens.Stop(panel);
        panel.TweenAlpha(0, FadeSeconds).From(1).OnEnd(() => panel.Object.Active = false);
    }
}
