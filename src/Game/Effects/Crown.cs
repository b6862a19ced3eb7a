using System.Numerics;

namespace Game;

/// <summary>
/// A ring of objects that break out of the ground and lean outward, such as stones, ice or swords. Their shape and position are slightly random.
/// </summary>
public sealed class Crown : Component
{
    public string model = "StoneSpike";
    public int count = 9;
    public float radius = 2;

    /// <summary>Size of each object, and its height relative to its width.</summary>
    public Spread size = new(1.1f, 1.5f), height = new(0.9f, 1.3f);

    /// <summary>How many degrees the objects lean outward.</summary>
    public Spread lean = new(22, 38);

    /// <summary>Seconds until each object appears.</summary>
    public Spread delay = new(0.02f, 0.07f);

    /// <summary>How many seconds each object stays.</summary>
    public Spread stays = new(0.75f, 0.95f);

    /// <summary>How long the objects take to sink back, in seconds.</summary>
    public float sinks = 0.3f;
    public Color tint = Color.White;

    protected override void Created()
    {
        const float unevenness = 0.15f, rootDepth = 0.1f;
        for (int i = 0; i < count; i++)
        {
            float angle = (i + unevenness * 2 * (Draw() - 0.5f)) * MathF.Tau / count, width = size.At(0, Draw());
            var (x, z) = MathF.SinCos(angle);
            var spot = SceneObject.Create("Spot", Transform).Transform;
            spot.LocalPosition = new Vector3(x, 0, z) * (radius * (1 - unevenness * Draw())) - new Vector3(0, rootDepth, 0);
            spot.LocalRotation = Rotations.FromEuler(0, angle * 180 / MathF.PI, 0) * Rotations.FromEuler(lean.At(0, Draw()), 0, 0);
            var thing = SceneObject.Create(model, spot);
            thing.Active = false;
            thing.Transform.LocalRotation = Rotations.FromEuler(0, 360 * Draw(), 0);
            thing.Transform.LocalScale = new(width, width * height.At(0, Draw()), width);
            var renderer = thing.Add<MeshRenderer>();
            renderer.Model = model;
            renderer.Tint = tint;
            var eruption = thing.Add<EruptFromGround>();
            eruption.delay = delay.At(0, Draw());
            eruption.stays = stays.At(0, Draw());
            eruption.sinks = sinks;
            thing.Active = true;
        }

        static float Draw() => Rng.Looks.NextSingle();
    }
}
