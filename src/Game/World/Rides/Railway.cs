using System.Numerics;

namespace Game;

/// <summary>
/// A railway through several points, on trestles where the ground is lower. The ride starts when the hero steps up to the cart at the first point.
/// <code>&lt;Railway points="88 3 556, 70 5 530, 50 8 508" bothWays="true" opensWithQuest="31"/&gt;</code>
/// </summary>
public sealed class Railway : Component, INeedsBareLand
{
    /// <summary>
    /// Length of a piece of track, minimum and maximum height at which the track has legs, and length of the leg's model. Higher track has no visible support.
    /// </summary>
    private const float PieceLength = 2, MinLegHeight = 0.5f, MaxLegHeight = 20, LegModelLength = 4;

    /// <summary>Distance from the middle of the track to each foot of a leg.</summary>
    private const float FootDistance = 1.15f;

    /// <summary>
    /// `BareWidth`: width of the strip below the track that is kept free of plants. `TreeHeight`: plants may grow under track higher than this.
    /// </summary>
    private const float BareWidth = 4, TreeHeight = 5;

    /// <summary>Position of the lantern on a cart.</summary>
    private static readonly Vector3 lantern = new(0.5f, 1.8f, 1.5f);

    public Vector3[] points = [];

    /// <summary>Whether there is also a cart at the end.</summary>
    public bool bothWays;

    /// <summary>Quest that opens the railway when it is completed, or 0 if it is always open.</summary>
    public int opensWithQuest;

    /// <summary>Quest that lights the lanterns of the carts when it is accepted, or 0 if they have no light.</summary>
    public int flameOfQuest;

    /// <inheritdoc cref="RideStart.quests"/>
    public int[] quests = [];

    private readonly List<SceneObject> flames = [];

    IEnumerable<(Vector3 Position, float Width)> INeedsBareLand.BarePlaces => FreeBelow(points, TreeHeight);

    protected override void Created()
    {
        // Copies of an initialized object already have these parts.
        if (Transform.ChildCount > 0 || points.Length < 2)
            return;
        LayTrack();
        var parts = SceneObject.Create("Parts", Transform);
        parts.Active = false;
        var stops = SceneObject.Create("Stops", parts.Transform);
        var path = SceneObject.Create("Way", parts.Transform);
        foreach (var point in points)
            SceneObject.Create("Point", path.Transform).Transform.Position = point;
        var cart = SceneObject.Create("Cart", parts.Transform);
        cart.Active = false;
        var visual = SceneObject.Create("Seen", cart.Transform);
        AddCartModel(visual);
        var rail = parts.Add<CartRailController>();
        rail.railPointParent = path.Transform;
        rail.movingCart = cart.Transform;
        rail.movingCartVisual = visual.Transform;
        AddStop(stops.Transform, rail, points[0], points[1], isBackwards: false);
        if (bothWays)
            AddStop(stops.Transform, rail, points[^1], points[^2], isBackwards: true);
        if (opensWithQuest > 0)
        {
            stops.Active = false;
            var listener = parts.Add<QuestListener>();
            listener.questId = opensWithQuest;
            listener.controlledObjects = [stops];
            listener.puffs = true;
        }
        if (flameOfQuest > 0)
        {
            var flame = SceneObject.Create("Flame", parts.Transform).Add<QuestListener>();
            flame.questId = flameOfQuest;
            flame.listenerType = QuestListenerType.OnStart;
            flame.controlledObjects = flames;
        }
        parts.Active = true;
    }

    /// <summary>Returns the ground to keep free of plants: wherever a ride is less than <paramref name="maxHeight"/> above it.</summary>
    internal static IEnumerable<(Vector3 Position, float Width)> FreeBelow(Vector3[] points, float maxHeight)
    {
        if (points.Length < 2)
            return [];
        var curve = new CurvePath(points);
        int pieces = (int)(curve.Length / PieceLength) + 1;
        return Enumerable.Range(0, pieces + 1).Select(i => curve[i / (float)pieces])
            .Where(at => at.Y - Terrain.HeightAt(at) < maxHeight).Select(static at => (at, BareWidth));
    }

    private void LayTrack()
    {
        var curve = new CurvePath(points);
        int pieces = Math.Max(1, (int)MathF.Round(curve.Length / PieceLength));
        var track = SceneObject.Create("Track", Transform).Transform;
        for (int i = 0; i < pieces; i++)
        {
            Vector3 from = curve[i / (float)pieces], to = curve[(i + 1f) / pieces], middle = (from + to) / 2;
            Add(track, "RailPiece", middle, Rotations.Look(to - from), Vector3.One);
            var rotation = Rotations.Look((to - from).Flat());
            var foot = Vector3.Transform(new(FootDistance, 0, 0), rotation);
            float height = middle.Y - MathF.Min(Terrain.HeightAt(middle + foot), Terrain.HeightAt(middle - foot));
            if (i % 2 == 0 && height is > MinLegHeight and < MaxLegHeight)
                Add(track, "TrestleLeg", middle, rotation, new(1, (height + 0.3f) / LegModelLength, 1));
        }
    }

    private static void Add(Transform parent, string model, Vector3 position, Quaternion rotation, Vector3 scale)
    {
        var thing = SceneObject.Create(model, parent);
        thing.Transform.SetPose(position, rotation);
        thing.Transform.LocalScale = scale;
        var renderer = thing.Add<MeshRenderer>();
        renderer.Model = model;
        renderer.IsStatic = true;
    }

    private void AddCartModel(SceneObject cart)
    {
        cart.Add<MeshRenderer>().Model = "MineCart";
        if (flameOfQuest == 0)
            return;
        var flame = SceneObject.Create("Flame", cart.Transform);
        flame.Transform.LocalPosition = lantern;
        var light = flame.Add<PointLight>();
        light.Color = Color.Parse("#ffc26a");
        light.Intensity = 3.4f;
        light.Range = 15;
        flames.Add(flame);
    }

    private void AddStop(Transform parent, CartRailController rail, Vector3 at, Vector3 next, bool isBackwards)
    {
        var stop = SceneObject.Create("Stop", parent);
        stop.Transform.SetPose(at, Rotations.Look((next - at).Flat()));
        AddCartModel(stop);
        stop.Layer = Layer.HeroZone;
        stop.Tag = "RailCart";
        var zone = stop.Add<BoxCollider>();
        zone.IsTrigger = true;
        zone.Center = new(0, 0.6f, 0);
        zone.Size = new(2.6f, 2.4f, 3);
        var mark = stop.Add<GroundShape>();
        mark.Kind = GroundShapeKind.Ring;
        mark.Radius = 1.7f;
        mark.Thickness = 0.12f;
        mark.Dashes = 10;
        mark.Color = Color.Parse("#ffb347").WithAlpha(0.85f);
        var pointer = stop.Add<CartPointerController>();
        pointer.cartRailController = rail;
        pointer.isBackwards = isBackwards;
        pointer.quests = quests;
    }
}
