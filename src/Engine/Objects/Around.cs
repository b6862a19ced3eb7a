using System.Numerics;

namespace Engine;

/// <summary>Sets copies of templates around its object, facing the middle: walls, lamps, a crowd.</summary>
public sealed class Around : Component
{
    /// <summary>One after another in turn.</summary>
    public string[] Templates { get; set; } = [];

    public int Count { get; set; } = 8;

    public float Radius { get; set; } = 5;

    /// <summary>Degrees at which the first stands: 0 is ahead, 90 at the right.</summary>
    public float First { get; set; }

    /// <summary>Numbers of places that stay free.</summary>
    public int[] Gaps { get; set; } = [];

    protected override void Created()
    {
        // A copy of a live one has them already.
        if (Transform.ChildCount > 0 || Templates.Length == 0)
            return;
        for (int i = 0; i < Count; i++)
            if (!Gaps.Contains(i) && Engine.Templates.Get(Templates[i % Templates.Length]) is { } template)
            {
                var turn = Rotations.Yaw(First + 360f * i / Count);
                var copy = template.Instantiate(Transform).Transform;
                copy.LocalPosition = Vector3.Transform(new(0, copy.LocalPosition.Y, Radius), turn);
                copy.LocalRotation = turn * Rotations.Yaw(180) * copy.LocalRotation;
            }
    }
}
