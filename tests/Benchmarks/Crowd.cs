using System.Numerics;
using System.Text;
using Engine;
using Jitter2;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;

namespace Benchmarks;

/// <summary>The most demanding scene for the simulation: a huge arena, and a crowd of enemies that run after the hero.</summary>
internal static class Crowd
{
    public const int Tiles = 3500;
    public const int Enemies = 175;
    private const int Side = 60;
    private const float TileSize = 4;

    private static Vector3 Tile(int i) => new((i % Side - Side / 2) * TileSize, -0.5f, (i / Side - Side / 2) * TileSize);

    private static Vector3 PositionOf(int i) => new(i % 15 * 2.2f - 16, 0, i / 15 * 2.2f - 14);

    /// <summary>Returns the position that the crowd runs to. It moves in a large circle.</summary>
    private static Vector3 Goal(double seconds) => new(40 * (float)Math.Sin(seconds / 6), 0, 40 * (float)Math.Cos(seconds / 6));

    /// <summary>Creates only the bodies of the scene, directly in the physics library. Returns an action that simulates one step.</summary>
    public static Action Bare()
    {
        var world = new World { SubstepCount = 2 };
        for (int i = 0; i < Tiles; i++)
        {
            var tile = world.CreateRigidBody();
            tile.AddShape(new BoxShape(TileSize, 1, TileSize));
            tile.Position = Tile(i);
            tile.MotionType = MotionType.Static;
            tile.Friction = 0;
            tile.DeactivationTime = TimeSpan.Zero;
        }
        var crowd = new List<RigidBody>();
        for (int i = 0; i < Enemies; i++)
        {
            var enemy = world.CreateRigidBody();
            enemy.AddShape(new CapsuleShape(0.5f, 1));
            enemy.Position = PositionOf(i) + Vector3.UnitY;
            enemy.AllowedMotion = MotionAxes.Linear;
            enemy.Friction = 0;
            enemy.DeactivationTime = TimeSpan.MaxValue;
            crowd.Add(enemy);
        }
        double time = 0;
        return () =>
        {
            time += Time.FixedStep;
            var goal = Goal(time);
            foreach (var enemy in crowd)
            {
                var velocity = (goal - (Vector3)enemy.Position).Flat().Unit() * 4;
                enemy.Velocity = velocity.WithY(enemy.Velocity.Y);
            }
            world.Step(Time.FixedStep, false);
        };
    }

    /// <summary>Creates the whole scene in the engine, with animations and path agents. Returns an action that simulates one frame.</summary>
    public static Action Live()
    {
        GameLoop.Reset();
        for (int i = 0; i < Tiles; i++)
        {
            var tile = SceneObject.Create("Tile");
            tile.Layer = Layer.Ground;
            tile.Transform.Position = Tile(i);
            tile.Add<BoxCollider>().Size = new(TileSize, 1, TileSize);
        }
        AddModel();
        var agents = new List<PathAgent>();
        for (int i = 0; i < Enemies; i++)
        {
            var enemy = SceneObject.Create("Enemy");
            enemy.Layer = Layer.Enemy;
            enemy.Transform.Position = PositionOf(i);
            enemy.Add<CapsuleCollider>().Center = Vector3.UnitY;
            enemy.Add<Body>().Frozen = Freeze.Turn;
            var agent = enemy.Add<PathAgent>();
            agent.MaxSpeed = 4;
            agents.Add(agent);
            enemy.Add<Hunter>();
            var model = SceneObject.Create("Model", enemy.Transform);
            model.Add<Skeleton>().ModelKey = "Runner";
            var animator = model.Add<Animator>();
            animator.PlayAtRandomTime("Run");
            animator.Play("Strike", 1);
            animator.SetLayerWeight(1, i % 3 == 0 ? 1 : 0);
        }
        var grid = SceneObject.Create("Paths").Add<PathService>();
        grid.Scan();
        return () =>
        {
            var goal = Goal(Time.Now);
            foreach (var agent in agents)
                agent.Destination = goal;
            GameLoop.Step(Time.FixedStep);
        };
    }

    /// <summary>Creates a model with as many bones as a humanoid. Running moves all of them, attacking only some.</summary>
    private static void AddModel()
    {
        const int limbs = 5, joints = 4;
        var bones = new StringBuilder();
        var run = new StringBuilder("clip Run 0.8 loop\n");
        var strike = new StringBuilder("clip Strike 1 loop\n");
        for (int limb = 0; limb < limbs; limb++)
        {
            for (int joint = 0; joint < joints; joint++)
            {
                bones.Append($"<Bone name=\"L{limb}{joint}\" at=\"{limb - 2} {joint * 0.4f + 0.2f} 0\">");
                foreach (var clip in limb > 2 ? [run, strike] : new[] { run })
                    clip.AppendLine($"  0 L{limb}{joint} 20 0 0").AppendLine($"  0.5 L{limb}{joint} -20 10 0");
            }
            bones.Insert(bones.Length, "</Bone>", joints);
        }
        run.AppendLine("  event 0.5 Step");
        AnimationSet.Add("runner", run.Append(strike).ToString());
        Models.Add("Runner", $"<Model plan=\"runner\">{bones}</Model>");
    }
}

/// <summary>Checks every frame whether it can see its target, as enemies do.</summary>
internal sealed class Hunter : Component
{
    private static readonly LayerMask cover = LayerMask.Of(Layer.Ground, Layer.Obstacle);
    private PathAgent agent = null!;

    [NotAuthored] public int Steps { get; private set; }

    [NotAuthored] public bool SeesTarget { get; private set; }

    protected override void Created() => agent = Get<PathAgent>()!;

    public void Step() => Steps++;

    protected override void Frame()
    {
        var eye = Transform.Position + new Vector3(0, 1.5f, 0);
        SeesTarget = !Physics.RayCast(eye, agent.Destination - Transform.Position, 20, cover);
    }
}
