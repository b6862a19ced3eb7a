using System.Collections;

namespace Game;

// One operation for every screen: which template, on which canvas, and what it is told.
public partial class UIManager
{
    /// <summary>Loads a screen while touches are blocked, and tells it what it needs to know.</summary>
    /// <param name="onFailure">The template could not be loaded or filled: no screen has opened.</param>
    private void OpenScreen<T>(string key, RectTransform canvas, Action<T>? setUp = null, Action? onFailure = null) where T : Component
    {
        Open().Forget();

        async Task Open()
        {
            // Some templates are stored hidden.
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

    /// <summary>A screen with 3D models.</summary>
    private void OpenScreen3D<T>(string key, Action<T>? setUp = null) where T : Component
    {
        Enable3dUI(true);
        OpenScreen(key, MainCanvasRect3D, setUp);
    }

    /// <summary>A screen whose template is always there: it shows in the same frame, also while the game stands still.</summary>
    private void OpenAtOnce(string key) => ST.ContentManager.GetPrefabNonAsync(key)?.Instantiate(OverlayCanvasRect);

    /// <summary>It runs with the game: above a page that has just stopped it, it would never be there, and the page could not be closed.</summary>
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

    // The game's own windows.

    public void OpenMainMenuSettings() => OpenAtOnce("Settings");

    public void OpenAccountSettings() => OpenAtOnce("AccountSettings");

    public void OpenMapSettingsPanel() => OpenAtOnce("MapSettings");

    /// <summary>Who dealt how much.</summary>
    public void OpenCombatDetailedView() => OpenAtOnce("DamageDetailsPopUp");

    /// <summary>The shop of gems.</summary>
    public void GemsPopUp() => gemsPopUpPrefab?.Instantiate(OverlayCanvasRect);

    /// <summary>The link to the community's chat.</summary>
    public void OpenDiscordMenu() => OpenScreen<Transform>("DiscordPopUp", OverlayCanvasRect, WaitFor);

    public void OpenPlayerDetails() => OpenScreen<Transform>("PlayerDetails", OverlayCanvasRect, WaitFor);

    /// <summary>A page of the menu: the fight waits for it where it waits for the menu.</summary>
    internal static void WaitFor(Component page)
    {
        if (ST.GameplayManager.OrNull()?.Rules.waitsForMenu == true)
            Time.Stopped.While(page);
        // Not from the bar over a fight: a boss grows tired by the clock, and would be sat out.
        else if (ST.UIManager.OrNull()?.uiHidden == false)
            Shelter(page);
    }

    /// <summary>Nobody strikes a hero whose player is reading and sees nothing of it.</summary>
    private static void Shelter(Component page) => ST.UIManager.coveredByWindow.While(page);

    /// <summary>All currencies and materials.</summary>
    public void OpenResourcesWindow() => OpenScreen<Transform>("ResourcesWindow", BehindHeaderOverlayCanvas, WaitFor);

    public void OpenRadialMenu(List<MenuButtonType> buttons, MenuButtonType parentButton) =>
        OpenScreen<RadialMenuGenerator>("RadialMenuGenerator", OverlayCanvasRect, r => r.GenerateMenu(buttons, parentButton));

    /// <summary>The action runs only after the player has typed the required text.</summary>
    public void ShowGenericImportantConfirmation(string description, string requiredText, Action onConfirm) =>
        OpenScreen<GenericImportantConfirmationPopUpController>(
            "GenericImportantConfirmation", OverlayCanvasRect, p => p.SetUp(description, requiredText, onConfirm));

    /// <summary>Any template of the interface, for a screen that builds its pages of them.</summary>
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

    // The hero, his masteries and things.

    public void OpenCharStatsWindow() => OpenScreen("CharStatsWindow", OverlayCanvasRect);

    public void OpenHeroPowerPopUp(int currentPower, int maxPower) =>
        OpenScreen<HeroPowerPopUp>("HeroPowerPopUp", OverlayCanvasRect, p => p.SetUp(currentPower, maxPower));

    /// <summary>The talents of any mastery, to look at.</summary>
    public void ViewTalents(WeaponMasteryType mastery) => OpenScreen<TalentsPopUp>("TalentsPopUp", OverlayCanvasRect, p => p.SetUp(mastery));

    /// <summary>Where tomes for talent points are bought.</summary>
    public void OpenTomeOfKnowledgePopUp() => OpenScreen("TomeOfKnowledgePopUp", OverlayCanvasRect);

    public void OpenBigSkillTreePanel() => OpenBigSkillTreePanel(null);

    /// <param name="back">Opens the page that led there.</param>
    internal void OpenBigSkillTreePanel(Action? back) =>
        OpenScreen<SkillTreeView>("BigSkillTreePanel", OverlayCanvasRect, tree => tree.popUpBehaviour.OnClose += back);

    public void OpenLoadoutPanel() => OpenScreen<Transform>("LoadoutPanel", OverlayCanvasRect, Shelter);

    public void OpenItemCache(ItemCacheContent itemCacheContent, Action? onSelected, Action? onClose) =>
        OpenScreen<ItemCacheController>("ItemCacheController", OverlayCanvasRect, c => c.Setup(itemCacheContent, onSelected, onClose));

    public void OpenStablesPanel() => OpenScreen3D<Transform>("StablesPanel");

    // Crafting.

    public void OpenSalvagePopUp() => OpenScreen("SalvagePopUp", OverlayCanvasRect);

    public void OpenTransfusionPanel() => OpenScreen("TransfusePanel", OverlayCanvasRect);

    public void OpenExtractRelicPanel() => OpenScreen<Transform>("RelicReset", OverlayCanvasRect, Shelter);

    public void OpenAugmentationPanel() => OpenScreen("AugmentationPanel", OverlayCanvasRect);

    public void ShowItemForgedPromotion(QVInventory.QVItemData itemData) =>
        OpenScreen<ItemForgedPromotion>("ItemForgedPromotion", OverlayCanvasRect, p => p.Open(itemData));

    public void OpenPrestigePanel() => OpenScreen("PrestigePanel", OverlayCanvasRect);

    public void PrestigePromotion(string newIconKey, string newPrestigeTitle, Action? callback) =>
        OpenScreen<PrestigePromotion>("PrestigePromotion", OverlayCanvasRect, p => p.Open(newIconKey, newPrestigeTitle, callback));

    // Jewels.

    public void OpenJewelsPanel() => OpenScreen<Transform>("JewelsPanel", OverlayCanvasRect, Shelter);

    /// <param name="readOnly">A copy is shown: nothing that is done there reaches the player's jewel.</param>
    public void OpenJewelPopUp(JewelProgress jewelProgress, bool readOnly, bool openOnOverlay)
    {
        var shown = readOnly
            ? new JewelProgress { rank = jewelProgress.rank, family = jewelProgress.family, level = jewelProgress.level, star = jewelProgress.star }
            : jewelProgress;
        OpenScreen<JewelPopUp>("JewelPopUp", openOnOverlay ? OverlayCanvasRect : BehindHeaderOverlayCanvas, p => p.Bind(shown));
    }

    public void OpenJewelEquipPopUp(JewelProgress jewelProgress) =>
        OpenScreen<JewelEquipPopUp>("JewelEquipPopUp", OverlayCanvasRect, p => p.Bind(jewelProgress));

    public void ShowJewelPromotion(ItemRank ranks, JewelFamily family, int stars, JewelPromotion.JewelPromotionType type, Action? onClose) =>
        OpenScreen<JewelPromotion>("JewelPromotion", OverlayCanvasRect, p => p.Open(ranks, family, stars, type, onClose));

    // Modes.

    public void OpenEternalRiftPanel(bool heroic) => OpenScreen<EternalRiftInterfaceRework>("EternalRiftUi", OverlayCanvasRect, p => p.SetHeroicToggle(heroic));

    public void OpenLabyrinthPanel() => OpenScreen("LabyrinthUi", OverlayCanvasRect);

    public void OpenProvingGroundsPanel() => OpenScreen<Transform>("ProvingGroundsPanel", OverlayCanvasRect, Shelter);

    public void OpenTheTowerPanel() => OpenScreen3D<Transform>("BossTower");

    /// <summary>Before the fight: what can be bought for it.</summary>
    public void OpenBossTowerStartingUi(int level, Action onReady) =>
        OpenScreen<BossTowerStartingUiController>("BossTowerStartingUi", OverlayCanvasRect, p => p.Open(level, onReady));

    public void OpenBossTowerEndUi(BossTowerEndUI.TheTowerEndUIState state, BossTowerEndUI.BossTowerResults results, Action? callback) =>
        OpenResult<BossTowerEndUI>("BossTowerEndUI", p => p.Open(state, results, callback));

    public void OpenProvingGroundsEndUi(
        int highestWaveBefore, int highestWaveAfter, int checkpointBefore, int checkPointAfter, int collectedRewards, Action? callback) =>
        OpenResult<ProvingGroundsEndUi>("ProvingGroundsEndUi", p =>
            p.Open(highestWaveBefore, highestWaveAfter, checkpointBefore, checkPointAfter, collectedRewards, callback));

    // The world.

    /// <summary>One conversation at a time; the dialogue itself says when it is over.</summary>
    public void OpenQuestDialoguePanel(int questId)
    {
        if (questUiOpen)
            return;
        questUiOpen = true;
        OpenScreen<QuestDialogue>("QuestDialoguePanel", OverlayCanvasRect, d => d.SetUp(questId), onFailure: () => questUiOpen = false);
    }

    /// <summary>Only in the open world, and only for a hero who stands.</summary>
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

    public void OpenTasksPanel() => OpenScreen<Transform>("TasksPanel", OverlayCanvasRect, Shelter);

    public void OpenAllBuildingsPanel() => OpenScreen<Transform>("AllBuildingsPanel", OverlayCanvasRect, Shelter);

    /// <param name="openAllBuildingsOnClose">Closing leads back to the list.</param>
    public void OpenBuildingsPanel(string uniqueId, WorldBuildingType buildingType, bool openAllBuildingsOnClose) =>
        OpenScreen3D<BuildingsPanel>("BuildingsPanel", p =>
        {
            p.ShowBuildingsPanel(uniqueId, buildingType);
            p.openAllBuildingsPanelOnClose = openAllBuildingsOnClose;
        });

    public void OpenProfessionsPanel() => OpenScreen("ProfessionPanel", BehindHeaderOverlayCanvas);

    // Shop, passes, events.

    public void OpenHeroPassPanel() => OpenRewardTracksPanel(RewardTracksPanel.RewardTrackPanels.HeroPass);

    /// <summary>Turns to a track; the panel opens when it is not there.</summary>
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

    /// <param name="risenTo">It had risen already when the game ended.</param>
    public void OpenShopTreasureChest(
        ShopTreasureChestType chestType, int amount, bool countTowardsReset, bool isIncreaseAmount,
        ShopTreasureChestType risenTo = ShopTreasureChestType.None) =>
        OpenScreen3D<ShopTreasureChestInterface>("ShopTreasureChest", p => p.SetUp(chestType, amount, countTowardsReset, isIncreaseAmount, false, risenTo));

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

    // Other players.

    /// <summary>In place of an open one.</summary>
    public void OpenMailbox()
    {
        activeMailbox.OrNull()?.Object.Destroy();
        // In play the header shows the bars of the fight or the run, which would lie over the letters.
        OpenScreen<MailboxUI>("Mailbox", uiHidden ? OverlayCanvasRect : BehindHeaderOverlayCanvas, mailbox =>
        {
            activeMailbox = mailbox;
            WaitFor(mailbox);
        });
    }

    /// <summary>In place of an open one.</summary>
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

    public void OpenLeaderboardHub() => OpenScreen<Transform>("LeaderboardHub", OverlayCanvasRect, Shelter);

    /// <summary>In place of an open one.</summary>
    /// <param name="back">Opens the page that led there.</param>
    public void OpenLeaderboard(LeaderboardData data, Action? back = null)
    {
        activeLeaderboard.OrNull()?.Object.Destroy();
        OpenScreen<LeaderboardController>("Leaderboard", OverlayCanvasRect, board =>
        {
            activeLeaderboard = board;
            Shelter(board);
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

    /// <summary>What a guild raid shows during the fight. Touches go on.</summary>
    public Task<InRaidPanel?> ShowInRaidPanel() => OpenBeside<InRaidPanel>("InRaidPanel", Behind3DCanvas);

    public Task<RaidEndUIController?> ShowRaidEndPanel() => OpenBeside<RaidEndUIController>("RaidEndPanel", OverlayCanvasRect);

    private static async Task<T?> OpenBeside<T>(string key, RectTransform canvas) where T : Component =>
        (await ST.ContentManager.InstantiatePrefab(key, parent: canvas, source: PrefabSource.UI))?.Get<T>();

    /// <summary>A vendor with his offers.</summary>
    public async Task<ShopVendorController?> OpenVendorWindow(VendorType vendorType)
    {
        if (await OpenTemplate<ShopVendorController>("ShopVendor", OverlayCanvasRect) is not { } window)
            return null;
        activeVendor = window;
        Shelter(window);
        window.OnClose += () => activeVendor = activeVendor == window ? null : activeVendor;
        return Fill(window, shown => VendorCatalogue.Fill(shown, vendorType)) ? window : null;
    }
}
