namespace Game;

/// <summary>The button in the menu that opens the Book of Places. Each use of the book starts a cooldown.</summary>
public class TeleportBookButton : Component
{
    private const float SecondsAfterTeleport = 15;
    private const float SecondsAfterMark = 3;
    public Button teleportBookButton = null!;

    /// <summary>Covers the button and shrinks during the cooldown.</summary>
    public Image teleportBookCooldownImage = null!;
    private static double readyAt;

    /// <summary>Duration of the last cooldown, in seconds.</summary>
    private static float cooldown;

    protected override void Created()
    {
        ST.GameplayManager.OnTeleportBookTeleport += OnTeleport;
        ST.GameplayManager.OnTeleportBookMark += OnMark;
    }

    // The menu creates its buttons again each time it opens, so a running cooldown must continue.
    protected override void Activated() => Show((float)(readyAt - Time.Now));

    public void OnTeleport() => TeleportBookCooldown(SecondsAfterTeleport);

    public void OnMark() => TeleportBookCooldown(SecondsAfterMark);

    public void TeleportBookCooldown(float duration)
    {
        if (readyAt > Time.Now)
            return;
        readyAt = Time.Now + duration;
        cooldown = duration;
        Show(duration);
    }

    private void Show(float seconds)
    {
        bool isOnCooldown = seconds > 0;
        teleportBookButton.Interactable = !isOnCooldown;
        teleportBookCooldownImage.Object.Active = isOnCooldown;
        if (!isOnCooldown)
            return;
        teleportBookCooldownImage.TweenFill(0, seconds).From(seconds / cooldown).Ease(Ease.Linear);
        this.CallAfter(() => Show(0), seconds);
    }
}
