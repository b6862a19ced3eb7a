using System.Numerics;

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

    public Ease ease = Ease.OutQuad;

    private Vector3 place, scale;
    private float age;

    protected override void Created() => (place, scale) = (Transform.LocalPosition, Transform.LocalScale);

    protected override void Activated()
    {
        age = -delay;
        Fall();
    }

    protected override void Frame()
    {
        if (age >= seconds)
            return;
        age += Time.Step;
        Fall();
    }

    private void Fall()
    {
        float left = 1 - ease.At(Math.Clamp(age / seconds, 0, 1));
        Transform.LocalPosition = place - Vector3.Transform(Vector3.UnitZ, Transform.LocalRotation) * (height * left);
        Transform.LocalScale = age < 0 ? Vector3.Zero : scale;
    }
}
