using System.Numerics;

namespace Engine;

/// <summary>An impassable wall along a line of points (x and z), marked by models. On layer <c>Climbable</c>, the hero can climb over it.</summary>
public sealed class Barrier : Component
{
    public Vector2[] Points { get; set; } = [];

    public float Height { get; set; } = 60;

    public float Thick { get; set; } = 2;

    /// <summary>Names of models in <c>content/models</c> that are placed along the wall.</summary>
    public string[] Models { get; set; } = [];

    /// <summary>Average distance in units between two models.</summary>
    public float Apart { get; set; } = 3;

    public Spread Scale { get; set; } = new(0.9f, 1.3f);

    /// <summary>Name of a model, 4 units long, that is repeated along the whole wall, such as a railing or a rope.</summary>
    public string Rail { get; set; } = "";

    public int Seed { get; set; } = 1;

    protected override void Created()
    {
        // A copy of an existing barrier already has its walls.
        if (Object.Find("Wall") is not null)
            return;
        var random = new Random(Seed);
        for (int i = 1; i < Points.Length; i++)
        {
            Vector2 from = Points[i - 1], to = Points[i], middle = (from + to) / 2;
            float length = Vector2.Distance(from, to);
            var wall = SceneObject.Create("Wall", Transform);
            wall.Layer = Object.Layer == Layer.Climbable ? Layer.Climbable : Layer.Obstacle;
            wall.Transform.LocalPosition = new(middle.X, 0, middle.Y);
            wall.Transform.LocalRotation = Rotations.Yaw(new Vector3(to.X - from.X, 0, to.Y - from.Y).Heading());
            wall.Add<BoxCollider>().Size = new(Thick, Height, length + Thick);
            if (Rail.Length > 0)
                LayRail(from, to, length);
            for (float at = random.NextSingle() * Apart; at < length && Models.Length > 0; at += Apart * (0.7f + 0.6f * random.NextSingle()))
            {
                float scale = float.Lerp(Scale.Min, Scale.Max, random.NextSingle());
                var position = Vector2.Lerp(from, to, at / length) + new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * Thick;
                var world = Transform.Point(new(position.X, 0, position.Y));
                Scenery.Put(
                    Transform, Models[random.Next(Models.Length)], world.WithY(Terrain.HeightAt(world) - 0.15f * scale), random.NextSingle() * 360, scale, 0);
            }
        }
    }

    private void LayRail(Vector2 from, Vector2 to, float length)
    {
        const float pieceLength = 4;
        int count = Math.Max(1, (int)MathF.Round(length / pieceLength));
        for (int i = 0; i < count; i++)
        {
            var position = Vector2.Lerp(from, to, (i + 0.5f) / count);
            var world = Transform.Point(new(position.X, 0, position.Y));
            Scenery.Put(
                Transform, Rail, world.WithY(Terrain.HeightAt(world)),
                new Vector3(to.X - from.X, 0, to.Y - from.Y).Heading(), 1, 0, stretch: length / count / pieceLength);
        }
    }
}
