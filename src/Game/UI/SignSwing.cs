using System.Numerics;

namespace Game;

/// <summary>Hangs on a window's ribbon: the window comes down like a sign on its chains and swings out.</summary>
public sealed partial class SignSwing : Component
{
    private const float Drop = 110, DropSeconds = 0.42f, Degrees = 2.6f, Seconds = 0.95f;
    private float time = Seconds, lift, turn;

    protected override void Activated() => time = 0;

    protected override void LateFrame()
    {
        if (time >= Seconds)
            return;
        time += Time.RealStep;
        bool isOver = time >= Seconds;
        float newLift = isOver ? 0 : Drop * (1 - Ease.OutBack.At(MathF.Min(1, time / DropSeconds)));
        float newTurn = isOver ? 0 : Degrees * MathF.PI / 180 * MathF.Exp(-3.6f * time) * MathF.Cos(13 * time);
        var window = (RectTransform)Transform.Parent!;
        // It turns about its upper edge.
        float above = window.Height * (1 - window.Pivot.Y);
        window.AnchoredPosition += new Vector2((MathF.Sin(newTurn) - MathF.Sin(turn)) * above, newLift - lift);
        window.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitZ, newTurn - turn);
        (lift, turn) = (newLift, newTurn);
    }
}
