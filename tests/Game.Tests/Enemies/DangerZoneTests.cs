using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game.Tests;

/// <summary>Tests danger zones and beams.</summary>
public class DangerZoneTests
{
    private readonly PlayerController hero = EnemyField.Start();

    [Fact]
    public void Rectangular_danger_zone_follows_its_caster_fades_and_reports_its_end()
    {
        var caster = SceneObject.Create("Caster").Transform;
        var strip = ST.ContentManager.CreateDangerZoneRect(default, Quaternion.Identity)!;
        Assert.False(strip.Object.Active);
        int ends = 0;
        strip.Appear(default, Vector3.UnitX, 1, 10, 2, 0.4f, onComplete: () => ends++, snapTo: caster, matchRotation: true, snapOffset: Vector3.UnitY,
            animationType: DangerZoneAnimationType.FadeOut);
        Assert.Equal(new Vector2(2, 10), strip.spriteRenderer.Size);
        caster.SetPose(new(3, 0, 0), Rotations.FromEuler(0, 180, 0));
        TestInput.Wait(0.75);
        Assert.Equal((new Vector3(3, 1, 0), 0.4f, 0), (strip.Transform.Position, strip.spriteRenderer.Color.A, ends));
        Assert.Equal(-1, strip.Transform.Forward.Z, 0.001f);
        TestInput.Wait(0.3);
        Assert.Equal((1, true), (ends, strip.Alive()));
        TestInput.Wait(0.15);
        Assert.False(strip.Alive());

        // A danger zone that is destroyed early doesn't report its end. Its outline has the full length from the start, and only the filling grows.
        strip = ST.ContentManager.CreateDangerZoneRect(default, Quaternion.Identity)!;
        strip.Appear(default, Vector3.UnitX, 1, 10, 2, animatedSize: true, onComplete: () => ends++);
        TestInput.Wait(0.5);
        Assert.Equal(new Vector2(2, 10), strip.spriteRenderer.Size);
        Assert.InRange(strip.spriteRenderer.Filled, 0.2f, 0.8f);
        strip.Object.Destroy();
        TestInput.Wait(1);
        Assert.Equal(1, ends);
    }

    [Fact]
    public void Beam_only_hits_actors_of_the_given_team()
    {
        var beamObject = SceneObject.Create("Beam");
        var beamCollider = beamObject.Add<CapsuleCollider>();
        beamCollider.IsTrigger = true;
        beamCollider.Axis = Axis.Z;
        beamCollider.Enabled = false;
        var beam = beamObject.Add<GenericBeamController>();
        beam.collision = beamCollider;
        Transform start = SceneObject.Create("Start").Transform, end = SceneObject.Create("End").Transform;
        end.Position = new(0, 1, 10);
        start.Position = new(0, 1, 0);
        beam.Setup(start, end, CharacterTeam.Player);
        beam.SetBeamWidth(2);
        var hitActors = new List<QVActor>();
        beam.OnBeamHit += hitActors.Add;

        hero.Transform.Position = new(4, 0, 5);
        hero.Object.Add<CapsuleCollider>().Height = 4;
        hero.Object.Add<Body>().IsKinematic = true;
        TestGame.AddEnemy(new(0, 0, 3)).Object.Add<Body>().IsKinematic = true;
        beam.ActivateBeam();
        TestInput.Wait(0.2);
        Assert.Empty(hitActors);
        // The beam sweeps over the hero.
        end.Position = new(8, 1, 10);
        TestInput.Wait(0.2);
        Assert.Equal([hero], hitActors);
    }
}
