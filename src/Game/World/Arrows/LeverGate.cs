namespace Game;

/// <summary>Keeps arrows from leading through a gate until a lever has lowered it.</summary>
public sealed class LeverGate : Component
{
    private float closedHeight;

    protected override void FirstFrame() => closedHeight = Transform.Position.Y;

    protected override void Frame()
    {
        const float minDrop = 2;
        bool isShut = Transform.Position.Y > closedHeight - minDrop;
        if (isShut == ConditionalPathBlocker.shut.Contains(Transform))
            return;
        if (isShut)
            ConditionalPathBlocker.shut.Add(Transform);
        else
            ConditionalPathBlocker.shut.Remove(Transform);
    }

    protected override void Deactivated() => ConditionalPathBlocker.shut.Remove(Transform);
}
