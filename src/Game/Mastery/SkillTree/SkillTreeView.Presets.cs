using System.Globalization;
using System.Numerics;

namespace Game;

// Selecting, editing and sharing presets.
public partial class SkillTreeView
{
    public DropDown? presetDropdown;
    public Button? renameButton;
    public Button? exportButton;
    public Button? importButton;
    public Button? newButton;
    public Button? deleteButton;
    public SceneObject? renamePanel;
    public TextInput? renameInput;
    public Button? renameOkButton;
    public Button? renameCancelButton;

    private readonly List<int> _presetIdOrder = [];
    private bool isFillingDropDown;

    private static bool IsFull => Data.presets.Count >= PlayerSkillTreeData.MaxPresetCount;

    private static string NameOf(int id) => Data.presets[id].name is { Length: > 0 } name ? name : id.ToString(CultureInfo.InvariantCulture);

    private void WirePresetUI()
    {
        presetDropdown?.Changed.Add(OnPresetDropdownChanged);
        renameButton?.Click.Add(ShowRenamePanel);
        renameOkButton?.Click.Add(ApplyRename);
        renameInput?.Submitted.Add(_ => ApplyRename());
        // While the text field has the focus, Escape only removes the focus. Close the panel as well.
        renameInput?.FocusLost.Add(_ =>
        {
            if (Keys.WasPressed(Key.Escape))
                renamePanel?.Active = false;
        });
        renameCancelButton?.Click.Add(() => renamePanel?.Active = false);
        newButton?.Click.Add(CreateNewPreset);
        deleteButton?.Click.Add(ConfirmDeleteActivePreset);
        exportButton?.Click.Add(ExportActivePreset);
        importButton?.Click.Add(ConfirmImportFromClipboard);
        renamePanel?.Active = false;
    }

    private void RefreshPresetDropdown()
    {
        if (presetDropdown is null)
            return;
        _presetIdOrder.Clear();
        _presetIdOrder.AddRange(Data.presets.Keys.Order());
        isFillingDropDown = true;
        presetDropdown.Options = _presetIdOrder.ConvertAll(id => new DropDownOption(RichText.Literal(NameOf(id))));
        presetDropdown.Value = Math.Max(0, _presetIdOrder.IndexOf(Data.activePresetId));
        isFillingDropDown = false;
    }

    private void OnPresetDropdownChanged(int index)
    {
        if (isFillingDropDown || index < 0 || index >= _presetIdOrder.Count || _presetIdOrder[index] == Data.activePresetId)
            return;
        Data.activePresetId = _presetIdOrder[index];
        ShowText("activated_x", Data.GetActivePreset().name);
        ShowActivePreset("SkillTreePresetChange");
        Data.OnPresetChangedTrigger();
    }

    private void ShowActivePreset(string sound)
    {
        ST.AudioManager.PlaySound(sound);
        CloseTooltipAndSelection();
        BigChangeVfxPlay();
        ReloadFromActivePreset();
    }

    private void ShowRenamePanel()
    {
        if (renamePanel is null || renameInput is null)
            return;
        Data.GetActivePreset();
        renameInput.CharacterLimit = PlayerSkillTreePreset.MaxNameLength;
        renameInput.Text = NameOf(Data.activePresetId);
        renamePanel.Active = true;
        renameInput.Focus();
    }

    private void ApplyRename()
    {
        if (renameInput is null)
            return;
        string name = renameInput.Text.Trim();
        Data.GetActivePreset().name = name.Length > 0 ? name : Data.activePresetId.ToString(CultureInfo.InvariantCulture);
        renamePanel?.Active = false;
        RefreshPresetDropdown();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private void CreateNewPreset()
    {
        if (IsFull)
        {
            ShowBubble(newButton!, "preset_limit_reached", PlayerSkillTreeData.MaxPresetCount);
            return;
        }
        int id = Enumerable.Range(0, PlayerSkillTreeData.MaxPresetCount).First(i => !Data.PresetIdExists(i));
        Data.presets[id] = new() { name = $"{ST.Text("new_preset")} {id}" };
        Data.activePresetId = id;
        ShowActivePreset("SkillTreePresetChange");
        ShowText("new_preset");
        SaveNewOrder();
    }

    private void SaveNewOrder()
    {
        ST.SaveManager.ForcedRemoteAndLocalSave();
        RefreshPresetDropdown();
        Data.OnPresetChangedTrigger();
    }

    private void ConfirmDeleteActivePreset()
    {
        if (Data.presets.Count < 2)
            ShowBubble(deleteButton!, "cannot_delete_last");
        else
            Ask("delete_preset_are_you_sure", RichText.Literal(Data.GetActivePreset().name), 320, DoDeleteActivePreset);
    }

    private void DoDeleteActivePreset()
    {
        int id = Data.activePresetId;
        string name = Data.GetActivePreset().name;
        Data.presets.Remove(id);
        foreach (var loadout in ST.SaveManager.playerProgressData.loadouts.Values)
            if (loadout.selectedPoaPresetIndex == id)
                loadout.selectedPoaPresetIndex = -1;
        Data.activePresetId = Data.presets.Count > 0 ? Data.presets.Keys.Min() : -1;
        ShowActivePreset("SkillTreePresetDelete");
        ShowText("deleted_x", name);
        SaveNewOrder();
    }

    private void ConfirmResetActivePreset()
    {
        Data.GetActivePreset();
        Ask("reset_preset_are_you_sure", RichText.Literal(NameOf(Data.activePresetId)), 360, DoResetActivePreset);
    }

    private void DoResetActivePreset()
    {
        Data.GetActivePreset().levelsByIndex.Clear();
        ShowActivePreset("SkillTreePresetChange");
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ShowText("reset_ok");
        Data.OnPresetUpdatedTrigger();
    }

    private void ExportActivePreset()
    {
        var preset = Data.GetActivePreset();
        Device.Clipboard = preset.ExportPreset();
        ShowBubble(exportButton!, "copied");
        ShowText("copied_preset", preset.name);
    }

    private void ConfirmImportFromClipboard()
    {
        string code = Device.Clipboard;
        if (IsFull)
            ShowBubble(importButton!, "preset_limit_reached", PlayerSkillTreeData.MaxPresetCount);
        else if (string.IsNullOrEmpty(code))
            ShowBubble(importButton!, "clipboard_empty");
        else
            Ask("are_you_sure_import", value: null, 340, () => DoImportFromClipboard(code));
    }

    private void DoImportFromClipboard(string code)
    {
        if (Data.ImportPreset(code, setAsActive: true) < 0)
        {
            ShowBubble(importButton!, "import_failed");
            return;
        }
        ShowActivePreset("SkillTreePresetChange");
        ShowText("import_ok");
        ShowBubble(importButton!, "import_ok");
        RefreshPresetDropdown();
    }

    private static void ShowText(string key, string name = "") =>
        ST.UIManager.AddMessage(ST.Text(key, RichText.Literal(name)), dontDestroy: false, compact: true);

    private static void ShowBubble(Button button, string key, object? value = null) => ST.UIManager.BubbleNotification(
        button.Transform, ST.Text(key, value), 2, offset: new Vector3(0, 210, 0));
}
