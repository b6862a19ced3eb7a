using System.Collections;

namespace Game;

// Names, order and removal: on paper until they are saved.
public partial class TeleportBookUI
{
    private const float RoomForKeyboard = 300;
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

    /// <summary>The page makes room, and everything but the name steps back.</summary>
    public void OnRename()
    {
        if (isRenaming)
            return;
        isRenaming = true;
        mainPanel.TweenAnchoredY(height + RoomForKeyboard, 0.25).Ease(Ease.OutQuad);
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
        // The finger that has left the name may lie on a button: it must not slip away from under it.
        while (Pointer.IsHeld)
            yield return null;
        mainPanel.TweenAnchoredY(height, 0.25).Ease(Ease.OutQuad);
        yield return Wait.Seconds(0.25);
        teleportSlotUis.ForEach(static slot => slot.ToggleInteractable(true));
    }

    /// <summary>While one entry hangs on the finger the others wait.</summary>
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
