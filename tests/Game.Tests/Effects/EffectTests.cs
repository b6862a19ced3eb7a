using System.Numerics;

namespace Game.Tests;

public class EffectTests
{
    public EffectTests() => Playing.StartFight();

    [Fact]
    public void An_element_strikes_when_and_as_far_as_it_is_told_and_again_when_shown_again()
    {
        var effect = SceneObject.Create("Effect");
        effect.Active = false;
        var strike = effect.Add<ElementStrike>();
        (strike.element, strike.radius, strike.delay) = (Element.Earth, 3, 0.5f);
        for (int round = 0; round < 2; round++)
        {
            effect.Active = true;
            Playing.Run(0.4);
            Assert.DoesNotContain(Scene.FindAll<GroundShape>(), shape => shape.Transform.Scale.X == 3);
            Playing.Run(0.2);
            Assert.Contains(Scene.FindAll<GroundShape>(), shape => shape.Transform.Scale.X == 3 && shape.Alpha > 0.5f);
            effect.Active = false;
        }
    }

    [Fact]
    public void Short_effects_are_shown_again_instead_of_made_anew()
    {
        var hub = ST.GameplayManager;
        foreach (string key in new[] { "MeleeHit", "Slash", "EliteFall" })
        {
            var template = Templates.Get(key)!;
            var first = hub.ShowVfx(template, Vector3.Zero, Quaternion.Identity, 0.5f);
            Assert.True(first.Object.ActiveInHierarchy && first.Object.GetAllInChildren<ParticleSystem>().TrueForAll(system => system.IsPlaying));
            Playing.Run(0.7);
            Assert.Same(first, hub.ShowVfx(template, Vector3.One, Quaternion.Identity, 0.5f));
        }
    }

    [Fact]
    public void A_blow_bends_the_body_and_the_last_one_throws_it_before_the_wall()
    {
        var wall = SceneObject.Create("Wall");
        wall.Layer = Layer.Obstacle;
        wall.Transform.Position = new(3.5f, 0, 0);
        wall.Add<BoxCollider>().Size = new(1, 6, 6);
        var actor = SceneObject.Create("Foe");
        var body = SceneObject.Create("Body", actor.Transform).Transform;
        var reaction = actor.Add<BlowReaction>();
        reaction.SetUp(body, null);

        reaction.Bend(new(-2, 0, 0), 1);
        Playing.Run(0.06);
        Assert.True(body.LocalPosition.X > 0.3f && body.LocalScale.Y < 0.85f);
        Playing.Run(0.5);
        Assert.Equal((Vector3.Zero, Vector3.One), (body.LocalPosition, body.LocalScale));

        bool hasLanded = false;
        reaction.ThrowAway(new(-2, 0, 0), 1, isRooted: false, () => hasLanded = true);
        Playing.Run(1);
        Assert.True(hasLanded);
        Assert.InRange(body.Position.X, 1.5f, 3);
    }
}
