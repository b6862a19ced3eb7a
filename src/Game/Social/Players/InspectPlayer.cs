using System.Collections;

namespace Game;

/// <summary>Shows another player's equipment, hero power and statistics.</summary>
public class InspectPlayer : PlainWindow
{
    public enum InspectPlayerTab
    {
        Power = 0,
        Statistics = 1,
    }

    internal const int PrestigeTiers = 20;

    [NotAuthored] public InspectPlayerTab? activeTab;
    public Dictionary<InspectPlayerTab, SceneObject> tabToPanel = [];
    public Dictionary<InspectPlayerTab, Button> tabButtons = [];
    public OrderedDictionary<EquipmentSlot, ItemContainer> equipmentSlotsOnUi = [];
    public InspectStatisticController statisticPrefab = null!;
    public RectTransform statisticsContainer = null!;
    public SceneObject clanGroupTransform = null!;
    public GuildEmblemController clanEmblem = null!;

    /// <summary>Large emblem behind the character.</summary>
    public GuildEmblemController clanEmblem2 = null!;
    public Label clanName = null!;
    public SceneObject playerNameGroup = null!;
    public Label playerName = null!;
    public Image playerAvatar = null!;
    public Label activePower = null!;
    public Label maxPower = null!;
    public HeroPowerDetailsDisplayer heroPowerDisplayer = null!;
    public PrestigeRenderer prestigeRenderer = null!;
    public SceneObject dummyCharContainer = null!;
    public UIDummyCharacter dummyChar = null!;
    public Transform follower1Container = null!;
    public Transform follower2Container = null!;
    public SceneObject bannedGroup = null!;
    public Image bannedPlayerAvatar = null!;
    public Label bannedName = null!;
    public CanvasGroup canvasGroup = null!;
    public SceneObject loadingIcon = null!;

    protected override CanvasGroup Content => canvasGroup;

    protected override double Settle => 0.25;

    /// <summary>Closes immediately, because the 3D character can't fade out.</summary>
    protected override (float Seconds, float Size) Exit => (0, 1);

    protected override string CloseSound => "ButtonNegative";

    protected override void Created()
    {
        bannedGroup.Active = playerNameGroup.Active = false;
        foreach (var panel in tabToPanel.Values)
            panel.Active = false;
        dummyChar.SetAsInspectOtherPlayer();
        loadingIcon.Active = true;
        foreach (var (tab, button) in tabButtons)
            button.Click.Add(() => SwitchToTab(tab));
    }

    protected override void FirstFrame()
    {
        base.FirstFrame();
        ST.UIManager.HideOverlayCanvas(true);
    }

    public void ShowInspectPlayer(string playerId)
    {
        dummyCharContainer.Active = false;
        ST.GameServerManager.OrNull()?.Ask<PlayerInspectData>(this, server => server.SendPlayerInspect(playerId), PlayerInspectDataReceived);
    }

    public void PlayerInspectDataReceived(PlayerInspectData data)
    {
        loadingIcon.Active = false;
        var avatar = ST.UIManager.GetAvatarSprite((int)data.AvatarIndex);
        // If an earlier answer about another player has shown this group, hide it again.
        bannedGroup.Active = data.AccountDisabled;
        if (data.AccountDisabled)
        {
            (bannedPlayerAvatar.Sprite, bannedName.Text) = (avatar, RichText.Literal(data.Name));
            return;
        }
        SwitchToTab(InspectPlayerTab.Power);
        playerNameGroup.Active = dummyCharContainer.Active = true;
        (playerAvatar.Sprite, playerName.Text) = (avatar, RichText.Literal(data.Name));
        activePower.Object.Active = maxPower.Object.Active = heroPowerDisplayer.Object.Active = data.MaxAttackPower != 0;
        if (data.MaxAttackPower != 0)
        {
            (activePower.Text, maxPower.Text) = (ST.HeroPowerText(data.AttackPower), ST.HeroPowerText(data.MaxAttackPower));
            heroPowerDisplayer.SetUp(data);
        }
        ShowGuild(data.Guild);
        // Ignore tiers that this version of the game doesn't know. Everything else can still be shown.
        bool hasPrestige = data.PrestigeLevel is >= 0 and var tier && tier < PrestigeTiers;
        prestigeRenderer.Object.Active = hasPrestige;
        if (hasPrestige)
            prestigeRenderer.SetUpPrestige(data.PrestigeLevel!.Value);
        Dress(data);
        ShowStatistics(data);
    }

    private void ShowGuild(PublicGuildDataSmall? guild)
    {
        clanGroupTransform.Active = clanEmblem2.Object.Active = guild is not null;
        if (guild is null)
            return;
        clanName.Text = RichText.Literal($"{guild.GuildName} [{guild.GuildAbbreviation}]");
        foreach (var emblem in (ReadOnlySpan<GuildEmblemController>)[clanEmblem, clanEmblem2])
        {
            emblem.SetEmblem((int)guild.GuildEmblemIndex);
            emblem.SetIcon((int)guild.GuildIconIndex);
        }
    }

    private void Dress(PlayerInspectData data)
    {
        var inventory = ParseEquippedItems(data.EquippedItems);
        foreach (var (slot, widget) in equipmentSlotsOnUi)
        {
            if (inventory.GetValueOrDefault(slot) is { } item)
            {
                item.isEquipped = item.isSecured = item.isStashed = item.isSpecialItem = false;
                widget.SetData(item);
            }
            else
                widget.SetEmpty(slot);
            widget.RemoveSubscriptions();
            widget.HideBadges();
        }
        Run(DressCharacter(data.Outfit, inventory));
        ShowPet(inventory[EquipmentSlot.Follower1], follower1Container);
        ShowPet(inventory[EquipmentSlot.Follower2], follower2Container);
    }

    private IEnumerator DressCharacter(Outfit outfit, OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?> inventory)
    {
        while (!dummyChar.initialized || dummyChar.GetDresser().IsBusy())
            yield return null;
        var outfitTask = dummyChar.WearOutfit(outfit, ignoreCostume: false);
        while (!outfitTask.IsCompleted)
            yield return null;
        dummyChar.GetDresser().WearEquipmentSet(inventory);
    }

    private static void ShowPet(QVInventory.QVItemData? item, Transform place)
    {
        var look = item is null ? null : ST.ContentManager.GetItemData(item.itemId)?.prefab?.Get<QVPet>()?.data;
        place.DestroyAllChildren();
        place.Object.Active = look?.petPrefab is not null;
        if (look?.petPrefab is not null)
            PetFigure.Create(look, place);
    }

    /// <summary>Returns a player's equipment by slot. Empty slots contain null.</summary>
    public static OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?> ParseEquippedItems(List<ItemData> dataEquippedItems)
    {
        OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?> equipment = [];
        foreach (var slot in (ReadOnlySpan<EquipmentSlot>)[
            EquipmentSlot.Head, EquipmentSlot.Shoulder, EquipmentSlot.Chest, EquipmentSlot.Back, EquipmentSlot.Jewelry1, EquipmentSlot.Follower1,
            EquipmentSlot.Necklace, EquipmentSlot.Relic, EquipmentSlot.Gloves, EquipmentSlot.Belt,
            EquipmentSlot.Pants, EquipmentSlot.Boots, EquipmentSlot.Trinket,
            EquipmentSlot.Trinket2, EquipmentSlot.Jewelry2, EquipmentSlot.Follower2, EquipmentSlot.Weapon])
            equipment[slot] = null;
        var definitions = ST.GameplayManager.jewelsController.Config.jewelDefinitions;
        foreach (var data in dataEquippedItems)
        {
            // Leave out items and jewels that this version of the game doesn't know.
            if (data.IsTest || ServerLoot.ToItem(data) is not { } item)
                continue;
            if (data.ItemXp is { } xp)
                item.itemXp = (int)xp;
            if (data.Jewels is { } jewels)
                item.jewels =
                [
                    .. jewels.Where(j => definitions.GetValueOrDefault(j.Rank)?.ContainsKey(j.Family) == true)
                        .Select(static j => new JewelProgress { rank = j.Rank, family = j.Family, level = (int)j.Level, star = (int)j.Star }),
                ];
            equipment[ST.ContentManager.GetAppropriateSlot(item.itemId, equipment)] = item;
        }
        return equipment;
    }

    private void ShowStatistics(PlayerInspectData data)
    {
        statisticsContainer.DestroyAllChildren();
        Add("stat_title_account_created", ST.GetRelativeTime(data.AccountCreationDate));
        Add("stat_title_last_login", data.IsOnline ? $"<color=green>{ST.Text("online")}</color>" : ST.GetRelativeTime(data.LastLoginDate));
        Add("stat_title_time_spent_playing", ST.FormatSecondsToHours((int)data.TotalTimeSpentPlayingAsSeconds));
        Add("level", $"{data.CharLevel:N0}");
        Add("stat_title_world_chests_opened", $"{data.WorldTreasureChestsOpenCount:N0}");
        Add("stat_title_enemies_killed", $"{data.EnemiesKilledCount:N0}");
        Add("stat_title_bosses_defeated", $"{data.BossesDefeatedCount:N0}");
        Add("eternal_rift", ST.Text("level_x", data.HighestEternalRiftLevel));
        Add("heroic_rift", ST.Text("level_x", data.HighestHeroicRiftLevel));
        Add("proving_grounds", ST.Text("wave_x", data.HighestProvingGroundsWave));
        Add("proving_grounds_heroic", ST.Text("wave_x", data.HighestProvingGroundsWaveHeroic));
        Add("the_tower", ST.Text("level_x", data.HighestTowerLevel + 1));
        Add("stat_title_account_labs_completed", $"{data.LabyrinthsCompleted:N0}");
        Add("stat_title_altars_activated", $"{data.AltarsActivated:N0}");
        Add("gem_carving", $"{data.JewelsCarved:N0}");

        void Add(string title, string value)
        {
            var row = statisticPrefab.Instantiate(statisticsContainer);
            row.statName.Text = ST.Text(title);
            row.statValue.Text = value;
        }
    }

    public void SwitchToTab(InspectPlayerTab tab)
    {
        if (activeTab == tab)
            return;
        ST.AudioManager.PlaySound("ClickSound");
        activeTab = tab;
        foreach (var (otherTab, panel) in tabToPanel)
        {
            panel.Active = otherTab == tab;
            tabButtons[otherTab].Get<Image>()!.Panel = otherTab == tab ? "TabChosen" : "Tab";
            if (otherTab != tab)
                continue;
            Tweens.Stop(panel.Transform);
            panel.Transform.TweenScale(1, 0.5).From(new System.Numerics.Vector3(1.05f));
        }
        ST.UIManager.disableCurrencyNotification = false;
    }

    protected override void Closing() => ST.UIManager.HideOverlayCanvas(false);
}
