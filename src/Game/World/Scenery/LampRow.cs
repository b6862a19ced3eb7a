using System.Numerics;

namespace Game;

/// <summary>
/// Street lamps along a road. Until a quest is done, their light is cold or off. Then they turn warm one after another, starting next to the hero.
/// <code>&lt;LampRow road="SouthRound" questId="40"/&gt;</code>
/// </summary>
public sealed class LampRow : Component
{
    private const float SecondsPerUnit = 0.05f;

    /// <summary>Maximum distance that a lamp is moved along the road to keep clear of other roads. If that isn't enough, the lamp isn't moved at all.</summary>
    private const int MaxShift = 5;

    /// <summary>Minimum distance from the edge of any road, and from the lamps of other rows.</summary>
    private const float MinRoadDistance = 0.75f, MinLampDistance = 3;

    private static readonly Color cold = Color.Parse("#7fc8ff"), warm = Color.Parse("#ffc45a");

    /// <summary>Name of the terrain path along which the lamps are placed.</summary>
    public string road = "";

    /// <summary>The lamps turn warm when this quest is done.</summary>
    public int questId;

    /// <summary>Whether the lamps are off until this quest is done. Otherwise their light is cold.</summary>
    public bool areOut;

    /// <summary>Distance between two lamps.</summary>
    public float apart = 16;

    /// <summary>Distance from the middle of the road. The lamps are on its north or west side, or on the other side if this is negative.</summary>
    public float aside = 3.4f;

    private readonly List<(MeshRenderer Post, PointLight Light, GroundShape Floor)> lamps = [];
    private bool isWarm;

    // The lamps must exist before the terrain adds plants, which keep clear of them.
    protected override void Created()
    {
        var corners = Terrain.RoadOf(road);
        List<Vector3> others = [.. Scene.FindAll<LampRow>().SelectMany(static row => row.lamps).Select(static lamp => lamp.Post.Transform.Position)];
        float next = apart / 2;
        for (int i = 1; i < corners.Length; i++)
        {
            float length = Vector2.Distance(corners[i - 1], corners[i]);
            for (; next < length; next += apart)
                AddLamp(Vector2.Lerp(corners[i - 1], corners[i], next / length), Vector2.Normalize(corners[i] - corners[i - 1]), others);
            next -= length;
        }
    }

    protected override void FirstFrame()
    {
        isWarm = ST.QuestManager.IsQuestCompleted(questId);
        foreach (var lamp in lamps)
            Show(lamp, isWarm);
        ST.QuestManager.OnQuestComplete += OnQuestComplete;
    }

    private void AddLamp(Vector2 middle, Vector2 direction, List<Vector3> others)
    {
        var side = new Vector2(-direction.Y, direction.X);
        if (side.Y - side.X < 0 != aside < 0)
            side = -side;
        Vector3 defaultPosition = new(middle.X + side.X * MathF.Abs(aside), 0, middle.Y + side.Y * MathF.Abs(aside));
        Vector3 forward = new(direction.X, 0, direction.Y);
        var at = Enumerable.Range(0, 2 * MaxShift + 1).Select(i => defaultPosition + forward * (i % 2 == 0 ? i / 2 : -(i + 1) / 2))
            .FirstOrDefault(position => Terrain.DistanceToPath(position, withOvergrown: false) > MinRoadDistance
                && !others.Exists(other => Vector3.Distance(other.Flat(), position) < MinLampDistance), defaultPosition);
        var post = SceneObject.Create("Lamp", Transform);
        post.Transform.SetPose(at.WithY(Terrain.HeightAt(at)), Rotations.Yaw(new Vector3(-side.X, 0, -side.Y).Heading() - 90));
        var light = SceneObject.Create("Light", post.Transform);
        light.Transform.LocalPosition = new(0.7f, 2.6f, 0);
        var lamp = (post.Add<MeshRenderer>(), light.Add<PointLight>(), post.Add<GroundShape>());
        lamp.Item1.Model = "MarchLampOut";
        lamp.Item2.Range = 8.5f;
        lamp.Item2.Intensity = 1.7f;
        lamp.Item3.Picture = GroundPicture.Pool;
        lamp.Item3.Radius = 4.1f;
        lamps.Add(lamp);
    }

    private void OnQuestComplete(Quest quest)
    {
        if (quest.id != questId || isWarm)
            return;
        isWarm = true;
        var hero = ST.GameplayManager.player.Transform.Position;
        foreach (var lamp in lamps)
            this.CallAfter(() => Show(lamp, true), Vector3.Distance(hero, lamp.Post.Transform.Position) * SecondsPerUnit);
    }

    private void Show((MeshRenderer Post, PointLight Light, GroundShape Floor) lamp, bool isWarm)
    {
        if (!lamp.Post.Alive())
            return;
        lamp.Post.Model = isWarm ? "MarchLampLit" : areOut ? "MarchLampOut" : "MarchLamp";
        lamp.Light.Enabled = lamp.Floor.Enabled = isWarm || !areOut;
        lamp.Light.Color = isWarm ? warm : cold;
        lamp.Floor.Color = (isWarm ? warm : cold).WithAlpha(0.19f);
    }
}
