using System.Numerics;

namespace Game;

/// <summary>
/// A rope that runs through several points, with a post at each end. The hero slides along it, hanging 1.3 units below the rope.
/// <code>&lt;Ropeway points="-138 16.5 160, -160 8 181, -177 2.8 197" bothWays="true"/&gt;</code>
/// </summary>
public sealed class Ropeway : Component, INeedsBareLand
{
    /// <summary>Height of the posts, and height of the rope above which trees don't get in the hero's way.</summary>
    private const float PostHeight = 2.5f, AboveTrees = 8;

    public Vector3[] points = [];

    /// <summary>Whether the hero can also slide from the last point to the first. Don't use this for steep ropes, which should only lead down.</summary>
    public bool bothWays;

    /// <inheritdoc cref="RideStart.quests"/>
    public int[] quests = [];

    IEnumerable<(Vector3 Position, float Width)> INeedsBareLand.BarePlaces => Railway.FreeBelow(points, AboveTrees);

    protected override void Created()
    {
        // Copies of an initialized object already have these parts.
        if (Transform.ChildCount > 0 || points.Length < 2)
            return;
        var parts = SceneObject.Create("Parts", Transform);
        parts.Active = false;
        var rope = SceneObject.Create("Rope", parts.Transform);
        foreach (var point in points)
            SceneObject.Create("Point", rope.Transform).Transform.Position = point;
        var line = rope.Add<LineRenderer>();
        var curve = new CurvePath(points);
        int pieces = (int)(curve.Length / 3) + 1;
        for (int i = 0; i <= pieces; i++)
            line.Points.Add(curve[i / (float)pieces]);
        line.Width = 0.09f;
        line.Color = Color.Parse("#7a5734");
        line.EndColor = Color.Parse("#7a5734");
        var ride = rope.Add<ZiplineRope>();
        AddEnd(parts.Transform, ride, points[0], points[1], 1);
        AddEnd(parts.Transform, bothWays ? ride : null, points[^1], points[^2], 0);
        parts.Active = true;
    }

    private void AddEnd(Transform parent, ZiplineRope? rope, Vector3 at, Vector3 next, float start)
    {
        var end = SceneObject.Create("End", parent).Transform;
        end.SetPose(at - new Vector3(0, PostHeight, 0), Rotations.Look((next - at).Flat()));
        end.Object.Add<MeshRenderer>().Model = "RopePost";
        if (rope is null)
            return;
        end.Object.Layer = Layer.HeroZone;
        end.Object.Tag = "SlideRope";
        var zone = end.Object.Add<BoxCollider>();
        zone.IsTrigger = true;
        zone.Center = new(0, 1, 0);
        zone.Size = new(1.7f, 2.2f, 1.7f);
        var mark = end.Object.Add<GroundShape>();
        mark.Kind = GroundShapeKind.Ring;
        mark.Radius = 1;
        mark.Thickness = 0.1f;
        mark.Dashes = 8;
        mark.Color = Color.Parse("#58e8ff").WithAlpha(0.8f);
        var controller = end.Object.Add<ZiplineController>();
        controller.ziplineRope = rope;
        controller.startingPositionOnZipline = start;
        controller.quests = quests;
    }
}
