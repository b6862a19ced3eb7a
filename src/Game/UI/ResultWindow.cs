namespace Game;

/// <summary>What a run has brought: the hero stands still, and no news come meanwhile, nor afterwards what was news then.</summary>
public abstract partial class ResultWindow : PlainWindow
{
    protected override string CloseSound => "ButtonPositive";

    protected override void Activated()
    {
        var ui = ST.UIManager;
        ui.coveredByWindow.While(this);
        ui.joyStick.OrNull()?.OnPointerUp();
        ui.SetNotificationsShown(false);
        // It would lie over the result, which says the same.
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
