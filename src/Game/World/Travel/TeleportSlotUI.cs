using System.Numerics;

namespace Game;

/// <summary>A slot of the Book of Places.</summary>
public class TeleportSlotUI : Component, IDragHandler, IDropHandler
{
    private const float DisabledAlpha = 0.5f;
    public CanvasGroup canvasGroup = null!;
    public RectTransform rectTransform = null!;

    /// <summary>Contains the name and the button to teleport.</summary>
    public SceneObject mainPanel = null!;

    /// <summary>Contains the name and the buttons to rename and delete the entry.</summary>
    public SceneObject editPanel = null!;
    public Label nameText = null!;
    public Label emptyText = null!;
    public Button teleportButton = null!;
    public Button renameButton = null!;
    public Button deleteButton = null!;
    public TextInput nameInputField = null!;
    public Button lockedButton = null!;
    public SceneObject plusIcon = null!;

    /// <summary>Index of the slot, counted across all pages.</summary>
    [NotAuthored] public int slotId;

    /// <summary>A copy of the entry. Changes are stored only when the player saves them.</summary>
    [NotAuthored] public TeleportData? data;
    [NotAuthored] public bool isLocked;
    [NotAuthored] public bool isDeleted;

    private TeleportBookUI book = null!;
    private bool dragEnabled, inEditMode, isRenaming, dragInProcess;
    private Vector2 initialPosition;
    private int order;

    protected override void Created()
    {
        teleportButton.Click.Add(() =>
        {
            if (data is { } entry && !inEditMode)
                book.OnTeleport(entry);
        });
        lockedButton.Click.Add(() => book.OnTryUnlock());
        renameButton.Click.Add(OnRename);
        deleteButton.Click.Add(OnDelete);
        nameInputField.Submitted.Add(OnSubmitTextField);
        nameInputField.FocusLost.Add(OnSubmitTextField);
    }

    /// <summary>Clears the slot and assigns it to another position in the book.</summary>
    public void Bind(TeleportBookUI owner, int id)
    {
        book = owner;
        slotId = id;
        inEditMode = false;
        isRenaming = false;
        dragEnabled = false;
        ResetData();
        ToggleInteractable(true);
    }

    public void SetData(TeleportData d)
    {
        data = new() { Id = slotId, Name = d.Name, WorldId = d.WorldId, Position = d.Position };
        isDeleted = emptyText.Object.Active = false;
        ShowName();
    }

    public void ResetData()
    {
        if (dragInProcess)
            EndDrag();
        data = null;
        isDeleted = false;
        mainPanel.Active = editPanel.Active = false;
        emptyText.Object.Active = true;
    }

    private void ShowName()
    {
        nameText.Text = RichText.Literal(data?.Name ?? "");
        nameInputField.SetSilently(data?.Name ?? "");
        nameInputField.Interactable = false;
    }

    public void SetLocked(bool first)
    {
        isLocked = true;
        lockedButton.Object.Active = true;
        lockedButton.Interactable = true;
        plusIcon.Active = first;
    }

    public void SetUnlocked() => isLocked = lockedButton.Object.Active = false;

    public void OnMainMode()
    {
        inEditMode = false;
        dragEnabled = false;
        mainPanel.Active = data is not null;
        editPanel.Active = false;
    }

    public void OnEditMode()
    {
        inEditMode = true;
        dragEnabled = true;
        lockedButton.Interactable = plusIcon.Active = false;
        mainPanel.Active = false;
        editPanel.Active = data is not null;
    }

    public void OnRename()
    {
        book.OnRename();
        isRenaming = true;
        ToggleInteractable(true);
        nameInputField.Interactable = true;
        nameInputField.SetSilently("");
        nameInputField.Focus();
    }

    public void OnSubmitTextField(string value)
    {
        if (!isRenaming)
            return;
        isRenaming = false;
        nameInputField.Interactable = false;
        data?.Name = value;
        nameText.Text = RichText.Literal(value);
        book.OnRenameSubmit(value);
    }

    public void OnDelete()
    {
        isDeleted = emptyText.Object.Active = true;
        editPanel.Active = false;
    }

    /// <summary>Prepares the entry for saving. Returns false if there is none, or if the player has deleted it.</summary>
    public bool OnSaveChanges()
    {
        if (data is null || isDeleted)
            return false;
        data.Id = slotId;
        return true;
    }

    public void ToggleInteractable(bool interactable)
    {
        canvasGroup.Interactable = canvasGroup.BlocksTouches = interactable;
        canvasGroup.Alpha = interactable ? 1 : DisabledAlpha;
    }

    public void ToggleDragState(bool active)
    {
        dragEnabled = !active;
        canvasGroup.Alpha = active ? DisabledAlpha : 1;
    }

    // The player can swap entries by drag and drop.

    void IDragHandler.DragBegan(PointerEvent e)
    {
        initialPosition = rectTransform.AnchoredPosition;
        if (!dragEnabled || isRenaming || isLocked || data is null || isDeleted)
            return;
        dragInProcess = true;
        book.OnSlotDrag(this, true);
        canvasGroup.BlocksTouches = false;
        order = rectTransform.SiblingIndex;
        rectTransform.SetAsLastSibling();
    }

    void IDragHandler.Dragged(PointerEvent e)
    {
        if (dragInProcess && rectTransform.Parent is RectTransform parent)
            rectTransform.AnchoredPosition += parent.FromScreen(e.Position) - parent.FromScreen(e.Position - e.Movement);
    }

    void IDragHandler.DragEnded(PointerEvent e) => EndDrag();

    private void EndDrag()
    {
        if (!dragInProcess)
            return;
        dragInProcess = false;
        canvasGroup.BlocksTouches = true;
        rectTransform.SiblingIndex = order;
        rectTransform.AnchoredPosition = initialPosition;
        book.OnSlotDrag(this, false);
    }

    void IDropHandler.Dropped(PointerEvent e)
    {
        if (isLocked || !inEditMode || e.Dragged?.Get<TeleportSlotUI>() is not { data: { } draggedData } other || other == this || other.isDeleted)
            return;
        var ownData = isDeleted ? null : data;
        SetData(draggedData);
        if (ownData is null)
            other.ResetData();
        else
            other.SetData(ownData);
        OnEditMode();
        other.OnEditMode();
    }
}
