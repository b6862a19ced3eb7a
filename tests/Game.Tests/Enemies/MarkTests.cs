using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game.Tests;

/// <summary>What warns of a blow on the ground, and beams.</summary>
public class MarkTests
{
    private readonly PlayerController hero = EnemyField.Start();

    [Fact]
    public void A_strip_follows_fades_and_tells_of_its_end()
    {
        var caster = SceneObject.Create("Caster").Transform;
        var strip = ST.ContentManager.CreateDangerZoneRect(default, Quaternion.Identity)!;
        Assert.False(strip.Object.Active);
        int ends = 0;
        strip.Appear(default, Vector3.UnitX, 1, 10, 2, 0.4f, onComplete: () => ends++, snapTo: caster, matchRotation: true, snapOffset: Vector3.UnitY,
            animationType: DangerZoneAnimationType.FadeOut);
        Assert.Equal(new Vector2(2, 10), strip.spriteRenderer.Size);
        caster.SetPose(new(3, 0, 0), Rotations.FromEuler(0, 180, 0));
        Playing.Run(0.75);
        Assert.Equal((new Vector3(3, 1, 0), 0.4f, 0), (strip.Transform.Position, strip.spriteRenderer.Color.A, ends));
        Assert.Equal(-1, strip.Transform.Forward.Z, 0.001f);
        Playing.Run(0.3);
        Assert.Equal((1, true), (ends, strip.Alive()));
        Playing.Run(0.15);
        Assert.False(strip.Alive());

        // One that is taken away says nothing. Its line shows from the beginning how far the blow will reach.
        strip = ST.ContentManager.CreateDangerZoneRect(default, Quaternion.Identity)!;
        strip.Appear(default, Vector3.UnitX, 1, 10, 2, animatedSize: true, onComplete: () => ends++);
        Playing.Run(0.5);
        Assert.Equal(new Vector2(2, 10), strip.spriteRenderer.Size);
        Assert.InRange(strip.spriteRenderer.Filled, 0.2f, 0.8f);
        strip.Object.Destroy();
        Playing.Run(1);
        Assert.Equal(1, ends);
    }

    [Fact]
    public void A_beam_tells_of_one_side_only()
    {
        var beamObject = SceneObject.Create("Beam");
        var reach = beamObject.Add<CapsuleCollider>();
        (reach.IsTrigger, reach.Axis, reach.Enabled) = (true, Axis.Z, false);
        var beam = beamObject.Add<GenericBeamController>();
        beam.collision = reach;
        Transform start = SceneObject.Create("Start").Transform, end = SceneObject.Create("End").Transform;
        end.Position = new(0, 1, 10);
        start.Position = new(0, 1, 0);
        beam.Setup(start, end, CharacterTeam.Player);
        beam.SetBeamWidth(2);
        var touched = new List<QVActor>();
        beam.OnBeamHit += touched.Add;

        hero.Transform.Position = new(4, 0, 5);
        hero.Object.Add<CapsuleCollider>().Height = 4;
        hero.Object.Add<Body>().IsKinematic = true;
        Playing.AddEnemy(new(0, 0, 3)).Object.Add<Body>().IsKinematic = true;
        beam.ActivateBeam();
        Playing.Run(0.2);
        Assert.Empty(touched);
        // It sweeps over him.
        end.Position = new(8, 1, 10);
        Playing.Run(0.2);
        Assert.Equal([hero], touched);
    }
}
