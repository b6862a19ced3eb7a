using System.Numerics;

namespace Game;

/// <summary>Makes its parent drop down and swing, like a sign on chains.</summary>
public sealed class SignSwing : Component
{
    private const float DropSeconds = 0.42f, Degrees = 2.6f, Seconds = 0.95f;

    /// <summary>Distance in units that the sign drops.</summary>
    public float drop = 110;

    private float time = Seconds, lift, angle;

    public void Play() => time = 0;

    protected override void Activated() => Play();

    protected override void LateFrame()
    {
        if (time >= Seconds)
            return;
        time += Time.RealStep;
        bool isOver = time >= Seconds;
        float newLift = isOver ? 0 : drop * (1 - Ease.OutBack.At(MathF.Min(1, time / DropSeconds)));
        float newAngle = isOver ? 0 : Degrees * MathF.PI / 180 * MathF.Exp(-3.6f * time) * MathF.Cos(13 * time);
        var window = (RectTransform)Transform.Parent!;
        // The sign rotates around its upper edge.
        float distanceToTop = window.Height * (1 - window.Pivot.Y);
        window.AnchoredPosition += new Vector2((MathF.Sin(newAngle) - MathF.Sin(angle)) * distanceToTop, newLift - lift);
        window.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitZ, newAngle - angle);
        lift = newLift;
        angle = newAngle;
    }
}
