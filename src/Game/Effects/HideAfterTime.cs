namespace Game;

/// <summary>Hides its object after a while.</summary>
public sealed class HideAfterTime : Component
{
    /// <summary>Seconds until the object is hidden.</summary>
    public float after = 0.5f;

    private float age;

    protected override void Activated() => age = 0;

    protected override void Frame()
    {
        age += Time.Step;
        if (age >= after)
            Object.Active = false;
    }
}
