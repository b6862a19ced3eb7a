using System.Globalization;

namespace Game;

/// <summary>A row in the list of loadouts.</summary>
public class LoadoutContainer : Component
{
    private const int ItemsInRow = 9;
    private const float RowHeight = 99;

    public Image bg = null!;
    public GenericButton deleteButton = null!;
    public GenericButton equipButton = null!;
    public GenericButton saveButton = null!;
    public TextInput loadoutNameInputField = null!;
    public Label loadoutIdText = null!;
    public Toggle includeMasteryToggle = null!;
    public Toggle markAsFavoriteToggle = null!;
    public RectTransform itemSetGrid = null!;
    public Label poaPresetSelectorTitle = null!;
    public DropDown poaPresetSelectorDropdown = null!;

    /// <summary>ID of the loadout in this row.</summary>
    [NotAuthored] public int bindLoadoutIndex;

    public void ShowItems(IEnumerable<QVInventory.QVItemData> items)
    {
        itemSetGrid.DestroyAllChildren();
        foreach (var item in items)
        {
            var slot = ItemContainer.AddTo(itemSetGrid);
            slot.SetData(item);
            slot.CompactMode(0.35f, -7.7f, removeListeners: true);
        }
        // The template has space for two rows of items. Remove the second one if it is empty.
        if (items.Count() <= ItemsInRow)
            ((RectTransform)Transform).Height -= RowHeight;
    }

    /// <summary>Lets the player choose the Path of Ascension preset that belongs to the loadout. Hidden until the player has unlocked this feature.</summary>
    public void ShowTrees(Loadout loadout)
    {
        bool isOpen = ST.GameplayManager.pathOfAscensionController.IsPoaUnlockedForLoadout();
        poaPresetSelectorDropdown.Object.Active = poaPresetSelectorTitle.Object.Active = isOpen;
        if (!isOpen)
            return;
        var presets = ST.SaveManager.playerProgressData.playerSkillTreeData.presets;
        List<int> ids = [-1, .. presets.Keys.Order()];
        poaPresetSelectorDropdown.Changed.Clear();
        poaPresetSelectorDropdown.Options = ids.ConvertAll(id => new DropDownOption(
            id == -1 ? ST.Text("none") : RichText.Literal(presets[id].name is { Length: > 0 } name ? name : id.ToString(CultureInfo.InvariantCulture))));
        poaPresetSelectorDropdown.SetSilently(Math.Max(0, ids.IndexOf(loadout.selectedPoaPresetIndex)));
        poaPresetSelectorDropdown.Changed.Add(index =>
        {
            loadout.selectedPoaPresetIndex = ids[index];
            ST.AudioManager.PlaySound("ButtonClick");
            if (bindLoadoutIndex == ST.SaveManager.playerProgressData.activeLoadoutIndex)
                QVInventory.ActivateSkillTreePreset(ids[index]);
        });
    }
}
