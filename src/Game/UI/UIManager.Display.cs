using System.Collections;

namespace Game;

// Menu and play mode, the start screen, and the rules that switch between them.
public partial class UIManager
{
    private const float checkRedBadgeInterval = 1;

    /// <summary>True in play mode.</summary>
    [NotAuthored] public bool uiHidden;

    [NotAuthored] public UiMode currentUiMode;

    /// <summary>Seconds without a reason for play mode.</summary>
    [NotAuthored] public float timeSinceStoppedMoving;
    [NotAuthored] public float checkRedBadgeTimer;

    public event Action<UiMode>? OnPlayUiStateChange;

    /// <summary>The hand-over at the start of the game; the hub runs it once the hero exists.</summary>
    [NotBuilt]
    public new IEnumerator Started()
    {
        NotBuilt.Report();
        yield break;
    }

    [NotBuilt]
    public void OpenSelectionFlowMenu() => NotBuilt.Report();

    [NotBuilt]
    public void CloseSelectionFlowMenu() => NotBuilt.Report();

    [NotBuilt]
    public void UIPlayMode() => NotBuilt.Report();

    [NotBuilt]
    public void UIVisibleMode() => NotBuilt.Report();

    [NotBuilt]
    public void OnShowMenuButtonPressed() => NotBuilt.Report();

    [NotBuilt]
    public void HandleUiVisibility() => NotBuilt.Report();

    [NotBuilt]
    public void HandleShowMenuRedBadge() => NotBuilt.Report();

    [NotBuilt]
    public bool CheckIfPlayerIsMoving()
    {
        NotBuilt.Report();
        return false;
    }
}
