namespace Game;

/// <summary>Keeps a label as high as its text.</summary>
public sealed class TMPHeightFitter : Component
{
    public Label? tmp;

    protected override void Created() => tmp ??= Get<Label>();

    protected override void Frame()
    {
        if (tmp is not null && MathF.Abs(tmp.PreferredHeight - tmp.Rect.Height) > 0.01f)
            tmp.Rect.Height = tmp.PreferredHeight;
    }
}
