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

    private const float AheadRate = 4, CrowdingRate = 1.5f;

    /// <summary>
    /// Numbers of followers, and of enemies within <see cref="CrowdRadius"/>, above which the hero gets a bright rim, and at which it is widest.
    /// </summary>
    private const int Few = 3, Crowd = 10;

    private const float CrowdRadius = 7;

    /// <summary>Strength of the hero's rim in boss fights with few enemies.</summary>
    private const float BossFightRim = 0.5f;

    /// <summary>How much stronger the rim stays when there are fewer enemies than before, and how fast it shrinks until then.</summary>
    private const float KeptRim = 0.2f, ShrinkRate = 0.12f;

    /// <summary>Numbers of enemies within <see cref="EffectsRadius"/> above which a fight starts to be crowded, and at which it is most crowded.</summary>
    private const int Several = 5, Many = 13;

    /// <summary>Numbers of enemies within <see cref="EffectsRadius"/> above which the hero's effects start to step back, and at which they fade most.</summary>
    private const int Pair = 2, Pack = 7;

    private const float EffectsRadius = 10;

    /// <summary>Makes sure that the hero is visible among his enemies during a fight. Does nothing while he swims, because the water must cover him.</summary>
    private static void KeepHeroVisible()
    {
        bool isAhead = ST.GameplayManager.OrNull()?.player is { inCombat: true } hero && hero.currentState != hero.Swimming;
        CameraRig.Fighter = ST.Hero?.Transform;
        CameraRig.HeroLift = ST.Hero is { bodyTransform: { } body } rider ? MathF.Max(0, body.Position.Y - rider.Transform.Position.Y) : 0;
        CameraRig.HeroAhead = Maths.MoveTowards(CameraRig.HeroAhead, isAhead ? 1 : 0, AheadRate * Time.Step);
        bool isMarked = isAhead && !ST.GameplayManager.player.isDead;
        float rim = 0, rate = AheadRate;
        if (isMarked)
        {
            int others = EnemiesWithin(CrowdRadius) + (ST.GameplayManager.player.followerController.OrNull()?.followers.Count ?? 0);
            rim = MathF.Max(ST.GameplayManager.IsInBossFight() ? BossFightRim : 0, Share(others, Few, Crowd));
        }
        // Otherwise the rim would pulsate while enemies come and go.
        if (isMarked && rim < CameraRig.HeroMarked)
            (rim, rate) = (MathF.Min(rim + KeptRim, CameraRig.HeroMarked), ShrinkRate);
        CameraRig.HeroMarked = Maths.MoveTowards(CameraRig.HeroMarked, rim, rate * Time.Step);
        int enemies = isAhead ? EnemiesWithin(EffectsRadius) : 0;
        CameraRig.Crowding = Maths.MoveTowards(CameraRig.Crowding, Share(enemies, Several, Many), CrowdingRate * Time.Step);
        CameraRig.Danger = Maths.MoveTowards(CameraRig.Danger, Share(enemies, Pair, Pack), CrowdingRate * Time.Step);

        static float Share(int count, int none, int all) => Maths.Clamp01((count - none) / (float)(all - none));
    }

    private static int EnemiesWithin(float radius)
    {
        var hero = ST.GameplayManager.player.Transform.Position;
        int count = 0;
        foreach (var enemy in ST.EnemyManager.activeEnemies)
            if (enemy.Alive() && !enemy.isDead && enemy.Object.Active && Vector3.DistanceSquared(enemy.Transform.Position, hero) < radius * radius)
                count++;
        return count;
    }

    private void LeanToTargets()
    {
        if (ST.Hero is not { } hero)
            return;
        var camera = Camera(CameraState.Default);
        float leanDistance = 0;
        if (shownBoss is null && !hero.isDead && GameCamera.World.OrNull() is { } worldCamera && hero.targeter.OrNull()?.GetCenterOfTargets() is { } middle)
        {
            float halfWidth = MathF.Tan(camera.FieldOfView * Maths.DegreesToRadians / 2) * worldCamera.Aspect * camera.Offset.Length();
            float side = Vector3.Dot(middle - hero.Transform.Position, camera.Transform.Right);
            leanDistance = MathF.CopySign(Math.Clamp(MathF.Abs(side) - VisibleShare * halfWidth, 0, MaxLean * halfWidth), side);
        }
        // While the hero drops out of the sky, show both him and the place where he will land.
        float leadHeight = camera.Follow == hero.Transform && hero.heroicLanding ? (hero.bodyTransform.Position.Y - hero.Transform.Position.Y) / 2 : 0;
        camera.Lead = Vector3.Lerp(camera.Lead, camera.Transform.Right * leanDistance, 1 - MathF.Exp(-LeanRate * Time.Step)) with { Y = leadHeight };
    }
}
