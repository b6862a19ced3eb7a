namespace Game;

/// <summary>
/// A zone in front of something dangerous. When the hero enters the zone, a banner warns the player, or a blocking window stops the hero for a
/// moment.
/// </summary>
public sealed class EntranceZone : Component
{
    /// <summary>Seconds until the zone can be triggered again.</summary>
    public float rest = 120;

    /// <summary>Text key of the banner. Empty for no banner.</summary>
    public string warningKey = "";
    public float duration = 3;

    /// <summary>Stops the hero for a moment when he enters the zone. Null if the zone only shows a banner.</summary>
    public ROCController? pause;
    private double readyAt;

    protected override void TriggerEntered(Collider other)
    {
        // While the start menu is open, the hero is already in the world. He enters the zone again when the game starts.
        if (Time.Now < readyAt || other.Object.GetInParents<PlayerController>() is null || ST.GameplayManager.OrNull()?.IsInGame() == false)
            return;
        readyAt = Time.Now + rest;
        pause?.StartRoc().Forget();
        if (warningKey.Length == 0 || Templates.Get("WarningBanner")?.Instantiate(ST.UIManager.OverlayCanvasRect).Get<WarningController>() is not { } banner)
            return;
        banner.text = ST.Text(warningKey);
        banner.duration = duration;
        banner.Appear();
    }
}
