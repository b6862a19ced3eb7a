using System.Numerics;

namespace Game;

// A boss needs room in the picture: the camera looks between him and the hero, and up to him when he flies.
public partial class CameraManager
{
    private const float BossShare = 0.48f;
    private const float FarthestLead = 5;

    /// <summary>How far from the middle the hero may stand, as a share of half the picture's width.</summary>
    private const float FarthestAside = 0.45f;

    /// <summary>Added to the usual lens, in degrees.</summary>
    private const float WiderLens = 4;

    /// <summary>Heads above this height lift the picture.</summary>
    private const float UsualHeadHeight = 6.8f;

    private const float LiftShare = 0.75f;
    private const float HighestLift = 4;
    private const float LeadRate = 7;

    private const float FarthestBack = 28;

    /// <summary>Of the picture's height: above it lies his bar, and his face shall be seen.</summary>
    private const float HighestFace = 0.76f;

    /// <summary>Units, and units a second: back at once, for he bobs as he flies, and closer again slowly.</summary>
    private const float FarthestForFace = 9, FaceRate = 10, CloserRate = 1;

    /// <summary>So much of the way back leads towards him as well.</summary>
    private const float FaceLean = 0.4f;

    private EnemyBoss? shownBoss;
    private VirtualCamera? view;
    private float shownAround;
    private double shownUntil;
    private Transform? lead;
    private float backForFace;

    /// <summary>What the hero's camera follows during the fight.</summary>
    public void MakeRoomFor(EnemyBoss boss)
    {
        var hero = ST.GameplayManager.player;
        if (!hero.Alive())
            return;
        lead = lead.OrNull() ?? SceneObject.Create("BossLead", Transform).Transform;
        lead.Position = hero.Transform.Position;
        (shownBoss, shownAround, backForFace, view) = (boss, 0, 0, Camera(CameraState.Default));
        CameraRig.Hero = hero.Transform;
        BindCameraTo(CameraState.Default, lead);
        WidenLens(WiderLens);
    }

    /// <summary>Back to the hero alone.</summary>
    public void EndBossView()
    {
        if (shownBoss is null)
            return;
        shownBoss = null;
        CameraRig.Hero = null;
        BindCameraTo(CameraState.Default, ST.Hero?.Transform);
        WidenLens(0);
    }

    /// <summary>Steps back for a while: what the hero has to find lies within this distance of the boss. 0 ends it.</summary>
    public void ShowAround(float distance, float seconds = 0) => (shownAround, shownUntil) = (distance, Time.Now + seconds);

    /// <summary>How far the camera has to step back from its usual place.</summary>
    private float StepBack()
    {
        if (GameCamera.World.OrNull() is not { } camera)
            return 0;
        float halfWidth = MathF.Tan(camera.FieldOfView * Maths.DegreesToRadians / 2) * camera.Aspect;
        return Math.Clamp(shownAround / halfWidth - view!.Offset.Length(), 0, FarthestBack);
    }

    /// <summary>Steps back while his head is behind his bar, and comes closer again.</summary>
    private void KeepFaceFree(EnemyBoss boss)
    {
        const float hurry = 200;
        if (GameCamera.World.OrNull() is not { } camera)
            return;
        float speed = Math.Clamp((camera.ToViewport(boss.head.Position).Y - HighestFace) * hurry, -CloserRate, FaceRate);
        backForFace = Math.Clamp(backForFace + speed * Time.Step, 0, FarthestForFace);
    }

    /// <summary>A narrow picture has less room beside the hero than before him.</summary>
    private Vector3 KeepInSight(Vector3 way)
    {
        if (GameCamera.World.OrNull() is not { } camera)
            return way;
        var right = view!.Transform.Right.Flat().Unit();
        float most = MathF.Tan(camera.FieldOfView * Maths.DegreesToRadians / 2) * camera.Aspect * view.Offset.Length() * FarthestAside;
        float aside = Vector3.Dot(way, right);
        return way + right * (Math.Clamp(aside, -most, most) - aside);
    }

    private void WidenLens(float by) => TweenLens(Record(CameraState.Default), usual => usual.defaultFieldOfView + by, 0.8f);

    protected override void Frame()
    {
        LeanToTargets();
        KeepHeroAhead();
        if (shownBoss is null || !lead.Alive() || ST.GameplayManager.player is not { } hero || !hero.Alive())
            return;
        var wanted = hero.Transform.Position;
        if (shownBoss.Alive())
        {
            var way = (shownBoss.Transform.Position - wanted).Flat();
            bool isAround = Time.Now < shownUntil;
            // With the boss in the middle, as long as the hero stays in the picture.
            wanted += isAround ? way.ClampLength(shownAround * 0.8f) : KeepInSight((way * BossShare).ClampLength(FarthestLead));
            if (isAround)
                wanted -= view!.Transform.Forward * StepBack();
            KeepFaceFree(shownBoss);
            wanted += (way.Unit() * FaceLean - view!.Transform.Forward) * backForFace;
            wanted.Y += Math.Clamp((shownBoss.head.Position.Y - shownBoss.Transform.Position.Y - UsualHeadHeight) * LiftShare, 0, HighestLift);
        }
        lead.Position = Vector3.Lerp(lead.Position, wanted, 1 - MathF.Exp(-LeadRate * Time.Step));
    }
}
