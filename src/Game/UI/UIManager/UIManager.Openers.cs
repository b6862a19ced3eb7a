using System.Collections;

namespace Game;

// A method for each window. It defines the window's template, its canvas and how to fill it.
public partial class UIManager
{
    /// <summary>Loads a window and fills it. Clicks are blocked until it has loaded.</summary>
    /// <param name="onFailure">Called if the template couldn't be loaded or filled, so that no window has opened.</param>
    private void OpenScreen<T>(string key, RectTransform canvas, Action<T>? setUp = null, Action? onFailure = null) where T : Component
    {
        Open().Forget();

        async Task Open()
        {
            // Activate the window, because some templates are inactive.
            if (await OpenTemplate<T>(key, canvas) is { } screen && Fill(screen, s =>
            {
                s.Object.Active = true;
                windows.While(s);
                setUp?.Invoke(s);
            }))
                return;
            onFailure?.Invoke();
        }
    }

    private void OpenScreen(string key, RectTransform canvas) => OpenScreen<Transform>(key, canvas);

    /// <summary>Opens a page with 3D models.</summary>
    private void OpenScreen3D<T>(string key, Action<T>? setUp = null) where T : Component => OpenScreen(key, MainCanvasRect3D, setUp);

    /// <summary>Opens a window whose template is always loaded. It appears in the same frame, even if the game is paused.</summary>
    private void OpenImmediately(string key) => ST.ContentManager.GetPrefabNonAsync(key)?.Instantiate(OverlayCanvasRect);

    /// <summary>
    /// Opens the result of a run as soon as the game isn't paused. Otherwise it would cover the page that pauses the game.
    /// </summary>
    private void OpenResult<T>(string key, Action<T> setUp) where T : ResultWindow
    {
        Run(Open());

        IEnumerator Open()
        {
            while (Time.Stopped.IsOn)
                yield return null;
            Fill(ST.ContentManager.InstantiatePrefabNonAsync(key, parent: OverlayCanvasRect)!.Get<T>()!, setUp);
        }
    }

    public void OpenMainMenuSettings() => OpenImmediately("Settings");

    public void OpenAccountSettings() => OpenImmediately("AccountSettings");

    public void OpenMapSettingsPanel() => OpenImmediately("MapSettings");

    /// <summary>Opens the damage statistics.</summary>
    public void OpenCombatDetailedView() => OpenImmediately("DamageDetailsPopUp");

    /// <summary>Opens the gem shop.</summary>
    public void GemsPopUp() => gemsPopUpPrefab?.Instantiate(OverlayCanvasRect);

    /// <summary>Opens the window with the link to the Discord community.</summary>
    public void OpenDiscordMenu() => OpenScreen("DiscordPopUp", OverlayCanvasRect);

    public void OpenPlayerDetails() => OpenScreen("PlayerDetails", OverlayCanvasRect);

    /// <summary>Opens the list of the player's currencies and materials.</summary>
    public void OpenResourcesWindow() => OpenScreen("ResourcesWindow", BehindHeaderOverlayCanvas);

    public void OpenRadialMenu(List<MenuButtonType> buttons, MenuButtonType parentButton) =>
        OpenScreen<RadialMenuGenerator>("RadialMenuGenerator", OverlayCanvasRect, r => r.GenerateMenu(buttons, parentButton));

    /// <summary>Asks the player to type a text, and runs the action only if it is correct.</summary>
    public void ShowGenericImportantConfirmation(string description, string requiredText, Action onConfirm) =>
        OpenScreen<GenericImportantConfirmationPopUpController>(
            "GenericImportantConfirmation", OverlayCanvasRect, p => p.SetUp(description, requiredText, onConfirm));

    /// <summary>Creates an instance of a UI template, for windows that load parts of their content later. Clicks are blocked until it has loaded.</summary>
    public async Task<SceneObject?> InstantiatePrefabExternal(string key, Transform parent)
    {
        MenuOpenRequest(true);
        try
        {
            return await ST.ContentManager.InstantiatePrefab(key, parent: parent, source: PrefabSource.UI);
        }
        finally
        {
            MenuOpenRequest(false);
        }
    }

    public void OpenCharStatsWindow() => OpenScreen("CharStatsWindow", OverlayCanvasRect);

    public void OpenHeroPowerPopUp(int currentPower, int maxPower) =>
        OpenScreen<HeroPowerPopUp>("HeroPowerPopUp", OverlayCanvasRect, p => p.SetUp(currentPower, maxPower));

    /// <summary>Opens a read-only view of a mastery's talents.</summary>
    public void ViewTalents(WeaponMasteryType mastery) => OpenScreen<TalentsPopUp>("TalentsPopUp", OverlayCanvasRect, p => p.SetUp(mastery));

    /// <summary>Opens the window that sells tomes for talent points.</summary>
    public void OpenTomeOfKnowledgePopUp() => OpenScreen("TomeOfKnowledgePopUp", OverlayCanvasRect);

    public void OpenBigSkillTreePanel() => OpenBigSkillTreePanel(null);

    /// <param name="back">Called when the page closes, for example to open the previous one again. Can be null.</param>
    internal void OpenBigSkillTreePanel(Action? back) =>
        OpenScreen<SkillTreeView>("BigSkillTreePanel", OverlayCanvasRect, tree => tree.popUpBehaviour.OnClose += back);

    public void OpenLoadoutPanel() => OpenScreen("LoadoutPanel", OverlayCanvasRect);

    public void OpenItemCache(ItemCacheContent itemCacheContent, Action? onSelected, Action? onClose) =>
        OpenScreen<ItemCacheController>("ItemCacheController", OverlayCanvasRect, c => c.Setup(itemCacheContent, onSelected, onClose));

    public void OpenStablesPanel() => OpenScreen3D<Transform>("StablesPanel");

    public void OpenSalvagePopUp() => OpenScreen("SalvagePopUp", OverlayCanvasRect);

    public void OpenTransfusionPanel() => OpenScreen("TransfusePanel", OverlayCanvasRect);

    public void OpenExtractRelicPanel() => OpenScreen("RelicReset", OverlayCanvasRect);

    public void OpenAugmentationPanel() => OpenScreen("AugmentationPanel", OverlayCanvasRect);

    public void ShowItemForgedPromotion(QVInventory.QVItemData itemData) =>
        OpenScreen<ItemForgedPromotion>("ItemForgedPromotion", OverlayCanvasRect, p => p.Open(itemData));

    public void OpenPrestigePanel() => OpenScreen("PrestigePanel", OverlayCanvasRect);

    public void PrestigePromotion(string newIconKey, string newPrestigeTitle, Action? callback) =>
        OpenScreen<PrestigePromotion>("PrestigePromotion", OverlayCanvasRect, p => p.Open(newIconKey, newPrestigeTitle, callback));

    public void OpenJewelsPanel() => OpenScreen("JewelsPanel", OverlayCanvasRect);

    /// <param name="readOnly">Whether to show a copy of the jewel, so that the player's own jewel can't be changed.</param>
    public void OpenJewelPopUp(JewelProgress jewelProgress, bool readOnly, bool openOnOverlay, bool isOtherPlayersJewel = false)
    {
        var jewel = readOnly
            ? new JewelProgress { rank = jewelProgress.rank, family = jewelProgress.family, level = jewelProgress.level, star = jewelProgress.star }
            : jewelProgress;
        OpenScreen<JewelPopUp>("JewelPopUp", openOnOverlay ? OverlayCanvasRect : BehindHeaderOverlayCanvas, p =>
        {
            p.isOtherPlayersJewel = isOtherPlayersJewel;
            p.Bind(jewel);
        });
    }

    public void OpenJewelEquipPopUp(JewelProgress jewelProgress) =>
        OpenScreen<JewelEquipPopUp>("JewelEquipPopUp", OverlayCanvasRect, p => p.Bind(jewelProgress));

    public void ShowJewelPromotion(ItemRank ranks, JewelFamily family, int stars, JewelPromotion.JewelPromotionType type, Action? onClose) =>
        OpenScreen<JewelPromotion>("JewelPromotion", OverlayCanvasRect, p => p.Open(ranks, family, stars, type, onClose));

    public void OpenEternalRiftPanel(bool heroic) => OpenScreen<EternalRiftInterfaceRework>("EternalRiftUi", OverlayCanvasRect, p => p.SetHeroicToggle(heroic));

    public void OpenLabyrinthPanel() => OpenScreen("LabyrinthUi", OverlayCanvasRect);

    public void OpenProvingGroundsPanel() => OpenScreen("ProvingGroundsPanel", OverlayCanvasRect);

    public void OpenTheTowerPanel() => OpenScreen3D<Transform>("BossTower");

    /// <summary>Opens the window that sells bonuses before a fight in the boss tower.</summary>
    public void OpenBossTowerStartingUi(int level, Action onReady) =>
        OpenScreen<BossTowerStartingUiController>("BossTowerStartingUi", OverlayCanvasRect, p => p.Open(level, onReady));

    public void OpenBossTowerEndUi(BossTowerEndUI.TheTowerEndUIState state, BossTowerEndUI.BossTowerResults results, Action? callback) =>
        OpenResult<BossTowerEndUI>("BossTowerEndUI", p => p.Open(state, results, callback));

    public void OpenProvingGroundsEndUi(
        int highestWaveBefore, int highestWaveAfter, int checkpointBefore, int checkPointAfter, int collectedRewards, Action? callback) =>
        OpenResult<ProvingGroundsEndUi>("ProvingGroundsEndUi", p =>
            p.Open(highestWaveBefore, highestWaveAfter, checkpointBefore, checkPointAfter, collectedRewards, callback));

    /// <summary>Opens the dialogue of a quest, unless another dialogue is open. The dialogue resets <see cref="questUiOpen"/> when it ends.</summary>
    public void OpenQuestDialoguePanel(int questId)
    {
        if (questUiOpen)
            return;
        questUiOpen = true;
        OpenScreen<QuestDialogue>("QuestDialoguePanel", OverlayCanvasRect, d => d.SetUp(questId), onFailure: () => questUiOpen = false);
    }

    /// <summary>Opens the Book of Places. This is only possible in the open world, while the hero is standing still.</summary>
    public void OpenTeleportBook()
    {
        var game = ST.GameplayManager;
        if (game.gameMode != GameMode.OpenWorld || activeTeleportBook.Alive())
            return;
        if (!ReferenceEquals(game.player.currentState, game.player.Standing))
        {
            AddNotification($"<color=red>{ST.Text("you_cant_do_that")}</color>", NotificationType.System);
            return;
        }
        OpenScreen<TeleportBookUI>("TeleportBook", BehindHeaderOverlayCanvas, book => activeTeleportBook = book);
    }

    public void OpenTasksPanel() => OpenScreen("TasksPanel", OverlayCanvasRect);

    public void OpenAllBuildingsPanel() => OpenScreen("AllBuildingsPanel", OverlayCanvasRect);

    /// <param name="openAllBuildingsOnClose">Whether closing the window opens the list of all buildings again.</param>
    public void OpenBuildingsPanel(string uniqueId, WorldBuildingType buildingType, bool openAllBuildingsOnClose) =>
        OpenScreen3D<BuildingsPanel>("BuildingsPanel", p =>
        {
            p.ShowBuildingsPanel(uniqueId, buildingType);
            p.openAllBuildingsPanelOnClose = openAllBuildingsOnClose;
        });

    public void OpenProfessionsPanel() => OpenScreen("ProfessionPanel", BehindHeaderOverlayCanvas);

    public void OpenHeroPassPanel() => OpenRewardTracksPanel(RewardTracksPanel.RewardTrackPanels.HeroPass);

    /// <summary>Shows a reward track. Opens the panel if necessary.</summary>
    public void OpenRewardTracksPanel(RewardTracksPanel.RewardTrackPanels type)
    {
        if (activeRewardTrackPanel.Alive())
            activeRewardTrackPanel.ShowPanel(type);
        else
            OpenScreen<RewardTracksPanel>("RewardTracksPanel", OverlayCanvasRect, p => p.ShowPanel(type));
    }

    public void OpenHeroPassPopUp(HeroPassType passType, Action? onClose) => OpenScreen<HeroPassPopUp>("HeroPassPopUp", OverlayCanvasRect, p =>
    {
        p.SetHeroPassPopUpData(passType, onClose);
        ST.AudioManager.PlaySound("HeroPassOpen");
    });

    /// <param name="risenTo">Type to which the chest had already been upgraded when the player left the game, or None.</param>
    public void OpenShopTreasureChest(
        ShopTreasureChestType chestType, int amount, bool countTowardsReset, bool isIncreaseAmount,
        ShopTreasureChestType risenTo = ShopTreasureChestType.None) =>
        OpenScreen3D<ShopTreasureChestInterface>(
            "ShopTreasureChest", p => p.SetUp(chestType, amount, countTowardsReset, isIncreaseAmount, isAnimated: false, risenTo));

    public void OpenTreasureChestDropChancesPopUp(ShopTreasureChestType chest) =>
        OpenScreen<TreasureChestDropChancesPopUp>("TreasureChestDropChancesPopUp", OverlayCanvasRect, p => p.Initialize(chest));

    public void OpenExtraShopPanel(ExtraShopType shopId) => OpenScreen<ExtraShopDisplayer>("ExtraShopDisplayer", OverlayCanvasRect, p => p.SetUp(shopId));

    public void OpenSeasonalEventPanel(SeasonalEventType eventType)
    {
        if (ST.GameplayManager.seasonalEventsController.GetEventDefinition(eventType) is { } definition)
            OpenScreen<SeasonalEventPanel>(definition.uiPanelKey, OverlayCanvasRect, p => p.SetUp(eventType));
    }

    public void OpenSeasonalEventPopUp(SeasonalEventType eventType)
    {
        if (ST.GameplayManager.seasonalEventsController.GetEventDefinition(eventType) is { } definition)
            OpenScreen(definition.uiPopUpKey, OverlayCanvasRect);
    }

    public void ShowChancesPopUp(SeasonalEventType type) => OpenScreen<DropChancesPopUp>("DropChancesPopUp", OverlayCanvasRect, p => p.SetUp(type));

    /// <summary>Opens the mailbox. If it is already open, it is replaced.</summary>
    public void OpenMailbox()
    {
        activeMailbox.OrNull()?.Object.Destroy();
        // In play mode, the header shows the bars of the fight or run, which would cover the mail.
        OpenScreen<MailboxUI>("Mailbox", uiHidden ? OverlayCanvasRect : BehindHeaderOverlayCanvas, mailbox => activeMailbox = mailbox);
    }

    /// <summary>Opens the guild window. If it is already open, it is replaced.</summary>
    public void OpenClanPanel()
    {
        activeGuildMenu.OrNull()?.Object.Destroy();
        OpenScreen<GuildPanelController>("GuildMenu", BehindHeaderOverlayCanvas, menu => activeGuildMenu = menu);
    }

    public void CloseGuildMenu()
    {
        activeGuildMenu.OrNull()?.Object.Destroy();
        activeGuildMenu = null;
    }

    public void OpenLeaderboardHub() => OpenScreen("LeaderboardHub", OverlayCanvasRect);

    /// <summary>Opens a leaderboard. If one is already open, it is replaced.</summary>
    /// <param name="back">Called when the leaderboard closes, for example to open the previous page again. Can be null.</param>
    public void OpenLeaderboard(LeaderboardData data, Action? back = null)
    {
        activeLeaderboard.OrNull()?.Object.Destroy();
        OpenScreen<LeaderboardController>("Leaderboard", OverlayCanvasRect, board =>
        {
            activeLeaderboard = board;
            board.OnClose += back;
            board.ShowLeaderboard(data);
        });
    }

    public void OpenLeaderboardRewards(List<LeaderboardRankReward> dataRewards, string dataName, LeaderboardData data) =>
        OpenScreen<LeaderboardRewardsPopUp>("LeaderboardRewardPopUp", OverlayCanvasRect, p => p.Open(dataRewards, dataName, data));

    public void OpenPlayerInspect(string playerId) => OpenScreen3D<InspectPlayer>("InspectPlayer", p => p.ShowInspectPlayer(playerId));

    public void OpenGuildInspect(string guildId) => OpenScreen<GuildInspectPanel>("InspectGuild", OverlayCanvasRect, p => p.InspectGuild(guildId));

    public void ShowGuildHistoryPanel(GuildHistoryData data) => OpenScreen<GuildHistoryPanel>("GuildHistoryPanel", OverlayCanvasRect, p => p.SetData(data));

    public void ShowClanBoostPromotion() => OpenScreen("GuildBoostPromo", OverlayCanvasRect);

    /// <summary>Opens the panel that is shown during the fight of a guild raid. Clicks aren't blocked while it loads.</summary>
    public Task<InRaidPanel?> ShowInRaidPanel() => OpenWithoutBlocking<InRaidPanel>("InRaidPanel", Behind3DCanvas);

    public Task<RaidEndUIController?> ShowRaidEndPanel() => OpenWithoutBlocking<RaidEndUIController>("RaidEndPanel", OverlayCanvasRect);

    private static async Task<T?> OpenWithoutBlocking<T>(string key, RectTransform canvas) where T : Component =>
        (await ST.ContentManager.InstantiatePrefab(key, parent: canvas, source: PrefabSource.UI))?.Get<T>();

    /// <summary>Opens the window with a vendor's offers. Returns null if that fails.</summary>
    public async Task<ShopVendorController?> OpenVendorWindow(VendorType vendorType)
    {
        if (await OpenTemplate<ShopVendorController>("ShopVendor", OverlayCanvasRect) is not { } window)
            return null;
        activeVendor = window;
        window.OnClose += () => activeVendor = activeVendor == window ? null : activeVendor;
        return Fill(window, vendor => VendorCatalogue.Fill(vendor, vendorType)) ? window : null;
    }
}
