using System.Numerics;

namespace Game;

/// <summary>
/// Keeps a UI element slightly in motion: a lantern sways, a light flickers, a badge hops. Can be combined with other animations of the same element.
/// </summary>
public sealed class Sway : Component
{
    /// <summary>Rotation to each side in degrees.</summary>
    public float angle;

    /// <summary>Movement up and down in units.</summary>
    public float bob;

    /// <summary>How much the element grows and shrinks, as a fraction (0 to 1) of its size.</summary>
    public float breathe;

    /// <summary>How much the opacity drops when the element flickers, as a fraction (0 to 1).</summary>
    public float flicker;

    /// <summary>Height of the hops in units. The element hops twice in quick succession in each period.</summary>
    public float hop;

    /// <summary>How long a full movement takes, in seconds.</summary>
    public float period = 3.2f;

    private Graphic? light;
    private float start, height, rotation, brightness = 1;
    private Vector3 stretch = Vector3.One;

    protected override void Activated()
    {
        light = Get<Graphic>();
        // Start at a random point. Otherwise neighboring elements would move in sync. Hopping elements are meant to.
        start = Random.Shared.NextSingle() * (hop > 0 ? 0 : period);
    }

    protected override void LateFrame()
    {
        double time = start + Time.RealNow;
        float phase = (float)(time / period % 1 * Math.Tau), lift = bob * MathF.Sin(phase);
        var newScale = new Vector3(1 + breathe * MathF.Sin(phase));
        if (hop > 0)
        {
            float inHop = (float)(time % period) / HopSeconds;
            if (inHop < 2)
            {
                float hopShare = MathF.Sin(inHop % 1 * MathF.PI);
                lift += hop * hopShare;
                newScale *= new Vector3(1 - 0.08f * (hopShare - 0.5f), 1 + 0.08f * (hopShare - 0.5f), 1);
            }
        }
        if (lift != height)
        {
            ((RectTransform)Transform).AnchoredPosition += new Vector2(0, lift - height);
            height = lift;
        }
        if (newScale != stretch)
        {
            Transform.LocalScale *= newScale / stretch;
            stretch = newScale;
        }
        if (angle != 0)
        {
            float newRotation = angle * MathF.Sin(phase);
            Transform.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitZ, (newRotation - rotation) * MathF.PI / 180);
            rotation = newRotation;
        }
        if (flicker == 0 || light is null)
            return;
        float shine = 1 - flicker * (0.5f + 0.3f * (float)Math.Sin(time * 7.1) + 0.2f * (float)Math.Sin(time * 17.3));
        light.Alpha *= shine / brightness;
        brightness = shine;
    }

    private const float HopSeconds = 0.26f;
}
