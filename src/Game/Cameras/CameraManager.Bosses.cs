using System.Numerics;

namespace Game;

// During a boss fight, the camera looks at a point between the hero and the boss. If the boss is tall or flying, the camera looks higher.
public partial class CameraManager
{
    /// <summary>How far the view shifts toward the boss, as a fraction (0 to 1) of his distance from the hero.</summary>
    private const float BossShare = 0.48f;
    private const float MaxLead = 5;

    /// <summary>Maximum distance between the hero and the center of the screen, as a fraction of half the screen's width.</summary>
    private const float MaxSideShare = 0.45f;

    /// <summary>Degrees added to the default field of view.</summary>
    private const float WiderLens = 4;

    /// <summary>Height in units above which a boss's head makes the view move up.</summary>
    private const float NormalHeadHeight = 6.8f;

    private const float LiftShare = 0.75f;
    private const float MaxLift = 4;
    private const float LeadRate = 7;

    /// <summary>Increase of the rate at which the view returns to the hero, per second. Without it, the view would never reach a running hero.</summary>
    private const float ReturnAcceleration = 60;

    /// <summary>Distance in units from which the camera cuts to the hero, for example because he has been teleported.</summary>
    private const float MaxReturn = 40;

    private const float MaxStepBack = 28;

    /// <summary>
    /// Minimum distance between the boss's head and the lower edge of his health bar, as a fraction of the screen's height. Any closer, and the bar would cover
    /// his face when he raises his head.
    /// </summary>
    private const float FaceDistance = 0.1f;

    /// <summary>
    /// `MaxBackForFace`: maximum distance in units that the camera moves back to show the boss's face. `BackSpeed` and `CloserSpeed` are in units per second.
    /// The camera moves closer slowly, because flying bosses bob up and down.
    /// </summary>
    private const float MaxBackForFace = 12, BackSpeed = 10, CloserSpeed = 1;

    /// <summary>How far the view also shifts toward the boss when the camera moves back, as a fraction (0 to 1) of that movement.</summary>
    private const float FaceLean = 0.4f;

    private EnemyBoss? shownBoss;
    private VirtualCamera? view;
    private float shownAround;
    private double shownUntil;

    /// <summary>Point that the hero's camera follows during a boss fight.</summary>
    private Transform? lead;
    private float backForFace;
    private float returnRate;

    /// <summary>Makes the hero's camera show both him and a boss.</summary>
    public void StartBossView(EnemyBoss boss)
    {
        var hero = ST.GameplayManager.player;
        if (!hero.Alive())
            return;
        lead = lead.OrNull() ?? SceneObject.Create("BossLead", Transform).Transform;
        lead.Position = hero.Transform.Position;
        shownBoss = boss;
        shownAround = 0;
        backForFace = 0;
        view = Camera(CameraState.Default);
        CameraRig.Hero = hero.Transform;
        BindCameraTo(CameraState.Default, lead);
        WidenLens(WiderLens);
    }

    /// <summary>Makes the camera follow only the hero again.</summary>
    public void EndBossView()
    {
        if (shownBoss is null)
            return;
        shownBoss = null;
        returnRate = 0;
        CameraRig.Hero = null;
        WidenLens(0);
    }

    /// <summary>Moves the view back to the hero after a boss fight, and then binds the camera to him. Otherwise it would set off with a jerk.</summary>
    private void ReturnToHero(Transform hero)
    {
        if (!lead.Alive() || view is null || !ReferenceEquals(view.Follow, lead))
            return;
        returnRate += ReturnAcceleration * Time.Step;
        lead.Position = Vector3.Lerp(lead.Position, hero.Position, 1 - MathF.Exp(-returnRate * Time.Step));
        if (Vector3.Distance(lead.Position, hero.Position) is < 0.1f or > MaxReturn)
            BindCameraTo(CameraState.Default, hero);
    }

    /// <summary>
    /// Moves the camera back for a while, so that the player can see everything within the given distance of the boss. A distance of 0 ends this.
    /// </summary>
    public void ShowAround(float distance, float seconds = 0)
    {
        shownAround = distance;
        shownUntil = Time.Now + seconds;
    }

    /// <summary>Returns how many units the camera must move back from its default position to show the area set by <see cref="ShowAround"/>.</summary>
    private float StepBack()
    {
        if (GameCamera.World.OrNull() is not { } camera)
            return 0;
        float halfWidth = MathF.Tan(camera.FieldOfView * Maths.DegreesToRadians / 2) * camera.Aspect;
        return Math.Clamp(shownAround / halfWidth - view!.Offset.Length(), 0, MaxStepBack);
    }

    /// <summary>Moves the camera back while the boss's health bar covers his head, and then slowly closer again.</summary>
    private void KeepFaceFree(EnemyBoss boss)
    {
        const float speedFactor = 200;
        if (GameCamera.World.OrNull() is not { } camera || ST.UIManager.OrNull()?.bossHeaderController.OrNull() is not { } header)
            return;
        float maxHeight = ((RectTransform)header.staggerSlider.Transform).ScreenArea.Y / Screen.Height - FaceDistance;
        float speed = Math.Clamp((camera.ToViewport(boss.head.Position).Y - maxHeight) * speedFactor, -CloserSpeed, BackSpeed);
        backForFace = Math.Clamp(backForFace + speed * Time.Step, 0, MaxBackForFace);
    }

    /// <summary>Limits the sideways part of a camera offset, so that the hero stays visible in a narrow game window.</summary>
    private Vector3 KeepInSight(Vector3 offset)
    {
        if (GameCamera.World.OrNull() is not { } camera)
            return offset;
        var right = view!.Transform.Right.Flat().Unit();
        float maxSideOffset = MathF.Tan(camera.FieldOfView * Maths.DegreesToRadians / 2) * camera.Aspect * view.Offset.Length() * MaxSideShare;
        float sideOffset = Vector3.Dot(offset, right);
        return offset + right * (Math.Clamp(sideOffset, -maxSideOffset, maxSideOffset) - sideOffset);
    }

    private void WidenLens(float by) => TweenLens(Record(CameraState.Default), usual => usual.defaultFieldOfView + by, 0.8f);

    protected override void Frame()
    {
        LeanToTargets();
        KeepHeroVisible();
        if (ST.GameplayManager.player is not { } hero || !hero.Alive())
            return;
        if (shownBoss is null)
            ReturnToHero(hero.Transform);
        if (shownBoss is null || !lead.Alive())
            return;
        var target = hero.Transform.Position;
        if (shownBoss.Alive())
        {
            var toBoss = (shownBoss.Transform.Position - target).Flat();
            bool isAround = Time.Now < shownUntil;
            // Center the boss if the area around him must be visible. Otherwise make sure that the hero stays on the screen.
            target += isAround ? toBoss.ClampLength(shownAround * 0.8f) : KeepInSight((toBoss * BossShare).ClampLength(MaxLead));
            if (isAround)
                target -= view!.Transform.Forward * StepBack();
            KeepFaceFree(shownBoss);
            target += (toBoss.Unit() * FaceLean - view!.Transform.Forward) * backForFace;
            target.Y += Math.Clamp((shownBoss.head.Position.Y - shownBoss.Transform.Position.Y - NormalHeadHeight) * LiftShare, 0, MaxLift);
        }
        lead.Position = Vector3.Lerp(lead.Position, target, 1 - MathF.Exp(-LeadRate * Time.Step));
    }
}
