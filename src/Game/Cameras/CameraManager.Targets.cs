using System.Numerics;

namespace Game;

// Bows and rifles reach farther than a narrow game window shows, so the camera shifts toward the hero's targets.
public partial class CameraManager
{
    /// <summary>Distance from the center of the screen within which targets are clearly visible, as a fraction of half the screen's width.</summary>
    private const float VisibleShare = 0.7f;

    /// <summary>Maximum distance that the camera shifts, as a fraction of half the screen's width.</summary>
    private const float MaxLean = 0.6f;

    private const float LeanRate = 1.6f;

    private const float AheadRate = 4;

    /// <summary>
    /// `CrowdRadius`: distance in units within which enemies can cover the hero. `BodyWidth`: sideways distance within which an enemy in front of him does.
    /// </summary>
    private const float CrowdRadius = 4.5f, BodyWidth = 1.2f;

    /// <summary>Number of nearby enemies that cover the hero even if none of them is in front of him.</summary>
    private const int Crowd = 4;

    /// <summary>Makes sure that the hero is visible among his enemies during a fight. Does nothing while he swims, because the water must cover him.</summary>
    private static void KeepHeroVisible()
    {
        bool isAhead = ST.GameplayManager.OrNull()?.player is { inCombat: true } hero && hero.currentState != hero.Swimming;
        CameraRig.HeroLift = ST.Hero is { bodyTransform: { } body } rider ? MathF.Max(0, body.Position.Y - rider.Transform.Position.Y) : 0;
        CameraRig.HeroAhead = Maths.MoveTowards(CameraRig.HeroAhead, isAhead ? 1 : 0, AheadRate * Time.Step);
        CameraRig.HeroMarked = Maths.MoveTowards(CameraRig.HeroMarked, isAhead && IsCovered() ? 1 : 0, AheadRate * Time.Step);
    }

    /// <summary>Returns whether an enemy between the hero and the camera hides him, or several enemies crowd around him.</summary>
    private static bool IsCovered()
    {
        if (GameCamera.World.OrNull()?.Transform is not { } camera)
            return false;
        var hero = ST.GameplayManager.player.Transform.Position;
        int close = 0;
        foreach (var enemy in ST.EnemyManager.activeEnemies)
        {
            if (!enemy.Alive() || enemy.isDead || !enemy.Object.Active)
                continue;
            var offset = enemy.Transform.Position - hero;
            if (offset.LengthSquared() > CrowdRadius * CrowdRadius)
                continue;
            bool isInFront = Vector3.Dot(offset, camera.Forward) < 0 && MathF.Abs(Vector3.Dot(offset, camera.Right)) < BodyWidth;
            if (isInFront || ++close >= Crowd)
                return true;
        }
        return false;
    }

    private void LeanToTargets()
    {
        if (ST.Hero is not { } hero)
            return;
        var camera = Camera(CameraState.Default);
        float lean = 0;
        if (shownBoss is null && !hero.isDead && GameCamera.World.OrNull() is { } worldCamera && hero.targeter.OrNull()?.GetCenterOfTargets() is { } middle)
        {
            float halfWidth = MathF.Tan(camera.FieldOfView * Maths.DegreesToRadians / 2) * worldCamera.Aspect * camera.Offset.Length();
            float side = Vector3.Dot(middle - hero.Transform.Position, camera.Transform.Right);
            lean = MathF.CopySign(Math.Clamp(MathF.Abs(side) - VisibleShare * halfWidth, 0, MaxLean * halfWidth), side);
        }
        // While the hero drops out of the sky, show both him and the place where he will land.
        float up = camera.Follow == hero.Transform && hero.heroicLanding ? (hero.bodyTransform.Position.Y - hero.Transform.Position.Y) / 2 : 0;
        camera.Lead = Vector3.Lerp(camera.Lead, camera.Transform.Right * lean, 1 - MathF.Exp(-LeanRate * Time.Step)) with { Y = up };
    }
}
