using System.Globalization;

namespace Game;

/// <summary>
/// The window with the player's loadouts, each of which can be equipped with one click. During play, the player can switch between the two favorites.
/// </summary>
public class LoadoutPanel : Component
{
    private const int MaxFavorites = 2;

    public SceneObject addLoadoutButtonPrefab = null!;
    public LoadoutContainer loadoutDisplayPrefab = null!;
    public GenericPopUpBehaviour _genericPopUpBehaviour = null!;
    public RectTransform loadOutContainer = null!;
    public Label availableSlotsText = null!;
    public Label activeLoadoutText = null!;

    /// <summary>Shown while the player has chosen fewer than two favorites.</summary>
    public Label markTwoFavoriteLoadoutsText = null!;
    public Button unequipAllItems = null!;
    [NotAuthored] public Button? addLoadoutButton;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static OrderedDictionary<int, Loadout> playerLoadouts => Progress.loadouts;

    private static QVInventory playerInventory => ST.GameplayManager.player.inventory;

    private static int activeLoadoutIndex => Progress.activeLoadoutIndex;

    private static Loadout? activeLoadout => playerLoadouts.GetValueOrDefault(activeLoadoutIndex);

    public static int maxLoadoutSlots => GameProgressConfig.PlayerLevelingSettings.defaultLoadoutSlots
        + GameProgressConfig.ShopSettings.StorageExpansion.perLoadoutExpansionAmount
            * Math.Max(0, ST.SaveManager.playerAccountData.shopData.storageExpansionData.loadoutSlotExpansionCount);

    private static int playerLoadoutCount => playerLoadouts.Count;

    private static bool isFull => playerLoadoutCount >= maxLoadoutSlots;

    private static int FavoriteCount => playerLoadouts.Values.Count(static loadout => loadout.isFavorite);

    public static readonly Color activeLoadoutColor = new(0.1755f, 0.425f, 0.285f);
    public static readonly Color defaultLoadoutColor = new(0.2f, 0.29f, 0.37f);

    protected override void FirstFrame()
    {
        UpdateContents();
        unequipAllItems.Click.Add(() =>
        {
            playerInventory.UnequipAllItems();
            _genericPopUpBehaviour.Close();
            Progress.activeLoadoutIndex = -1;
        });
    }

    public void UpdateContents()
    {
        loadOutContainer.DestroyAllChildren();
        availableSlotsText.Text = ST.Text("loadout_slots", playerLoadoutCount, maxLoadoutSlots);
        availableSlotsText.Color = isFull ? Color.Red : Color.White;
        foreach (var (id, loadout) in playerLoadouts)
        {
            var row = loadoutDisplayPrefab.Instantiate(loadOutContainer);
            row.Object.Active = true;
            SetLoadoutDisplay(row, loadout, id);
        }
        if (!isFull)
        {
            var tile = addLoadoutButtonPrefab.Instantiate(loadOutContainer);
            tile.Active = true;
            addLoadoutButton = tile.GetInChildren<Button>()!;
            addLoadoutButton.Click.Add(AddLoadout);
        }
        ShowActiveLoadout();
        CheckMarkNotification();
    }

    // The player has typed the name, so don't interpret it as rich text.
    private void ShowActiveLoadout() => activeLoadoutText.Text =
        activeLoadout is { } active ? $"{ST.Text("active_loadout")}: {RichText.Literal(active.name ?? "")}" : ST.Text("no_active_loadout");

    public void SetLoadoutDisplay(LoadoutContainer row, Loadout loadout, int id)
    {
        row.bindLoadoutIndex = id;
        row.loadoutNameInputField.SetSilently(loadout.name ?? "");
        row.loadoutIdText.Text = id.ToString(CultureInfo.InvariantCulture);
        row.includeMasteryToggle.SetSilently(loadout.includeMastery);
        row.markAsFavoriteToggle.SetSilently(loadout.isFavorite);
        row.bg.Color = id == activeLoadoutIndex ? activeLoadoutColor : defaultLoadoutColor;

        row.deleteButton.SetButtonOnClick(_ => DeleteLoadout(row));
        row.equipButton.SetButtonOnClick(_ => EquipLoadout(row));
        row.saveButton.SetButtonOnClick(_ => SaveLoadout(row, notification: true));
        row.includeMasteryToggle.Changed.Add(_ => SaveLoadout(row, notification: false));
        row.markAsFavoriteToggle.Changed.Add(isOn => OnLoadOutFavoriteChange(row, id, isOn));
        row.loadoutNameInputField.Changed.Add(text => UpdateLoadoutName(row, text));

        row.ShowItems(playerInventory.inventory
            .Where(item => !string.IsNullOrEmpty(item.uniqueId) && loadout.equipmentUniqueIds.ContainsValue(item.uniqueId))
            .OrderBy(static item => item.itemType.Value));
        row.ShowTrees(loadout);
    }

    public void CheckMarkNotification() => markTwoFavoriteLoadoutsText.Object.Active = FavoriteCount < MaxFavorites;

    public void OnLoadOutFavoriteChange(LoadoutContainer row, int id, bool value)
    {
        if (value && FavoriteCount >= MaxFavorites)
        {
            ST.UIManager.Explain("favorite_loadout_title", "favorite_loadout_desc", 300);
            row.markAsFavoriteToggle.SetSilently(false);
        }
        else
            playerLoadouts.GetValueOrDefault(id)?.isFavorite = value;
        CheckMarkNotification();
    }

    public void AddLoadout()
    {
        if (isFull)
            return;
        int id = playerLoadoutCount == 0 ? 1 : playerLoadouts.Keys.Max() + 1;
        playerInventory.SaveCurrentEquipmentToLoadOut(id, $"{ST.Text("new_loadout")} {id.ToString(CultureInfo.InvariantCulture)}", includeMastery: true);
        // The new loadout contains the current equipment, and is therefore the active one.
        Progress.activeLoadoutIndex = id;
        UpdateContents();
    }

    /// <summary>Replaces the content of a loadout with the current equipment. Asks for confirmation, unless the loadout is new.</summary>
    public void SaveLoadout(LoadoutContainer row, bool notification)
    {
        int id = row.bindLoadoutIndex;
        if (!playerLoadouts.TryGetValue(id, out var loadout))
            return;
        bool withTalents = row.includeMasteryToggle.IsOn;
        if (loadout.isFreshLoadout)
            Confirm();
        else
            Ask("overwrite_loadout_title", "overwrite_loadout_desc", Confirm);

        void Confirm()
        {
            loadout.isFreshLoadout = false;
            playerInventory.SaveCurrentEquipmentToLoadOut(id, loadout.name ?? "", withTalents);
            ST.AudioManager.PlaySound("ButtonPositive");
            playerInventory.LoadEquipmentFromLoadOut(id);
            ST.AudioManager.PlaySound("ItemEquip");
            if (!this.Alive())
                return;
            UpdateContents();
            // UpdateContents has replaced the rows, so find the new row of this loadout.
            if (loadOutContainer.Children.Select(static child => child.Object.Get<LoadoutContainer>())
                .FirstOrDefault(r => r?.bindLoadoutIndex == id && !r.Object.IsBeingDestroyed) is not { } saved)
                return;
            saved.bg.TweenColor(saved.bg.Color, 0.25).From(activeLoadoutColor.Brightness(2).Saturation(1.25f));
            if (notification)
                ST.UIManager.BubbleNotification(saved.saveButton.Transform, ST.Text("loadout_saved"), 1, offset: new(0, -100, 0));
        }
    }

    public void EquipLoadout(LoadoutContainer row)
    {
        playerInventory.LoadEquipmentFromLoadOut(row.bindLoadoutIndex);
        ST.AudioManager.PlaySound("ItemEquip");
        ST.FloatingTextManager.ShowFloatingText(
            ST.GameplayManager.player.Transform.Position,
            $"{ST.Text("loadout")}: {RichText.Literal(playerLoadouts.GetValueOrDefault(row.bindLoadoutIndex)?.name ?? "")}", 2, 7,
            color: Color.White, type: FloatingTextType.Notification);
        _genericPopUpBehaviour.Close();
    }

    public void DeleteLoadout(LoadoutContainer row) => Ask("delete_loadout_title", "delete_loadout_desc", () =>
    {
        if (row.bindLoadoutIndex == activeLoadoutIndex)
            Progress.activeLoadoutIndex = -1;
        playerLoadouts.Remove(row.bindLoadoutIndex);
        ST.AudioManager.PlaySound("ButtonNegative");
        if (this.Alive())
            UpdateContents();
    });

    public void UpdateLoadoutName(LoadoutContainer row, string text)
    {
        playerLoadouts.GetValueOrDefault(row.bindLoadoutIndex)?.name = text;
        ShowActiveLoadout();
    }

    private static void Ask(string title, string text, Action yes) => ST.UIManager.ShowGenericPopUp(
        ST.Text(title), ST.Text(text),
        [new(ST.Text("no"), ButtonGenericTypes.Negative), new(ST.Text("yes"), ButtonGenericTypes.Positive, yes) { NeedsClick = true }], 350);
}
