namespace Game;

/// <summary>The button in the menu that opens the Book of Places. Each use of the book starts a cooldown.</summary>
public partial class TeleportBookButton : Component
{
    private const float AfterTeleport = 15;
    private const float AfterMark = 3;
    public Button teleportBookButton = null!;

    /// <summary>Covers the button and shrinks during the cooldown.</summary>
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

    // The menu creates its buttons again each time it opens, so a running cooldown must continue.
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
        bool isOnCooldown = seconds > 0;
        teleportBookButton.Interactable = !isOnCooldown;
        teleportBookCooldownImage.Object.Active = isOnCooldown;
        if (!isOnCooldown)
            return;
        teleportBookCooldownImage.TweenFill(0, seconds).From(from).Ease(Ease.Linear);
        this.CallAfter(() => Show(0, 0), seconds);
    }
}
