namespace Game;

/// <summary>Falls to its place out of the sky.</summary>
public sealed class DropsIn : Component
{
    /// <summary>Seconds until it falls.</summary>
    public float delay;

    /// <summary>Of the fall.</summary>
    public float seconds = 0.2f;

    /// <summary>How far against its own direction it comes from.</summary>
    public float height = 9;

    protected override void Created()
    {
        var place = Transform.LocalPosition;
        var far = place - System.Numerics.Vector3.Transform(System.Numerics.Vector3.UnitZ, Transform.LocalRotation) * height;
        var scale = Transform.LocalScale;
        Transform.LocalPosition = far;
        Transform.LocalScale = System.Numerics.Vector3.Zero;
        Transform.TweenLocalPosition(place, seconds).Delay(delay).OnStart(() => Transform.LocalScale = scale);
    }
}
