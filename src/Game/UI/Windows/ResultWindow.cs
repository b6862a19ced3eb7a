namespace Game;

/// <summary>
/// Base class of windows that show the result of a run. While the window is open, the hero can't act. Notifications are hidden during that time and then
/// discarded.
/// </summary>
public abstract class ResultWindow : PlainWindow
{
    protected ResultWindow() => whileOpen = WhileOpen.ProtectHero;

    protected override string CloseSound => "ButtonPositive";

    protected override void Activated()
    {
        var ui = ST.UIManager;
        ui.joyStick.OrNull()?.OnPointerUp();
        ui.SetNotificationsShown(false);
        // The banner would cover the result, which contains the same message.
        ui.RemoveAnimatedNotification();
    }

    protected override void Deactivated()
    {
        if (ST.UIManager.OrNull() is not { } ui)
            return;
        ui.ClearNotifications();
        ui.SetNotificationsShown(true);
    }
}
