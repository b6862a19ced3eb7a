namespace Game;

/// <summary>Has the size of its object's content found anew whenever it is shown.</summary>
public sealed partial class ContentSizeFitterUpdater : Component
{
    protected override void Activated()
    {
        if (Get<SizeFitter>() is not { } fitter)
            return;
        fitter.Enabled = false;
        fitter.Enabled = true;
    }
}
