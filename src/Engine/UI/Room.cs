namespace Engine;

/// <summary>For whatever is higher than 1300 units: in a low window it is shown smaller as a whole.</summary>
public sealed class Room : FollowsWindow
{
    [Authored] private bool inPlay;

    /// <summary>The height for which it was drawn.</summary>
    public float Height { get; set; } = Canvas.ReferenceSize.Y;

    /// <summary>The height that it needs in a wide window, where its parts stand side by side; 0 = the same.</summary>
    public float Open { get; set; }

    /// <summary>It stands over the world in play, and does not grow with the pages of wide windows.</summary>
    public bool InPlay
    {
        get => inPlay;
        set
        {
            inPlay = value;
            if (IsActiveAndEnabled)
                Follow();
        }
    }

    protected internal override void Follow() => ((RectTransform)Transform).NeededHeight = inPlay ? Canvas.HeightInPlay : Canvas.IsWide && Open > 0 ? Open : Height;
}
