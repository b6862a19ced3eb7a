namespace Game;

/// <summary>A place before something dangerous: as the hero comes, a banner warns him or the game takes a breath.</summary>
public sealed partial class EntranceZone : Component
{
    /// <summary>Seconds until it works again.</summary>
    public float rest = 120;

    /// <summary>Text key of the banner; none = no banner.</summary>
    public string warningKey = "";
    public float duration = 3;

    /// <summary>The blocking pause.</summary>
    public ROCController? pause;
    private double readyAt;

    protected override void TriggerEntered(Collider other)
    {
        if (Time.Now < readyAt || other.Object.GetInParents<PlayerController>() is null)
            return;
        readyAt = Time.Now + rest;
        pause?.StartRoc().Forget();
        if (warningKey.Length == 0 || Templates.Get("WarningBanner")?.Instantiate(ST.UIManager.OverlayCanvasRect).Get<WarningController>() is not { } banner)
            return;
        (banner.text, banner.duration) = (ST.Text(warningKey), duration);
        banner.Appear();
    }
}
