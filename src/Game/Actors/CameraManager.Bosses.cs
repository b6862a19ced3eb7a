using System.Numerics;

namespace Game;

// A boss needs room in the picture: the camera looks between him and the hero, and up to him when he flies.
public partial class CameraManager
{
    private const float BossShare = 0.48f;
    private const float FarthestLead = 5;

    /// <summary>Added to the usual lens, in degrees.</summary>
    private const float WiderLens = 4;

    /// <summary>Heads above this height lift the picture.</summary>
    private const float UsualHeadHeight = 6.8f;

    private const float LiftShare = 0.75f;
    private const float HighestLift = 4;
    private const float LeadRate = 7;

    private EnemyBoss? shownBoss;
    private Transform? lead;

    /// <summary>What the hero's camera follows during the fight.</summary>
    public void MakeRoomFor(EnemyBoss boss)
    {
        var hero = ST.GameplayManager.player;
        if (!hero.Alive())
            return;
        lead = lead.OrNull() ?? SceneObject.Create("BossLead", Transform).Transform;
        lead.Position = hero.Transform.Position;
        shownBoss = boss;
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
        BindCameraTo(CameraState.Default, ST.GameplayManager.player.OrNull()?.Transform);
        WidenLens(0);
    }

    private void WidenLens(float by) => TweenLens(Record(CameraState.Default), usual => usual.defaultFieldOfView + by, 0.8f);

    protected override void Frame()
    {
        if (shownBoss is null || !lead.Alive() || ST.GameplayManager.player is not { } hero || !hero.Alive())
            return;
        var wanted = hero.Transform.Position;
        if (shownBoss.Alive())
        {
            wanted += ((shownBoss.Transform.Position - wanted).Flat() * BossShare).ClampLength(FarthestLead);
            wanted.Y += Math.Clamp((shownBoss.head.Position.Y - shownBoss.Transform.Position.Y - UsualHeadHeight) * LiftShare, 0, HighestLift);
        }
        lead.Position = Vector3.Lerp(lead.Position, wanted, 1 - MathF.Exp(-LeadRate * Time.Step));
    }
}
