using System.Numerics;

namespace Game;

/// <summary>
/// Small motion of what is never quite still: a lantern sways, a finger bobs, a light flickers, a red dot hops.
/// It adds to whatever else moves the picture.
/// </summary>
public sealed partial class Sway : Component
{
    /// <summary>Degrees to each side.</summary>
    public float angle;

    /// <summary>Units up and down.</summary>
    public float bob;

    /// <summary>Share by which it grows and shrinks.</summary>
    public float breathe;

    /// <summary>Share of its light that comes and goes.</summary>
    public float flicker;

    /// <summary>Height of two quick hops, once a period.</summary>
    public float hop;

    /// <summary>Seconds of a swing.</summary>
    public float period = 3.2f;

    private Graphic? light;
    private float start, height, turn, brightness = 1;
    private Vector3 stretch = Vector3.One;

    protected override void Activated()
    {
        light = Get<Graphic>();
        // Neighbours do not move in step.
        start = Random.Shared.NextSingle() * (hop > 0 ? 0 : period);
    }

    protected override void LateFrame()
    {
        double time = start + Time.RealNow;
        float phase = (float)(time / period % 1 * Math.Tau), lift = bob * MathF.Sin(phase);
        var grown = new Vector3(1 + breathe * MathF.Sin(phase));
        if (hop > 0)
        {
            float inHop = (float)(time % period) / HopSeconds;
            if (inHop < 2)
            {
                float up = MathF.Sin(inHop % 1 * MathF.PI);
                lift += hop * up;
                grown *= new Vector3(1 - 0.08f * (up - 0.5f), 1 + 0.08f * (up - 0.5f), 1);
            }
        }
        if (lift != height)
        {
            ((RectTransform)Transform).AnchoredPosition += new Vector2(0, lift - height);
            height = lift;
        }
        if (grown != stretch)
        {
            Transform.LocalScale *= grown / stretch;
            stretch = grown;
        }
        if (angle != 0)
        {
            float now = angle * MathF.Sin(phase);
            Transform.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitZ, (now - turn) * MathF.PI / 180);
            turn = now;
        }
        if (flicker == 0 || light is null)
            return;
        float shine = 1 - flicker * (0.5f + 0.3f * (float)Math.Sin(time * 7.1) + 0.2f * (float)Math.Sin(time * 17.3));
        light.Alpha *= shine / brightness;
        brightness = shine;
    }

    private const float HopSeconds = 0.26f;
}
