namespace Game;

/// <summary>Wind that pushes the hero along the z axis of its object.</summary>
public class ForceFieldController : Component
{
    private const float PushAcceleration = 20;

    protected override void TriggerStayed(Collider other)
    {
        if (other.Get<PlayerController>() is { CanOperate: true, rb: { } body })
            body.Accelerate(Transform.Forward * PushAcceleration);
    }
}
