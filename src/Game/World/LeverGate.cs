namespace Game;

/// <summary>A gate that a lever lowers: until then no arrow leads through it.</summary>
public sealed class LeverGate : Component
{
    private float stood;

    protected override void Started() => stood = Transform.Position.Y;

    protected override void Frame()
    {
        const float open = 2;
        bool isShut = Transform.Position.Y > stood - open;
        if (isShut == ConditionalPathBlocker.shut.Contains(Transform))
            return;
        if (isShut)
            ConditionalPathBlocker.shut.Add(Transform);
        else
            ConditionalPathBlocker.shut.Remove(Transform);
    }

    protected override void Deactivated() => ConditionalPathBlocker.shut.Remove(Transform);
}
