namespace Game;

/// <summary>The book's button in the menu: it rests after each use.</summary>
public partial class TeleportBookButton : Component
{
    private const float AfterTeleport = 15;
    private const float AfterMark = 3;
    public Button teleportBookButton = null!;

    /// <summary>Runs out with the rest.</summary>
    public Image teleportBookCooldownImage = null!;
    private static double readyAt;

    protected override void Created()
    {
        ST.GameplayManager.OnTeleportBookTeleport += OnTeleport;
        ST.GameplayManager.OnTeleportBookMark += OnMark;
    }

    protected override void Destroyed()
    {
        if (ST.GameplayManager is not { } hub)
            return;
        hub.OnTeleportBookTeleport -= OnTeleport;
        hub.OnTeleportBookMark -= OnMark;
    }

    // The menu builds its buttons anew each time: the rest goes on.
    protected override void Activated() => Show((float)(readyAt - Time.Now), 1);

    public void OnTeleport() => TeleportBookCooldown(AfterTeleport);

    public void OnMark() => TeleportBookCooldown(AfterMark);

    public void TeleportBookCooldown(float duration)
    {
        if (readyAt > Time.Now)
            return;
        readyAt = Time.Now + duration;
        Show(duration, 1);
    }

    private void Show(float seconds, float from)
    {
        bool rests = seconds > 0;
        teleportBookButton.Interactable = !rests;
        teleportBookCooldownImage.Object.Active = rests;
        if (!rests)
            return;
        teleportBookCooldownImage.TweenFill(0, seconds).From(from).Ease(Ease.Linear);
        this.CallAfter(() => Show(0, 0), seconds);
    }
}
