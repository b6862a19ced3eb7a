using System.Numerics;

namespace Game;

// Bows and rifles reach farther than a narrow picture: it leans over to whom the hero strikes.
public partial class CameraManager
{
    /// <summary>Targets within this share of half the picture's width are seen well.</summary>
    private const float SeenWell = 0.7f;

    /// <summary>As far as the hero may come to the edge.</summary>
    private const float FarthestLean = 0.6f;

    private const float LeanRate = 1.6f;

    private const float AheadRate = 4;

    /// <summary>Around the hero; so many within make a crowd, and who is so little aside of him may cover him.</summary>
    private const float CrowdRadius = 4.5f, BodyWidth = 1.2f;

    private const int Crowd = 4;

    /// <summary>In a fight nobody covers him. Water does, always.</summary>
    private static void KeepHeroAhead()
    {
        bool isAhead = ST.GameplayManager.OrNull()?.player is { inCombat: true } hero && hero.currentState != hero.Swimming;
        CameraRig.HeroLift = ST.Hero is { bodyTransform: { } body } rider ? MathF.Max(0, body.Position.Y - rider.Transform.Position.Y) : 0;
        CameraRig.HeroAhead = Maths.MoveTowards(CameraRig.HeroAhead, isAhead ? 1 : 0, AheadRate * Time.Step);
        CameraRig.HeroMarked = Maths.MoveTowards(CameraRig.HeroMarked, isAhead && IsCovered() ? 1 : 0, AheadRate * Time.Step);
    }

    /// <summary>Somebody stands between the hero and the camera who would hide him, or several press around him.</summary>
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
            var apart = enemy.Transform.Position - hero;
            if (apart.LengthSquared() > CrowdRadius * CrowdRadius)
                continue;
            bool isBefore = Vector3.Dot(apart, camera.Forward) < 0 && MathF.Abs(Vector3.Dot(apart, camera.Right)) < BodyWidth;
            if (isBefore || ++close >= Crowd)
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
        if (shownBoss is null && !hero.isDead && GameCamera.World.OrNull() is { } seen && hero.targeter.OrNull()?.GetCenterOfTargets() is { } middle)
        {
            float halfWidth = MathF.Tan(camera.FieldOfView * Maths.DegreesToRadians / 2) * seen.Aspect * camera.Offset.Length();
            float side = Vector3.Dot(middle - hero.Transform.Position, camera.Transform.Right);
            lean = MathF.CopySign(Math.Clamp(MathF.Abs(side) - SeenWell * halfWidth, 0, FarthestLean * halfWidth), side);
        }
        // Who falls out of the sky is seen, and so is where he will land.
        float up = camera.Follow == hero.Transform && hero.heroicLanding ? (hero.bodyTransform.Position.Y - hero.Transform.Position.Y) / 2 : 0;
        camera.Lead = Vector3.Lerp(camera.Lead, camera.Transform.Right * lean, 1 - MathF.Exp(-LeanRate * Time.Step)) with { Y = up };
    }
}
