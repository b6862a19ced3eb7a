using System.Collections;

namespace Game;

// Modal pop-ups one at a time, level-up screens one at a time, bottom pop-ups, details of items.
public partial class UIManager
{
    /// <summary>Built and hidden, waiting for their turn.</summary>
    [NotAuthored] public Queue<GenericPopUp> popupQueue = new();
    [NotAuthored] public Queue<LevelUpUiController> levelUpUIQue = new();
    [NotAuthored] public bool isDisplayingPopup;
    [NotAuthored] public bool isDisplayingLevelUpUI;

    /// <summary>From the request until the pop-up is gone.</summary>
    [NotAuthored] public bool itemPopUpActive;
    [NotAuthored] public bool consumableItemPopUpActive;

    /// <summary>Asks every open bottom pop-up to close.</summary>
    public event Action? CloseBottomPopUpTriggered;

    public bool anyPopUpActive => popupQueue.Count > 0 || isDisplayingPopup;

    /// <summary>A modal pop-up that waits until those before it are closed.</summary>
    [NotBuilt]
    public GenericPopUp ShowGenericPopUp(
        string title, string description, List<GenericPopUp.PopUpButton> buttons, float height = 350, bool hideCloseButtons = false)
    {
        NotBuilt.Report();
        return GenericPopUpPrefab.Instantiate(OverlayCanvasRect);
    }

    /// <summary>A modal pop-up at once, over everything that is open.</summary>
    [NotBuilt]
    public void ShowGenericPopUpForced(
        string title, string description, List<GenericPopUp.PopUpButton> buttons, float height = 350, bool hideCloseButtons = false,
        bool isFinalCanvas = false, bool pauseGameWhilePopUp = false) => NotBuilt.Report();

    /// <summary>A message with one button, at once.</summary>
    [NotBuilt]
    public void ShowBasicPopUp(string buttonTitle, string windowTitle, string description, int height = 350) => NotBuilt.Report();

    [NotBuilt]
    public IEnumerator HandlePopUps()
    {
        NotBuilt.Report();
        yield break;
    }

    [NotBuilt]
    public BottomPopUpController ShowBottomPopUp(string title, string message, string? buttonText, Action? action, string? icon)
    {
        NotBuilt.Report();
        return BottomPopUpPrefab.Instantiate(OverlayCanvasRect);
    }

    [NotBuilt]
    public BottomPopUpController ShowBottomPopUp(
        string title, string message, List<(string Caption, Action? Action, ButtonGenericTypes Style)> buttons, string? icon, bool isActionAutoClose)
    {
        NotBuilt.Report();
        return BottomPopUpPrefab.Instantiate(OverlayCanvasRect);
    }

    public void TriggerCloseBottomPopUps() => CloseBottomPopUpTriggered?.Invoke();

    /// <summary>Announces a new level; not before player level 5.</summary>
    [NotBuilt]
    public void ShowLevelUp(bool isMastery, string mainLine1Text, string mainLine2Text, List<LevelUpResult> results) => NotBuilt.Report();

    [NotBuilt]
    public IEnumerator HandleLevelUpUIs()
    {
        NotBuilt.Report();
        yield break;
    }

    /// <summary>Shows an item's details; nothing while another item's are open.</summary>
    [NotBuilt]
    public void ItemPopUp(QVInventory.QVItemData? itemData, bool overlayParent = false) => NotBuilt.Report();

    [NotBuilt]
    public void ConsumableItemPopUp(QVInventory.QVConsumableItemData? consumableData) => NotBuilt.Report();
}
