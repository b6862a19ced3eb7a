namespace Game;

/// <summary>A button of the main menu, either at a side of the game window or in a radial menu.</summary>
public class MainMenuButton : Component
{
    /// <summary>Gray while the button is locked.</summary>
    public Image[] icons = [];
    public Image redDot = null!;
    public Label label = null!;
    public Button button = null!;

    [NotAuthored] public MenuButtonType type;
    [NotAuthored] public bool isLocked;

    public void SetLock(bool b)
    {
        isLocked = b;
        foreach (var icon in icons)
            icon.Grayscale = b ? 1 : 0;
        label.Alpha = b ? 0.5f : 1;
    }

    /// <summary>Shows a bubble that says how to unlock the button.</summary>
    public void ExplainLock(MainMenuButtonConfig config) => ST.UIManager.BubbleNotification(
        Transform, config.LockText(), 2, attachToTarget: true, offset: new(0, 75, 0));
}
