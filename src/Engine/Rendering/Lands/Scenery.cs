using System.Numerics;

namespace Engine;

/// <summary>Single things that are strewn in masses.</summary>
internal static class Scenery
{
    /// <summary>Height in units below which a thing throws no shadow: grass, flowers.</summary>
    private const float SmallestShadow = 0.55f;

    /// <param name="solid">Radius of its upright collider at scale 1, or none. What is soft never has one.</param>
    /// <param name="stretch">Makes it longer along its z.</param>
    public static SceneObject Put(Transform parent, string model, Vector3 place, float turn, float scale, float solid, float stretch = 1)
    {
        var thing = SceneObject.Create(model, parent);
        thing.Transform.SetPose(place, Rotations.Yaw(turn));
        thing.Transform.LocalScale = new(scale, scale, scale * stretch);
        var renderer = thing.Add<MeshRenderer>();
        (renderer.Model, renderer.IsStatic) = (model, true);
        renderer.CastsShadow = renderer.LocalBounds.Size.Y * scale > SmallestShadow;
        if (solid <= 0 || Models.Get(model) is { IsSoft: true })
            return thing;
        thing.Layer = Layer.Obstacle;
        var collider = thing.Add<CapsuleCollider>();
        (collider.Center, collider.Radius, collider.Height) = (new(0, 1.2f, 0), solid, 2.8f);
        return thing;
    }
}
