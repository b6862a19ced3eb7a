using System.Numerics;

namespace Engine;

/// <summary>Creates objects for scenery that is placed in large numbers, such as trees and grass.</summary>
internal static class Scenery
{
    /// <summary>Minimum height in units of models that cast a shadow. Grass and flowers don't.</summary>
    private const float MinShadowHeight = 0.55f;

    /// <param name="solid">Radius of the upright collider at scale 1, or 0 for none. Models that are marked as soft never get one.</param>
    /// <param name="stretch">Additional scale along the model's z axis.</param>
    public static SceneObject Put(Transform parent, string model, Vector3 position, float angle, float scale, float solid, float stretch = 1)
    {
        var thing = SceneObject.Create(model, parent);
        thing.Transform.SetPose(position, Rotations.Yaw(angle));
        thing.Transform.LocalScale = new(scale, scale, scale * stretch);
        var renderer = thing.Add<MeshRenderer>();
        renderer.Model = model;
        renderer.IsStatic = true;
        renderer.CastsShadow = renderer.LocalBounds.Size.Y * scale > MinShadowHeight;
        if (solid <= 0 || Models.Get(model) is { IsSoft: true })
            return thing;
        thing.Layer = Layer.Obstacle;
        var collider = thing.Add<CapsuleCollider>();
        collider.Center = new(0, 1.2f, 0);
        collider.Radius = solid;
        collider.Height = 2.8f;
        return thing;
    }
}
