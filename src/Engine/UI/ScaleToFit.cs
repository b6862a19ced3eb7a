namespace Engine;

/// <summary>Scales its object down in low game windows so that it fits. Needed for anything higher than 1300 units.</summary>
public sealed class ScaleToFit : FollowsWindow
{
    [Authored] private bool inPlay;

    /// <summary>Height in units for which the object was designed.</summary>
    public float Height { get; set; } = Canvas.ReferenceSize.Y;

    /// <summary>Height in units that the object needs in a wide game window, where its parts are side by side. 0 if it is the same.</summary>
    public float Open { get; set; }

    /// <summary>Whether the object is shown over the world during play. Unlike pages, it then isn't enlarged in wide windows.</summary>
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
