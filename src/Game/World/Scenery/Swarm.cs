using System.Numerics;

namespace Game;

/// <summary>Fills a box with copies of a model. Their positions are random, but the same every time.</summary>
public sealed class Swarm : Component
{
    public string model = "";
    public int count = 20;

    /// <summary>Size of the box along each axis.</summary>
    public Vector3 size = new(10, 4, 10);

    /// <summary>Half the width of the empty strip in the middle of the box.</summary>
    public float clear;

    public Spread scale = new(0.8f, 1.3f);
    public int seed = 1;

    protected override void Created()
    {
        // Copies of an initialized object already have these parts.
        if (Transform.ChildCount > 0)
            return;
        var random = new Random(seed);
        for (int i = 0; i < count; i++)
        {
            var position = new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * size;
            position.X += MathF.CopySign(clear, position.X);
            var thing = SceneObject.Create(model, Transform);
            thing.Transform.SetPose(Transform.Point(position), Rotations.Yaw(random.NextSingle() * 360));
            thing.Transform.LocalScale = new(float.Lerp(scale.Min, scale.Max, random.NextSingle()));
            var renderer = thing.Add<MeshRenderer>();
            renderer.Model = model;
            renderer.IsStatic = true;
            renderer.CastsShadow = false;
        }
    }
}
