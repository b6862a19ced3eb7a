namespace Game;

/// <summary>Not used by the game: makes the <see cref="SizeFitter"/> of its object recalculate the size whenever the object is shown.</summary>
public sealed class ContentSizeFitterUpdater : Component
{
    protected override void Activated()
    {
        if (Get<SizeFitter>() is not { } fitter)
            return;
        fitter.Enabled = false;
        fitter.Enabled = true;
    }
}
