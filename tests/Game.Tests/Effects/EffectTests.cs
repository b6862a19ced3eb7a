using System.Numerics;

namespace Game.Tests;

public class EffectTests
{
    public EffectTests() => TestGame.StartWithHero();

    private static (HitReaction Reaction, Transform Body) AddFoe(Vector3 position = default)
    {
        var foe = SceneObject.Create("Foe");
        foe.Transform.Position = position;
        var skin = SceneObject.Create("Body", foe.Transform).Add<MeshRenderer>();
        var reaction = foe.Add<HitReaction>();
        reaction.SetUp(skin.Transform, skin);
        return (reaction, skin.Transform);
    }

    [Fact]
    public void Element_strike_uses_its_delay_and_radius_each_time_it_is_shown()
    {
        var effect = SceneObject.Create("Effect");
        effect.Active = false;
        var strike = effect.Add<ElementStrike>();
        strike.element = Element.Earth;
        strike.radius = 3;
        strike.delay = 0.5f;
        for (int round = 0; round < 2; round++)
        {
            effect.Active = true;
            TestInput.Wait(0.4);
            Assert.DoesNotContain(Scene.FindAll<GroundShape>(), shape => shape.Transform.Scale.X == 3);
            TestInput.Wait(0.2);
            Assert.Contains(Scene.FindAll<GroundShape>(), shape => shape.Transform.Scale.X == 3 && shape.Alpha > 0.5f);
            effect.Active = false;
        }
    }

    [Fact]
    public void Short_effects_are_reused()
    {
        var hub = ST.GameplayManager;
        foreach (string key in new[] { "MeleeHit", "Slash", "EliteFall" })
        {
            var template = Templates.Get(key)!;
            var first = hub.ShowVfx(template, Vector3.Zero, Quaternion.Identity, 0.5f);
            Assert.True(first.Object.ActiveInHierarchy && first.Object.GetAllInChildren<ParticleSystem>().TrueForAll(system => system.IsPlaying));
            TestInput.Wait(0.7);
            Assert.Same(first, hub.ShowVfx(template, Vector3.One, Quaternion.Identity, 0.5f));
        }
    }

    [Fact]
    public void Hit_bends_the_body_and_a_deadly_hit_throws_it_up_to_a_wall()
    {
        var wall = SceneObject.Create("Wall");
        wall.Layer = Layer.Obstacle;
        wall.Transform.Position = new(3.5f, 0, 0);
        wall.Add<BoxCollider>().Size = new(1, 6, 6);
        var (reaction, body) = AddFoe();
        reaction.Bend(new(-2, 0, 0), 1);
        TestInput.Wait(0.06);
        Assert.True(body.LocalPosition.X > 0.3f && body.LocalScale.Y < 0.85f);
        TestInput.Wait(0.5);
        Assert.Equal((Vector3.Zero, Vector3.One), (body.LocalPosition, body.LocalScale));

        bool hasLanded = false;
        reaction.ThrowAway(new(-2, 0, 0), 1, isRooted: false, () => hasLanded = true);
        TestInput.Wait(1);
        Assert.True(hasLanded);
        Assert.InRange(body.Position.X, 1.5f, 3);
    }

    [Theory]
    [InlineData(0.05)]
    [InlineData(0.2)]
    public void Body_keeps_its_color_after_many_quick_hits(double secondsBetweenHits)
    {
        var (reaction, body) = AddFoe();
        for (int hit = 0; hit < 50; hit++)
        {
            reaction.Bend(new(-2, 0, 0), 1);
            reaction.Flash(new(1.5f, 1.3f, 1));
            TestInput.Wait(secondsBetweenHits);
        }
        TestInput.Wait(0.2);
        Assert.Equal(Color.White, body.Get<Renderer>()!.Tint);
    }

    [Fact]
    public void Objects_that_rotate_for_days_keep_their_size()
    {
        var wheel = SceneObject.Create("Wheel").Add<Spinning>().Transform;
        var rays = SceneObject.Create("Rays").Add<Turning>().Transform;
        // Over time, rounding errors would make the rotations longer than 1.
        wheel.LocalRotation = rays.LocalRotation = new(0, 0, 0, 1.1f);
        TestInput.Wait(0.1);
        Assert.Equal(1, wheel.LocalRotation.Length(), 0.0001f);
        Assert.Equal(1, rays.LocalRotation.Length(), 0.0001f);
    }

    [Fact]
    public void Enemy_hit_while_underground_still_comes_up()
    {
        var (reaction, body) = AddFoe();
        body.LocalPosition = new(0, -6, 0);
        reaction.Bend(new(-2, 0, 0), 1);
        body.TweenLocalY(0, 0.2);
        TestInput.Wait(0.6);
        Assert.Equal(Vector3.Zero, body.LocalPosition);
    }

    [Theory]
    [InlineData(0.6f)]
    [InlineData(1.4f)]
    public void Body_thrown_over_an_edge_does_not_float_in_the_air(float startX)
    {
        var block = SceneObject.Create("Block");
        block.Layer = Layer.Climbable;
        block.Add<BoxCollider>().Size = new(3, 1, 3);
        var (reaction, body) = AddFoe(new(startX, 0.5f, 0));
        reaction.ThrowAway(Vector3.Zero, 1, isRooted: false, landed: null);
        TestInput.Wait(1);
        Assert.InRange(body.Position.X, startX, 1.5f);
    }

    [Fact]
    public void Body_of_an_enemy_killed_high_in_the_air_falls_to_the_ground()
    {
        var ground = SceneObject.Create("Ground");
        ground.Layer = Layer.Ground;
        ground.Add<BoxCollider>().Size = new(20, 1, 20);
        var (reaction, body) = AddFoe(new(0, 5, 0));
        reaction.ThrowAway(new(3, 5, 0), 1, isRooted: false, landed: null);
        TestInput.Wait(1);
        Assert.Equal(0.5f, body.Position.Y, 0.1f);
    }

    [Fact]
    public void Large_body_thrown_on_a_slope_lands_on_the_ground()
    {
        var slope = SceneObject.Create("Slope");
        slope.Layer = Layer.Ground;
        slope.Transform.Rotation = Rotations.FromEuler(0, 0, 35);
        slope.Add<BoxCollider>().Size = new(20, 1, 20);
        var (reaction, body) = AddFoe(GroundAt(0));
        reaction.ThrowAway(new(3, 0, 0), 5, isRooted: false, landed: null);
        TestInput.Wait(1);
        Assert.Equal(GroundAt(body.Position.X).Y, body.Position.Y, 0.1f);

        static Vector3 GroundAt(float x) => Physics.RayCast(new(x, 9, 0), -Vector3.UnitY, out var hit, 20) ? hit.Point : default;
    }
}
