using System.Numerics;

namespace Engine.Tests;

/// <summary>Casts a ray to the ground as soon as it is created.</summary>
public sealed class Prober : Component
{
    [NotAuthored] public string? found;

    protected override void Created() => found = Physics.RayCast(Transform.Position, -Vector3.UnitY, out var hit) ? hit.Object.Name : null;
}

public class CastTests
{
    private static readonly Vector3 Down = -Vector3.UnitY;

    public CastTests() => GameLoop.Reset();

    private static BoxCollider Box(string name, Vector3 position, Vector3 size, bool trigger = false, Layer layer = Layer.Default)
    {
        var o = SceneObject.Create(name);
        o.Transform.Position = position;
        o.Layer = layer;
        var box = o.Add<BoxCollider>();
        box.Size = size;
        box.IsTrigger = trigger;
        return box;
    }

    public static TheoryData<string, Vector3, Vector3, bool, string, float> Rays => new()
    {
        { "from above", new(0, 10, 0), Down, true, "Zone", 6 },
        { "without triggers", new(0, 10, 0), Down, false, "Upper", 8 },
        { "starts inside the upper one", new(0, 1.5f, 0), Down, true, "Lower", 1.5f },
        { "starts on the bottom face", new(0, 1, 0), Down, true, "Lower", 1 },
        { "starts on the top face", new(0, 2, 0), Down, true, "Lower", 2 },
        { "no direction", new(0, 10, 0), Vector3.Zero, true, "", 0 },
        { "along the ground beside it", new(-5, 0.5f, 0), Vector3.UnitX, true, "", 0 },
        { "exactly on the edge of two triangles", new(50, 10, 50), Down, true, "Hill", 10 },
        { "exactly on the corner of six", new(52, 10, 52), Down, true, "Hill", 10 },
        { "from below a face", new(50, -3, 50), Vector3.UnitY, true, "", 0 },
    };

    [Theory]
    [MemberData(nameof(Rays))]
    public void Ray_hits_the_nearest_collider_that_it_does_not_start_in(
        string situation, Vector3 origin, Vector3 direction, bool triggers, string name, float distance)
    {
        Box("Upper", new(0, 1.5f, 0), Vector3.One);
        Box("Lower", new(0, -0.5f, 0), new(1, 1, 1));
        Box("Zone", new(0, 3.5f, 0), Vector3.One, trigger: true);
        SceneObject.Create("Hill").Add<MeshCollider>().Triangles = Grid(48, 60, 2);

        bool found = Physics.RayCast(origin, direction, out var hit, 100, triggers: triggers);

        Assert.True(found == (name != "") && (!found || hit.Object.Name == name), $"{situation}: {(found ? hit.Object.Name : "nothing")}");
        if (!found)
            return;
        Assert.Equal(distance, hit.Distance, 3);
        Assert.True(Vector3.Dot(hit.Normal, direction) < -0.99f, situation);
        Assert.True(Vector3.Distance(origin + direction * distance, hit.Point) < 0.001f, situation);
    }

    /// <summary>Returns the triangles of a flat, square ground. They face up.</summary>
    private static Vector3[] Grid(int from, int to, int size)
    {
        var corners = new List<Vector3>();
        for (int x = from; x < to; x += size)
            for (int z = from; z < to; z += size)
            {
                Vector3 a = new(x, 0, z), b = new(x, 0, z + size), c = new(x + size, 0, z + size), d = new(x + size, 0, z);
                corners.AddRange([a, b, c, a, c, d]);
            }
        return [.. corners];
    }

    [Fact]
    public void Casts_hit_every_shape_at_its_surface()
    {
        var rotation = Rotations.FromEuler(0, 45, 0);
        Vector3[] shapesAt = [new(0, 0, 0), new(10, 0, 0), new(20, 0, 0), new(30, 0, 0), new(40, 0, 0)];
        SceneObject.Create("Sphere").Add<SphereCollider>().Radius = 1;
        var capsule = SceneObject.Create("Capsule").Add<CapsuleCollider>();
        capsule.Axis = Axis.X;
        capsule.Height = 4;
        capsule.Radius = 1;
        SceneObject.Create("Box").Add<BoxCollider>().Size = new(2, 2, 2);
        SceneObject.Create("Hull").Add<HullCollider>().Points =
        [
            new(-1, -1, -1), new(1, -1, -1), new(-1, 1, -1), new(1, 1, -1), new(-1, -1, 1), new(1, -1, 1), new(-1, 1, 1), new(1, 1, 1)
        ];
        for (int i = 0; i < 4; i++)
            Scene.Roots[i].Transform.SetPose(shapesAt[i], rotation);
        Scene.Roots[0].Transform.LocalScale = new(2);

        // After the rotation by 45°, the rays along z hit an edge of the box and of the hull, and the slanted side of the capsule.
        float[] expected = [10 - 2, 10 - MathF.Sqrt(2), 10 - MathF.Sqrt(2), 10 - MathF.Sqrt(2)];
        for (int i = 0; i < 4; i++)
        {
            Assert.True(Physics.RayCast(shapesAt[i] - new Vector3(0, 0, 10), Vector3.UnitZ, out var hit));
            Assert.Equal(expected[i], hit.Distance, 2);
            Assert.True(Physics.SphereCast(shapesAt[i] + new Vector3(0, 10, 0), 0.5f, Down, out hit));
            Assert.Equal(i == 0 ? 7.5f : 8.5f, hit.Distance, 2);
            Assert.True(Vector3.Distance(shapesAt[i] + new Vector3(0, i == 0 ? 2 : 1, 0), hit.Point) < 0.01f);
        }
        Assert.False(Physics.SphereCast(shapesAt[2] + new Vector3(0, 1.2f, 0), 0.5f, Down, out _), "The sphere touches the box from the start.");
    }

    [Fact]
    public void Physics_queries_reflect_changes_immediately()
    {
        var box = Box("Box", new(100, 0, 0), Vector3.One);
        Assert.False(Physics.CheckSphere(Vector3.Zero, 0.1f));
        box.Transform.Position = Vector3.Zero;
        Assert.True(Physics.CheckSphere(Vector3.Zero, 0.1f));
        Assert.False(Physics.CheckSphere(new(2, 0, 0), 0.1f));
        box.Transform.LocalScale = new(5);
        Assert.True(Physics.CheckSphere(new(2, 0, 0), 0.1f));
        box.Enabled = false;
        Assert.False(Physics.CheckSphere(Vector3.Zero, 0.1f));
        box.Enabled = true;
        box.Object.Destroy();
        Assert.True(Physics.RayCast(new(0, 9, 0), Down), "An object that is marked for destruction must still stop rays.");
        GameLoop.Step(0.01);
        Assert.False(Physics.RayCast(new(0, 9, 0), Down));
    }

    [Fact]
    public void Colliders_of_children_can_be_hit_when_their_parent_is_created()
    {
        Templates.Add("probe.xml", """
            <Templates><Object key="Probe"><Prober/><Object name="Ground" position="0 -3 0"><BoxCollider/></Object></Object></Templates>
            """);
        Authoring.Register(typeof(Prober).Assembly);
        Assert.Equal("Ground", Templates.Get("Probe")!.Instantiate().Get<Prober>()!.found);
    }

    [Fact]
    public void Overlap_results_are_in_order_of_creation_and_respect_mask_and_buffer()
    {
        for (int i = 0; i < 6; i++)
            Box($"{i}", new((i * 7 % 6 - 3) * 0.1f, 0, 0), Vector3.One, layer: i % 2 == 0 ? Layer.Enemy : Layer.Ground);
        var found = new Collider[4];

        Assert.Equal(3, Physics.OverlapSphere(Vector3.Zero, 1, found, LayerMask.Of(Layer.Enemy)));
        Assert.Equal(["0", "2", "4"], found.Take(3).Select(c => c.Name));
        Assert.Equal(4, Physics.OverlapBox(Vector3.Zero, Vector3.One, found));
        Assert.Equal(["0", "1", "2", "3"], found.Select(c => c.Name));
        // A box rotated by 45° extends farther along x than its half size.
        Assert.Equal(0, Physics.OverlapBox(new(2.5f, 0, 0), new(1.5f, 1, 1.5f), found));
        Assert.Equal(4, Physics.OverlapBox(new(2.5f, 0, 0), new(1.5f, 1, 1.5f), new Collider[9], Rotations.Yaw(45)));
    }

    [Fact]
    public void Overlap_finds_a_collider_within_its_margin_but_a_ray_does_not()
    {
        var box = Box("Wide", Vector3.Zero, Vector3.One);
        box.Margin = 2;
        var found = new Collider[1];

        Assert.Equal(1, Physics.OverlapSphere(new(3.4f, 0, 0), 1, found));
        Assert.Equal(0, Physics.OverlapSphere(new(3.6f, 0, 0), 1, found));
        Assert.Equal(1, Physics.OverlapBox(new(3.4f, 0, 0), Vector3.One, found));
        Assert.Equal(0, Physics.OverlapBox(new(3.6f, 0, 0), Vector3.One, found));
        Assert.False(Physics.RayCast(new(1, 5, 0), Down));
    }
}
