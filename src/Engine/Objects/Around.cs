using System.Numerics;

namespace Engine;

/// <summary>Places copies of templates in a circle around its object, facing the center. Used for things like walls, lamps and crowds.</summary>
public sealed class Around : Component
{
    /// <summary>Names of the templates to copy, repeated in this order.</summary>
    public string[] Templates { get; set; } = [];

    public int Count { get; set; } = 8;

    public float Radius { get; set; } = 5;

    /// <summary>Angle of the first copy in degrees: 0 is in front, 90 to the right.</summary>
    public float First { get; set; }

    /// <summary>Positions to leave empty, counted from 0.</summary>
    public int[] Gaps { get; set; } = [];

    protected override void Created()
    {
        // A copy of a live object already contains the children.
        if (Transform.ChildCount > 0 || Templates.Length == 0)
            return;
        for (int i = 0; i < Count; i++)
            if (!Gaps.Contains(i) && Engine.Templates.Get(Templates[i % Templates.Length]) is { } template)
            {
                var rotation = Rotations.Yaw(First + 360f * i / Count);
                var copy = template.Instantiate(Transform).Transform;
                copy.LocalPosition = Vector3.Transform(new(0, copy.LocalPosition.Y, Radius), rotation);
                copy.LocalRotation = rotation * Rotations.Yaw(180) * copy.LocalRotation;
            }
    }
}
