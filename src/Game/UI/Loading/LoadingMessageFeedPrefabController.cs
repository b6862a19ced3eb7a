namespace Game;

/// <summary>A message that disappears after a few seconds, unless <see cref="dontDestroy"/> is set.</summary>
public class LoadingMessageFeedPrefabController : Component
{
    public Image Image = null!;
    public CanvasGroup group = null!;
    public Label text = null!;

    /// <summary>Whether the message stays until other code removes it. Set this before the first frame.</summary>
    [NotAuthored] public bool dontDestroy;

    public void CopyToClipboard() => Device.Clipboard = text.Text;

    /// <summary>Makes the message smaller and lets clicks pass through it.</summary>
    public void SetCompact()
    {
        group.Interactable = false;
        group.BlocksTouches = false;
        var row = (RectTransform)Transform;
        row.LocalScale = new(0.9f);
        Image.Rect.Height *= 0.8f;
        Image.Rect.LocalScale = new(0.8f, 0.82f, Image.Rect.LocalScale.Z);
        row.Height *= 0.75f;
    }

    protected override void FirstFrame()
    {
        group.TweenAlpha(1, 0.25).From(0).RealTime();
        if (dontDestroy)
            return;
        this.CallAfter(
            () =>
            {
                group.TweenAlpha(0, 0.25).RealTime();
                Object.Destroy(0.25, realTime: true);
            },
            4, isTimeScaleDependent: false);
    }
}
