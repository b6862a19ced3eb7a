using System.Numerics;

namespace Workshop;

/// <summary>Shows each kind of window and notification with sample data: <c>--view Showcase --clip PopUp</c>.</summary>
public sealed partial class InterfaceShowcase : Component
{
    public Button target = null!;

    private static UIManager UI => ST.UIManager;

    /// <summary>Switches to the test language, which has longer texts, to check whether they fit into windows that are opened afterward.</summary>
    public void LongTexts() => StringTables.Language = StringTables.TestLanguage;

    /// <summary>Fills the bag with items of all ranks. Call this before opening a page.</summary>
    public void FullBag()
    {
        List<ItemDatabase.ItemDatabaseEntry> items = [.. Data.All<ItemDatabase.ItemDatabaseEntry>()];
        for (int i = 0; i < 85; i++)
            ST.GameplayManager.player.inventory.AddItemToInventory(
                items[i * 7 % items.Count].id, (ItemRank)(i % 15), 1 + i, (ItemRefinementQuality)(i % 5), alsoEquip: false);
    }

    public void PopUp() => UI.ShowGenericPopUp(
        "The forge is cold",
        "Light it again? The coals need <color=red>three minutes</color>, and you get <color=green>+12%</color> from every blow."
            + "\n\n<color=#3C5269><size=28>You can turn this question off in the options.</size></color>",
        [new("Later", ButtonGenericTypes.Negative), new("Light it", ButtonGenericTypes.Positive)], 475);

    /// <summary>Shows names and messages in many scripts.</summary>
    public void Scripts() => UI.ShowGenericPopUp(
        "Ålfhild Žižka",
        "Ελένη · Дмитрий · Հայկ · Nguyễn · 王小明 · さくら · 김민준\nשלום, 12:30 בשער (מחר)!\nمرحبا يا صديقي، لدي 25% من الذهب\n<color=red>سارة</color>: see you at "
            + "<b>3 ساعات</b>\nสวัสดี · नमस्ते दोस्त · Zoe\u0308 e\u0301te\u0301 😀🎃",
        [new("Отмена", ButtonGenericTypes.Negative), new("موافق", ButtonGenericTypes.Positive)], 620);

    public void OneButton() => UI.ShowBasicPopUp("Okay", "Welcome back", "Nothing happened while you were away.");

    public void Buttons() => UI.ShowGenericPopUp(
        "Fallen", "The tower has beaten you at level 12.",
        [
            new("Leave", ButtonGenericTypes.Neutral), new("Revive", ButtonGenericTypes.Yellow, callback: null, shouldTriggerRewarded: true),
            new("Revive", ButtonGenericTypes.Positive, callback: null, currencyType: CurrencyType.Gem, currencyAmount: 2000, isCurrencySpender: true),
        ]);

    public void MissingGems() => UI.GemsPopUp();

    public void TypedConfirmation() => UI.ShowGenericImportantConfirmation("All your progress will be lost.", "DELETE", () => { });

    /// <summary>Shows a level selector. Level 7 is the next one to complete.</summary>
    public void Levels() => Templates.Get("LevelSelector")!.Instantiate(UI.OverlayCanvasRect).Get<GenericLevelSelector>()!.SetUp(9, 6, 14);

    /// <summary>Shows a bright line that sweeps across the target, and gems that fly to their counter.</summary>
    public void Shine()
    {
        target.Object.Add<FullRpMaterialEffect>().Image = target.Get<Image>()!;
        UI.CurrencyAnimation(CurrencyType.Gem, new(Screen.Size / 2, 0), 300);
    }

    public void Prompt() => UI.ShowBottomPopUp("Eternal Rift", "Floors without end. How deep will you go?", "Enter", action: null, "Star");

    public void Prompts() => UI.ShowBottomPopUp(
        "Timberly", "Good wood, fair prices.",
        [("Trade", null, ButtonGenericTypes.Positive), ("Talk", null, ButtonGenericTypes.Blue)], icon: null, isActionAutoClose: false);

    public void Rewards()
    {
        var panel = UI.gainedRewardsDisplayerPrefab.Instantiate(UI.OverlayCanvasRect);
        foreach (string look in new[] { "SlotGrey", "SlotGreen", "SlotBlue", "SlotPurple", "SlotOrange", "SlotTeal", "SlotGold" })
        {
            var slot = SceneObject.Create(look, panel.grid.Transform, typeof(RectTransform));
            slot.Add<Image>().Panel = look;
            slot.Active = false;
        }
    }

    public void LevelUp() => Celebrate(isMastery: false, "Level up!", "Level 61");

    public void MasteryUp() => Celebrate(isMastery: true, "Bow", "Level 12");

    private static void Celebrate(bool isMastery, string head, string line) => UI.ShowLevelUp(isMastery, head, line,
    [
        new() { resultIcon = isMastery ? UI.masteryUpSprite : UI.levelUpSprite, resultLine1 = "Your power grows", resultLine2 = "+3 damage, +25 health" },
    ]);

    public void Bubble() => UI.BubbleNotification(target.Transform, "Gems, the rarest of coins: merchants and shrines take them.", 9);

    /// <summary>Opens the forge with plenty of materials. Click an item to see more.</summary>
    public void Forge() => OpenCrafting(HeroTab.ViewState.Forge);

    public void Refining() => OpenCrafting(HeroTab.ViewState.Refining);

    private void OpenCrafting(HeroTab.ViewState view)
    {
        Stock();
        UI.footer!.RedirectToHeroTab();
        this.CallAfter(() => UI.HeroTab!.SwitchState(view), 1.2f);
    }

    /// <summary>Gives the player plenty of all currencies, and some items.</summary>
    private static void Stock()
    {
        foreach (var currency in Enum.GetValues<CurrencyType>())
            ST.CurrencyManager.SetAmount(currency, 5_000_000, triggerEvent: false);
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = 60;
        foreach (int id in new[] { 6, 29, 30, 31, 32, 33, Data.Get<ItemDatabase.ItemDatabaseEntry>("Aegis")!.id })
            ST.GameplayManager.player.inventory.AddItemToInventory(id, ItemRank.Epic, 30, ItemRefinementQuality.Weak, alsoEquip: false);
    }

    /// <summary>Shows the details of an item by its key: <c>call Showcase Item Lumie</c>.</summary>
    public void Item(string key)
    {
        ST.TutorialManager.MarkAsCompleteTutorial("UpgradeItem");
        int id = Data.Get<ItemDatabase.ItemDatabaseEntry>(key)!.id;
        UI.ItemPopUp(ContentDatabase.CreateItemData(id, ItemRank.Eternal, 6, ItemRefinementQuality.Normal, rankRollOverride: 1), overlayParent: true);
    }

    public void TreasureChest()
    {
        Stock();
        UI.OpenShopTreasureChest(ShopTreasureChestType.Epic, 1, countTowardsReset: false, isIncreaseAmount: true);
    }

    /// <summary>Opens the window of a vendor: <c>call Showcase Vendor LoyaltyVendor</c>.</summary>
    public void Vendor(string? type) => Visit(type is null ? VendorType.FishingVendor : Enum.Parse<VendorType>(type));

    public void RelicVendor() => Visit(VendorType.RelicVendor);

    private static void Visit(VendorType vendor)
    {
        Stock();
        UI.OpenVendorWindow(vendor).Forget();
    }

    public void ExtraShop() => UI.OpenExtraShopPanel(ExtraShopType.ForgingDustsShop);

    public void Rift()
    {
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel = 23;
        ST.GameplayManager.playerLevelController.playerLevel = 60;
        UI.OpenEternalRiftPanel(heroic: false);
    }

    public void HeroicRift()
    {
        ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel_Heroic = 9;
        UI.OpenEternalRiftPanel(heroic: true);
    }

    public void RiftChoice()
    {
        var rift = ST.GameplayManager.eternalRiftController;
        rift.activeRiftData = new() { activeLevel = 12, floorCount = 2 };
        UI.headerController!.eternalRiftHeader!.Object.Active = true;
        var upgrades = rift.temporaryAbilityController;
        upgrades.temporaryUpgradeLevel = 7;
        for (int i = 0; i < 5; i++)
        {
            upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.Fireball, instant: true);
            upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.AmplifyCritDamage, instant: true);
        }
        upgrades.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.Doomball, instant: true);
        rift.UpdateHeader();
        upgrades.ShowTemporaryUpgradeSelection();
    }

    public void RiftEnd()
    {
        var gains = new RecordGroup { collectedPlayerXp = 12_500, collectedMasteryXp = 900 };
        gains.collectedCurrency[CurrencyType.Gold] = 45_000;
        gains.collectedCurrency[CurrencyType.ForgingDust] = 40;
        gains.collectedItems[ItemRank.Rare] = 3;
        gains.collectedItems[ItemRank.Epic] = 1;
        var panel = ST.ContentManager.InstantiatePrefabNonAsync("LabyrinthEndUi", parent: UI.OverlayCanvasRect)!.Get<LabyrinthEndUiController>()!;
        panel.SetUpForRift(heroic: false, 20, 5, () => { }, static _ => { });
        panel.ShowCollectedLoot(gains);
    }

    public void RiftStart()
    {
        ST.GameplayManager.eternalRiftController.activeRiftData = new() { activeLevel = 120, heroicModeOn = true };
        ST.ContentManager.InstantiatePrefabNonAsync("EternalRiftStartingUi", parent: UI.OverlayCanvasRect);
    }

    public void Tomes()
    {
        Stock();
        UI.OpenTomeOfKnowledgePopUp();
    }

    public void ChestChances() => UI.OpenTreasureChestDropChancesPopUp(ShopTreasureChestType.Epic);

    public void Augmentation()
    {
        Stock();
        ST.CurrencyManager.SetAmount(CurrencyType.Gold, 100_000_000, triggerEvent: false);
        UI.OpenAugmentationPanel();
    }

    public void Transfusion()
    {
        Stock();
        UI.OpenTransfusionPanel();
    }

    public void RelicExtraction()
    {
        Stock();
        UI.OpenExtractRelicPanel();
    }

    public void MassSalvage()
    {
        Stock();
        UI.OpenSalvagePopUp();
    }

    public void ForgedItem() => UI.ShowItemForgedPromotion(ContentDatabase.CreateItemData(6, ItemRank.Ascended, 60, ItemRefinementQuality.Superior)!);

    /// <summary>Opens the prestige page for the fourth tier, with tasks to claim.</summary>
    public void Prestige() => Prestige([1]);

    /// <summary>Opens the prestige page for the fourth tier, with all tasks claimed, so that the hero can be promoted.</summary>
    public void PrestigeReady() => Prestige([.. Enumerable.Range(0, 8)]);

    private static void Prestige(List<int> claimed)
    {
        var progress = ST.SaveManager.playerProgressData;
        progress.prestigeData.tier = 2;
        progress.prestigeData.completedTaskIds[3] = claimed;
        progress.ProgressStatistics(Statistics.EnemiesKilled, 1200);
        progress.ProgressStatistics(Statistics.UpgradeItem, 7);
        UI.OpenPrestigePanel();
    }

    public void PrestigeUp() => UI.PrestigePromotion("prestigeGoldB", ST.GameplayManager.prestigeController.GetPrestigeTierName(8), callback: null);

    /// <summary>Opens the stables with three mounts. The hero rides the goat, and the crab has the highest rank.</summary>
    public void Mounts()
    {
        Stock();
        var record = ST.SaveManager.playerProgressData.mountData;
        foreach (var (mount, level, rank) in new[]
        {
            (MountType.Goat, 24, ItemRank.Divine), (MountType.Whitemane, 8, ItemRank.Rare), (MountType.RedCrab, 120, ItemRank.Eternal)
        })
            record.UnlockMount(mount, level, rank);
        record.lastMountType = MountType.Goat;
        UI.OpenStablesPanel();
    }

    /// <summary>
    /// Opens the list of buildings. There is one in each state: with income to collect, under construction, not built yet, and at the highest level.
    /// </summary>
    public void Buildings()
    {
        AddBuildings();
        UI.OpenAllBuildingsPanel();
    }

    public void BuildingsShop()
    {
        Buildings();
        this.CallAfter(() => Scene.FindFirst<AllBuildingsPanel>()!.SwitchToTab(AllBuildingsPanel.BuildingsPanelTab.Shop), 1);
    }

    public void Mine() => Inspect(WorldBuildingType.Mine);

    public void Sawmill() => Inspect(WorldBuildingType.Woodcutter);

    public void LastTower() => Inspect(WorldBuildingType.Tower);

    public void MineLevels()
    {
        Mine();
        this.CallAfter(() => Scene.FindFirst<BuildingsPanel>()!.OpenInspectDetails(BuildingsPanel.InspectDetailsTab.ConstructionCost, ignoreAnim: false), 1);
    }

    private static void Inspect(WorldBuildingType type)
    {
        AddBuildings();
        UI.OpenBuildingsPanel(type.ToString(), type, openAllBuildingsOnClose: false);
    }

    private static void AddBuildings()
    {
        Stock();
        ST.CurrencyManager.SetAmount(CurrencyType.Yew, 0, triggerEvent: false);
        foreach (var (type, level, income) in new[]
        {
            (WorldBuildingType.Woodcutter, 12, 31), (WorldBuildingType.Mine, 4, 0), (WorldBuildingType.Jewelcrafter, 9, 0), (WorldBuildingType.Tower, 30, 0)
        })
        {
            var building = ST.SaveManager.playerWorldData.Buildings[type.ToString()] = new(type) { level = level, isDiscovered = true };
            building.lastAccumulationTime -= TimeSpan.FromMinutes(15 * income);
            building.HandleAccumulation();
        }
        ST.SaveManager.playerWorldData.Buildings["Mine"].StartConstruction(BuildingFeatureSettings.GetBuildDurationForLevel(5));
        ST.SaveManager.playerWorldData.Buildings["Mine"].constructionStartTime -= TimeSpan.FromMinutes(40).Ticks;
        ST.SaveManager.playerWorldData.Buildings["Graveyard"] = new(WorldBuildingType.Graveyard);
    }

    /// <summary>Opens the professions. Two of them have a high rank, and few labor points are left.</summary>
    public void Professions()
    {
        Stock();
        foreach (var (profession, rank, experience) in new[]
        {
            (ProfessionType.Mining, ProfessionRank.Adept, 900), (ProfessionType.Fishing, ProfessionRank.Legendary, 0)
        })
            (ProfessionController.GetProfessionSaveData(profession).Rank, ProfessionController.GetProfessionSaveData(profession).Experience) =
                (rank, experience);
        ProfessionController.ProfessionData.anySkillLearnt = true;
        ProfessionController.ProfessionData.laborPoints = 120;
        UI.OpenProfessionsPanel();
    }

    public void NoMounts() => UI.OpenStablesPanel();

    /// <summary>Opens the loadouts. There are two of them, and the favorite is active.</summary>
    public void Loadouts()
    {
        Stock();
        var bag = ST.GameplayManager.player.inventory;
        foreach (string key in new[] { "RingOfMight", "RingOfVitality" })
            bag.AddItemToInventory(Data.Get<ItemDatabase.ItemDatabaseEntry>(key)!.id, ItemRank.Rare, 12, ItemRefinementQuality.Normal, alsoEquip: true);
        bag.inventory.ToList().ForEach(bag.EquipItem);
        ST.SaveManager.playerProgressData.playerSkillTreeData.presets[0] = new() { name = "Firebrand" };
        bag.SaveCurrentEquipmentToLoadOut(1, "Bosses", includeMastery: true);
        bag.UnequipItem(EquipmentSlot.Head, doUpdates: true);
        bag.SaveCurrentEquipmentToLoadOut(2, "Gold hunt", includeMastery: false);
        var loadouts = ST.SaveManager.playerProgressData.loadouts;
        loadouts[1].isFavorite = true;
        loadouts[1].isFreshLoadout = loadouts[2].isFreshLoadout = false;
        ST.SaveManager.playerProgressData.activeLoadoutIndex = 1;
        UI.OpenLoadoutPanel();
    }

    /// <summary>Opens the jewels page with a small collection. Two of the jewels are in items.</summary>
    public void Jewels()
    {
        StockJewels();
        UI.OpenJewelsPanel();
    }

    public void NoJewels() => UI.OpenJewelsPanel();

    public void NoSockets() => UI.OpenJewelEquipPopUp(new() { rank = ItemRank.Rare });

    public void Jewel() => UI.OpenJewelPopUp(StockJewels(), readOnly: false, openOnOverlay: true);

    public void JewelSockets() => UI.OpenJewelEquipPopUp(StockJewels());

    public void NewJewel() => UI.ShowJewelPromotion(ItemRank.Eternal, JewelFamily.Ruby, 0, JewelPromotion.JewelPromotionType.NewJewel, onClose: null);

    public void JewelStar() =>
        UI.ShowJewelPromotion(ItemRank.Celestial, JewelFamily.Emerald, 3, JewelPromotion.JewelPromotionType.JewelStarUpgrade, onClose: null);

    private static JewelProgress StockJewels()
    {
        Stock();
        var jewels = ST.SaveManager.playerProgressData.jewelsData;
        var bag = ST.GameplayManager.player.inventory;
        foreach (string key in new[] { "WoodenBow", "AdventurerChest", "AdventurerBoots", "RingOfMight" })
            bag.AddItemToInventory(
                Data.Get<ItemDatabase.ItemDatabaseEntry>(key)!.id, ItemRank.Eternal, 60, ItemRefinementQuality.Superior, alsoEquip: key != "AdventurerBoots");
        foreach (var (rank, family, level, star) in new[]
        {
            (ItemRank.Eternal, JewelFamily.Spinel, 58, 2), (ItemRank.Eternal, JewelFamily.Jade, 12, 0), (ItemRank.Celestial, JewelFamily.Emerald, 40, 1),
            (ItemRank.Divine, JewelFamily.Ruby, 100, 5), (ItemRank.Epic, JewelFamily.Topaz, 20, 0), (ItemRank.Rare, JewelFamily.Garnet, 7, 0),
        })
        {
            jewels.UnlockJewel(rank, family);
            (jewels.GetJewelProgress(rank, family)!.level, jewels.GetJewelProgress(rank, family)!.star) = (level, star);
        }
        jewels.EquipJewel(bag.inventory[^4], new() { rank = ItemRank.Eternal, family = JewelFamily.Spinel });
        jewels.EquipJewel(bag.inventory[^2], new() { rank = ItemRank.Epic, family = JewelFamily.Topaz });
        return jewels.GetJewelProgress(ItemRank.Eternal, JewelFamily.Spinel)!;
    }

    public void Stats() => UI.OpenCharStatsWindow();

    /// <summary>Opens the damage statistics after a short fight.</summary>
    public void DamageMeter()
    {
        SaveManager.options.combatDetailsOn = true;
        var meter = UI.headerController!.GetCombatDetails()!;
        meter.Object.Active = true;
        foreach (var (key, damage) in new[]
        {
            ("Talent_45", 18_200f), ("Item_6", 52_000), ("Fire//DOT#Talent_48", 9_400), ("Stomp$$IconFrom++Talent_11", 30_500)
        })
            meter.ProcessDamage(damage, key);
        UI.OpenCombatDetailedView();
    }

    /// <summary>Opens the Path of Ascension with many upgrades.</summary>
    public void SkillTree()
    {
        var tree = ST.SaveManager.playerProgressData.playerSkillTreeData;
        tree.SetSoulGems(400_000);
        int[] nodes = [0, 1, 2, 3, 4, 5, 6, 7, 10, 11, 12, 55, 56, 57, 92, 93];
        tree.presets[0] = new() { name = "Firebrand", levelsByIndex = new(nodes.Select(n => KeyValuePair.Create(n, 5))) };
        tree.activePresetId = 0;
        UI.OpenBigSkillTreePanel();
    }

    /// <summary>Opens the talents of a weapon mastery with all points spent: <c>call Showcase Talents Bow</c>.</summary>
    public void Talents(string mastery)
    {
        var type = Enum.Parse<WeaponMasteryType>(mastery);
        foreach (var talent in ST.MasteryManager.talentDatabase.Talents.Where(talent => talent.masteryType == type))
            ST.MasteryManager.GetMastery(type).points[talent.id] = ST.MasteryManager.GetMaxLevelOfTalent(talent.id);
        UI.ViewTalents(type);
    }

    public void Banner() => UI.ShowAnimatedNotification("Victory", new(0, 1, 0), 9);

    public void Warning() => UI.ShowWarningUI("The gate opens", "Hold your ground until the last wave has fallen.").Forget();

    public void DangerAhead()
    {
        var banner = Templates.Get("WarningBanner")!.Instantiate(UI.OverlayCanvasRect).Get<WarningController>()!;
        banner.text = "Danger ahead";
        banner.Appear();
    }

    public void Countdown() => UI.CountDownFrom(9);

    public void LoadingScreen() => Journey("World1");

    /// <summary>Shows the loading screen for a destination in <see cref="JourneyData"/>: <c>call Showcase Journey World1</c>.</summary>
    public void Journey(string place)
    {
        var screen = UI.Loading(invokeOnComplete: null, overrideTip: null, place);
        screen.isIndefinite = true;
        UI.Run(screen.Started());
    }

    /// <summary>Shows the loading screen and how it disappears.</summary>
    public void LoadingEnd() => UI.Loading(() => { }, overrideTip: null);

    public void Blocker() => UI.ShowGenericLoading("Talking to the merchant");

    public void HeroPower() => UI.ShowHeroPowerIncreased(18_460, 17_200);

    public void Feed()
    {
        UI.AddNotification("<color=orange>You left the safe lands.</color>", NotificationType.System);
        UI.AddNotification(CurrencyType.Gold, 1250, NotificationType.System);
        UI.AddNotification(CurrencyType.ForgingDust, 3, NotificationType.System);
        UI.AddMessage("No ads available at the moment.<br>Try again later.", dontDestroy: true);
        UI.AddMessage("You can't afford that yet.", dontDestroy: true, compact: true);
    }

    public void InWorld()
    {
        // The hero must be able to act. Otherwise the ring would disappear.
        ST.GameplayManager.gameState = GameState.InGame;
        var actor = SceneObject.Create("Actor");
        actor.Transform.Position = new(0, 0, 3);
        UI.CreateCastBar(actor.Transform, new(0, 2.6f, 0), "Meteor", new(1, 0.6f, 0.2f), new(1, 0.2f, 0.1f), 4, dots: 3).FadeOutDots(1);
        UI.RadialProgress(4, 0, new Vector3(0, -5.1f, 3), onComplete: null, actor.Transform, iconKey: "Star", distanceCheck: 100);
    }

    public void PlayMode() => UI.UIPlayMode();

    public void Folded()
    {
        UI.UIPlayMode();
        UI.ShowQuestPanel(false);
    }

    public void Connection() => GenericBlockerIndependent.Show(ST.Text("disconnected_reconnecting"));

    public void TestStore(int daysToPlay) => new TestDialogs().ConfirmPurchase(
        new("gempack_5000", StoreProductType.Consumable) { LocalizedTitle = "7,500 gems", LocalizedPriceText = "$9.99" }, new("$4.00", "$2.00", daysToPlay));

    public void TestVideo() => new TestDialogs().ShowVideo("LabyrinthRevive", TimeSpan.FromSeconds(3));

    public void NoAdsPromo() => Templates.Get(nameof(NoAdsPromoPopUp))!.Instantiate(UI.OverlayCanvasRect).Active = true;
}
