using System.Numerics;

namespace Game;

/// <summary>
/// A railway through places of the world, on trestles where the land lies lower. A cart waits at its end; who steps up to it rides.
/// <code>&lt;Railway points="88 3 556, 70 5 530, 50 8 508" bothWays="true" opensWithQuest="31"/&gt;</code>
/// </summary>
public sealed class Railway : Component, INeedsBareLand
{
    /// <summary>
    /// Length of a piece of track, between which heights it stands on legs, and the length of a leg's model. What is higher hangs in the air.
    /// </summary>
    private const float Piece = 2, LowestLeg = 0.5f, HighestLeg = 20, Leg = 4;

    /// <summary>Width of the land on which nothing grows, as long as the track lies lower than the trees.</summary>
    private const float Free = 4, Trees = 5;

    /// <summary>At the bow of a cart.</summary>
    private static readonly Vector3 lantern = new(0.5f, 1.8f, 1.5f);

    public Vector3[] points = [];
    public bool bothWays;

    /// <summary>Until this quest is done it only lies there; 0 opens it from the start.</summary>
    public int opensWithQuest;

    /// <summary>From its start on the carts carry a flame in their lanterns, which lights the way; 0 is never.</summary>
    public int flameOfQuest;

    /// <inheritdoc cref="RideStart.quests"/>
    public int[] quests = [];

    private readonly List<SceneObject> flames = [];

    IEnumerable<(Vector3 Place, float Width)> INeedsBareLand.BarePlaces => FreeBelow(points, Trees);

    protected override void Created()
    {
        // A copy of a live one has its parts already.
        if (Transform.ChildCount > 0 || points.Length < 2)
            return;
        LayTrack();
        var parts = SceneObject.Create("Parts", Transform);
        parts.Active = false;
        var stops = SceneObject.Create("Stops", parts.Transform);
        var way = SceneObject.Create("Way", parts.Transform);
        foreach (var point in points)
            SceneObject.Create("Point", way.Transform).Transform.Position = point;
        var cart = SceneObject.Create("Cart", parts.Transform);
        cart.Active = false;
        var seen = SceneObject.Create("Seen", cart.Transform);
        Seen(seen);
        var rail = parts.Add<CartRailController>();
        (rail.railPointParent, rail.movingCart, rail.movingCartVisual) = (way.Transform, cart.Transform, seen.Transform);
        AddStop(stops.Transform, rail, points[0], points[1], isBackwards: false);
        if (bothWays)
            AddStop(stops.Transform, rail, points[^1], points[^2], isBackwards: true);
        if (opensWithQuest > 0)
        {
            stops.Active = false;
            var listener = parts.Add<QuestListener>();
            (listener.questId, listener.controlledObjects) = (opensWithQuest, [stops]);
        }
        if (flameOfQuest > 0)
        {
            var flame = SceneObject.Create("Flame", parts.Transform).Add<QuestListener>();
            (flame.questId, flame.listenerType, flame.controlledObjects) = (flameOfQuest, QuestListenerType.OnStart, flames);
        }
        parts.Active = true;
    }

    /// <summary>The land below a ride, wherever that is no higher above it.</summary>
    internal static IEnumerable<(Vector3 Place, float Width)> FreeBelow(Vector3[] points, float highest)
    {
        if (points.Length < 2)
            return [];
        var curve = new CurvePath(points);
        int pieces = (int)(curve.Length / Piece) + 1;
        return Enumerable.Range(0, pieces + 1).Select(i => curve[i / (float)pieces])
            .Where(at => at.Y - Terrain.HeightAt(at) < highest).Select(static at => (at, Free));
    }

    private void LayTrack()
    {
        var curve = new CurvePath(points);
        int pieces = Math.Max(1, (int)MathF.Round(curve.Length / Piece));
        var track = SceneObject.Create("Track", Transform).Transform;
        for (int i = 0; i < pieces; i++)
        {
            Vector3 from = curve[i / (float)pieces], to = curve[(i + 1f) / pieces], middle = (from + to) / 2;
            Add(track, "RailPiece", middle, Rotations.Look(to - from), Vector3.One);
            float high = middle.Y - Terrain.HeightAt(middle);
            if (i % 2 == 0 && high is > LowestLeg and < HighestLeg)
                Add(track, "TrestleLeg", middle, Rotations.Look((to - from).Flat()), new(1, (high + 0.3f) / Leg, 1));
        }
    }

    private static void Add(Transform parent, string model, Vector3 place, Quaternion turn, Vector3 scale)
    {
        var thing = SceneObject.Create(model, parent);
        thing.Transform.SetPose(place, turn);
        thing.Transform.LocalScale = scale;
        var renderer = thing.Add<MeshRenderer>();
        (renderer.Model, renderer.IsStatic) = (model, true);
    }

    private void Seen(SceneObject on)
    {
        on.Add<MeshRenderer>().Model = "MineCart";
        if (flameOfQuest == 0)
            return;
        var flame = SceneObject.Create("Flame", on.Transform);
        flame.Transform.LocalPosition = lantern;
        var light = flame.Add<PointLight>();
        (light.Color, light.Intensity, light.Range) = (Color.Parse("#ffc26a"), 3.4f, 15);
        flames.Add(flame);
    }

    private void AddStop(Transform parent, CartRailController rail, Vector3 at, Vector3 next, bool isBackwards)
    {
        var stop = SceneObject.Create("Stop", parent);
        stop.Transform.SetPose(at, Rotations.Look((next - at).Flat()));
        Seen(stop);
        stop.Layer = Layer.HeroZone;
        stop.Tag = "RailCart";
        var zone = stop.Add<BoxCollider>();
        (zone.IsTrigger, zone.Center, zone.Size) = (true, new(0, 0.6f, 0), new(2.6f, 2.4f, 3));
        var mark = stop.Add<GroundShape>();
        (mark.Kind, mark.Radius, mark.Thickness, mark.Dashes, mark.Color) = (GroundShapeKind.Ring, 1.7f, 0.12f, 10, Color.Parse("#ffb347").WithAlpha(0.85f));
        var pointer = stop.Add<CartPointerController>();
        (pointer.cartRailController, pointer.isBackwards, pointer.quests) = (rail, isBackwards, quests);
    }
}
