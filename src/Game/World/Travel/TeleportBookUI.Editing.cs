using System.Collections;

namespace Game;

// Renaming, moving and deleting entries. Nothing is stored until the player saves the changes.
public partial class TeleportBookUI
{
    private const float KeyboardSpace = 300;
    private bool isRenaming;
    private float height;

    public void OnEditMode()
    {
        ToggleEditing(true);
        foreach (var slot in teleportSlotUis)
            slot.OnEditMode();
    }

    public void ToggleEditing(bool active)
    {
        isEditing = active;
        saveButton.Object.Active = revertButton.Object.Active = dragDropPanel.Active = active;
        markButton.Object.Active = editButton.Object.Active = !active;
        nextPageButton.Interactable = previousPageButton.Interactable = !active;
    }

    /// <summary>Moves the page up for the keyboard and disables all slots. The slot that is being renamed enables itself again.</summary>
    public void OnRename()
    {
        if (isRenaming)
            return;
        isRenaming = true;
        mainPanel.TweenAnchoredY(height + KeyboardSpace, 0.25).Ease(Ease.OutQuad);
        foreach (var slot in teleportSlotUis)
            slot.ToggleInteractable(false);
    }

    public void OnRenameSubmit(string val)
    {
        if (!isRenaming)
            return;
        isRenaming = false;
        Run(MoveBack());
    }

    private IEnumerator MoveBack()
    {
        // Wait until the player releases the pointer. Otherwise a button would move away from under it before the click ends.
        while (Pointer.IsHeld)
            yield return null;
        mainPanel.TweenAnchoredY(height, 0.25).Ease(Ease.OutQuad);
        yield return Wait.Seconds(0.25);
        teleportSlotUis.ForEach(static slot => slot.ToggleInteractable(true));
    }

    /// <summary>Disables the other slots and the layout while an entry is being dragged.</summary>
    public void OnSlotDrag(TeleportSlotUI dragged, bool active)
    {
        foreach (var panel in panels)
            panel.Enabled = !active;
        foreach (var slot in teleportSlotUis)
            if (slot != dragged)
                slot.ToggleDragState(active);
    }

    public void OnSaveChanges()
    {
        OnRenameSubmit("");
        ST.AudioManager.PlaySound("TeleportBookSave");
        activeSlotUis.Clear();
        foreach (var slot in teleportSlotUis)
            Entries.Remove(slot.slotId);
        foreach (var slot in teleportSlotUis)
            if (slot.OnSaveChanges() && slot.data is { } entry)
                activeSlotUis[slot] = Entries[slot.slotId] = entry;
        Sort();
        ToggleEditing(false);
        SaveBook();
        InitializeSlots();
    }

    public void OnRevertChanges()
    {
        OnRenameSubmit("");
        ST.AudioManager.PlaySound("TeleportBookRevert");
        ToggleEditing(false);
        InitializeSlots();
    }
}
