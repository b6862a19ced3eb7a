using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>A cube-shaped lamp that rolls toward the hero and crushes him. Every few rolls, beams of light shoot out of its lenses.</summary>
public class EnemyBossTheCage : EnemyBoss
{
    [Flags]
    public enum BeamDirection
    {
        None = 0,
        Forward = 1,
        Back = 2,
        Left = 4,
        Right = 8,
    }

    private const float cubeSize = 5;

    /// <summary>Seconds per roll in the open world. Rolls are faster if the hero moves faster than normal.</summary>
    private const float baseDuration = 0.45f;

    private const float outOfArenaDamageInterval = 0.5f;
    private const float RollPause = 0.15f;
    private const float CrushRadius = 4.25f;
    private const float BeamOffset = 4.25f;
    private const float BeamWidth = 3;

    /// <summary>Height of the beams above the ground. Low enough for players to see whom the beams hit.</summary>
    private const float BeamHeight = 1.2f;

    /// <summary>Distance from the edge of the arena at which the hero is warned, and distance that he must reach before he can be warned again.</summary>
    private const float CloseToEdge = 1.5f, FarFromEdge = 4;

    private const float HitShare = 12, OutsideShare = 20;
    private const int CycleLength = 16, IronSlot = 1;

    /// <summary>Number of rolls in a cycle after which the cube fires its last beams.</summary>
    private const int LastBeamRoll = 14;

    /// <summary>Distance of the lenses from the center of the cube.</summary>
    private const float LensDistance = 2.65f;

    private const BeamDirection Sides = BeamDirection.Left | BeamDirection.Right, Ends = BeamDirection.Forward | BeamDirection.Back;

    public GenericBeamController genericBeamPrefab = null!;

    /// <summary>Replaces the normal beam while the boss is berserk.</summary>
    public GenericBeamController furyBeamPrefab = null!;

    public CageArena arenaPrefab = null!;
    public ParticleSystem smashVfx = null!;

    /// <summary>The glow between the beams. It burns the hero on contact.</summary>
    public ParticleSystem beamCenterVfx = null!;

    public FlamethrowerController beamCenterTouchTriggerer = null!;

    /// <summary>The part that rolls and spins.</summary>
    public Transform cubeParent = null!;

    /// <summary>The beams shoot along the axes of this object.</summary>
    public Transform beamParent = null!;

    public Renderer cubeMeshRenderer = null!;

    // Materials of the iron parts.
    public Material? normalMaterial, enragedMaterial, deadMaterial;

    /// <summary>The glow around the lens that faces the hero. It shows in which direction the cube will roll.</summary>
    public GenericAnimator anim = null!;

    [NotAuthored] public CageArena? activeArena;

    /// <summary>Number of completed rolls in the current cycle of 16.</summary>
    [NotAuthored] public int rollCounter;

    [NotAuthored] public bool canRollTowardPlayer = true;

    /// <summary>Center of the arena.</summary>
    [NotAuthored] public Vector3 startPos;

    [NotAuthored] public Vector3 startPosCubeParent;
    [NotAuthored] public bool beaming;
    [NotAuthored] public int lastBeamTriggerStep = -1;
    [NotAuthored] public float outOfArenaDamageTimer;
    [NotAuthored] public List<(GenericBeamController Beam, Transform Start, Transform End)> activeBeams = [];

    private Call roll;
    private bool isTipping, isWarned;

    /// <summary>Raised shortly after each roll.</summary>
    public Event OnRollComplete = new();

    public bool rollInProgress => roll.IsWaiting;

    protected override bool IsAlwaysFelt => true;

    protected override float FirstFightSeconds => 55;

    protected override bool IsThreatening => canRollTowardPlayer || beaming;

    /// <summary>Width of the beams that shoot in all four directions at once.</summary>
    private float CrossWidth => isBerserk ? 7 : 5;

    private float ArenaRadius => ActiveGameMode == GameMode.OpenWorld ? 16 : 21;

    protected override void Created()
    {
        base.Created();
        stunImmune = true;
        // The cube rotates around its center, which is half its size above the ground.
        cubeParent.LocalPosition = startPosCubeParent = new(0, cubeSize / 2, 0);
        beamCenterVfx.Object.Active = false;
        beamCenterTouchTriggerer.triggerInterval = 0.5f;
        beamCenterTouchTriggerer.ClearSelf();
        beamCenterTouchTriggerer.OnTriggersStay += OnTouchedBeamCenter;
    }

    public override IEnumerator Start()
    {
        staggerResistance = 0;
        resetDistance = 1300;
        return base.Start();
    }

    protected override void Activated()
    {
        base.Activated();
        OnRollComplete.While(this, OnRollCompleted);
    }


    private void OnRollCompleted() => rollCounter++;

    protected override void OnEngaged()
    {
        ST.AudioManager.PlaySound("ZozivodaStart");
        ClearArena();
        rollCounter = 0;
        lastBeamTriggerStep = -1;
        outOfArenaDamageTimer = 0;
        beaming = isWarned = false;
        canRollTowardPlayer = true;
        startPos = Transform.Position;
        if (ActiveGameMode == GameMode.ClanRaid)
            return;
        activeArena = arenaPrefab.Object.Instantiate(startPos, Quaternion.Identity).Get<CageArena>();
        if (ActiveGameMode != GameMode.OpenWorld)
            activeArena!.Transform.LocalScale = new(1.25f);
        activeArena!.ShowEdge(ArenaRadius);
    }

    protected override void OnUpdate()
    {
        if (!activeTarget.Alive() || activeTarget.isDead)
            return;
        HoldInArena(activeTarget);
        if (beaming)
            UpdateAllBeamPositions();
        else if (lastBeamTriggerStep < rollCounter)
            FireDueBeams();
        if (rollCounter >= CycleLength)
        {
            rollCounter = 0;
            lastBeamTriggerStep = -1;
        }
        if (!isTipping)
            LookAtHero();
        if (canRollTowardPlayer)
            RollTowardPlayer();
    }

    private void HoldInArena(QVActor hero)
    {
        if (!activeArena.Alive())
            return;
        float distanceToEdge = ArenaRadius - Vector3.Distance(hero.Transform.Position, startPos);
        if (distanceToEdge < CloseToEdge && !isWarned)
            Warn(ST.Text("boss_edge"));
        isWarned = distanceToEdge < CloseToEdge || isWarned && distanceToEdge < FarFromEdge;
        if (distanceToEdge >= 0)
        {
            outOfArenaDamageTimer = 0;
            return;
        }
        outOfArenaDamageTimer += Time.Step;
        if (outOfArenaDamageTimer < outOfArenaDamageInterval)
            return;
        outOfArenaDamageTimer = 0;
        DealHealthDamage(OutsideShare);
    }

    public void RollTowardPlayer() => Roll(SideOfHero());

    private Vector3 SideOfHero()
    {
        var direction = (activeTarget!.Transform.Position - Transform.Position).Flat().Unit();
        var best = Transform.Forward;
        foreach (var side in (ReadOnlySpan<Vector3>)[Transform.Right, -Transform.Forward, -Transform.Right])
            if (Vector3.Dot(side, direction) > Vector3.Dot(best, direction))
                best = side;
        return best;
    }

    private void LookAtHero()
    {
        anim.Object.Active = canRollTowardPlayer;
        var side = SideOfHero();
        anim.Transform.SetPose(cubeParent.Position + side * LensDistance, Rotations.Look(side));
    }

    public void Roll(Vector3 direction)
    {
        if (rollInProgress)
            return;
        float pace = activeTarget!.stats.GetActualStatCapped(Stat.MovementSpeed) / 100;
        float seconds = Math.Clamp(baseDuration / Math.Max(pace, 0.05f), 0.1f, baseDuration) * (ActiveGameMode == GameMode.OpenWorld ? 1 : 1.25f);
        StopTweens();
        isTipping = true;
        HoldBody(nameof(Land), false);
        var position = (Transform.Position + direction * cubeSize) with { Y = startPos.Y };
        ShowDangerZoneCircle(position, seconds, initialVal: CrushRadius * 2, finalVal: CrushRadius * 2);
        // The lenses flare up before they shoot.
        if (BeamsAfter(rollCounter + 1).Directions != BeamDirection.None)
            skin.OrNull()?.Kindle(seconds + RollPause);
        MarkBeams(position, seconds + RollPause);

        var side = Quaternion.CreateFromAxisAngle(Vector3.Cross(Vector3.UnitY, direction).Unit(), MathF.PI / 2) * cubeParent.Rotation;
        cubeParent.TweenRotation(side, seconds).Ease(Ease.OutQuad).OnEnd(() =>
        {
            cubeParent.Rotation = side;
            SnapLocalRotationToRightAngles(cubeParent);
        });
        float rest = startPosCubeParent.Y;
        cubeParent.TweenLocalY(rest + cubeSize / 3, seconds / 2).Ease(Ease.Linear)
            .OnEnd(() => cubeParent.TweenLocalY(rest, seconds / 2).Ease(Ease.Linear));
        Transform.TweenPosition(position, seconds).Ease(Ease.Linear).OnEnd(() => Land(position));
        roll = DelayedAction(() => OnRollComplete.Raise(), seconds + RollPause);
    }

    private void Land(Vector3 position)
    {
        isTipping = false;
        Transform.Position = position;
        // Keep physics from moving the cube. If it has rolled into a wall, it would otherwise be thrown far out of the arena.
        HoldBody(nameof(Land), true);
        smashVfx.Play();
        ST.AudioManager.PlaySound("StompFootStep");
        ST.CameraManager.TriggerShake(CameraShake.Small);
        if (activeTarget.Alive() && Vector3.Distance(activeTarget.Transform.Position, position) < CrushRadius)
            HitHero(activeTarget);
    }

    public static Quaternion SnapToRightAngles(Quaternion rotation)
    {
        var angles = Rotations.ToEuler(rotation) / 90;
        return Rotations.FromEuler(new Vector3(MathF.Round(angles.X), MathF.Round(angles.Y), MathF.Round(angles.Z)) * 90);
    }

    private static void SnapLocalRotationToRightAngles(Transform part) => part.LocalRotation = SnapToRightAngles(part.LocalRotation);

    /// <summary>Returns the beams that the cube fires after a number of rolls in a cycle. Usually there are none.</summary>
    private (BeamDirection Directions, float Width) BeamsAfter(int rolls) => rolls switch
    {
        4 => (Sides, BeamWidth),
        8 => (Ends, BeamWidth),
        10 => (Sides | Ends, CrossWidth),
        // Along the axis that is farther from the hero.
        LastBeamRoll => (IsHeroAheadOrBehind() ? Sides : Ends, BeamWidth),
        _ => default,
    };

    private bool IsHeroAheadOrBehind()
    {
        var direction = (activeTarget!.Transform.Position - Transform.Position).Flat().Unit();
        return MathF.Abs(Vector3.Dot(Transform.Forward, direction)) >= MathF.Abs(Vector3.Dot(Transform.Right, direction));
    }

    /// <summary>
    /// Shows danger zones for the beams that follow this roll, if any. The last beams of a cycle need none, because they don't point at the hero when they
    /// start.
    /// </summary>
    private void MarkBeams(Vector3 position, float seconds)
    {
        const float length = 20;
        int rolls = rollCounter + 1;
        if (rolls == LastBeamRoll)
            return;
        var (directions, width) = BeamsAfter(rolls);
        foreach (var direction in Vectors(directions))
            ShowDangerZoneRect(
                position + direction * BeamOffset, Rotations.Look(direction), seconds, length, width, animatedSize: true,
                animationType: DangerZoneAnimationType.FadeOut);
    }

    private void FireDueBeams()
    {
        var (directions, width) = BeamsAfter(rollCounter);
        if (rollCounter == LastBeamRoll)
            // When the boss is berserk, these beams sweep across the hero.
            PerformBeam(isBerserk, stopRolling: false, isBerserk ? 2 : 2.5f, 90, directions, BeamOffset, flipMidway: false, width);
        else if (directions == (Sides | Ends))
            PerformBeam(rotate: true, !isBerserk, isBerserk ? 4 : 5, 90, directions, BeamOffset, flipMidway: true, width);
        else if (directions != BeamDirection.None)
            PerformBeam(rotate: true, stopRolling: true, isBerserk ? 2.5f : 3, 180, directions, BeamOffset, flipMidway: false, width);
    }

    public void PerformBeam(
        bool rotate, bool stopRolling, float duration, float degrees, BeamDirection directionsToActivate,
        float offsetStartPos, bool flipMidway, float beamWidth)
    {
        if (beaming)
            return;
        beaming = true;
        lastBeamTriggerStep = rollCounter;
        canRollTowardPlayer &= !stopRolling;
        ST.AudioManager.PlaySound("GenericBeam");
        if (rotate)
            Spin(degrees, flipMidway ? duration / 2 : duration);
        if (rotate && flipMidway)
            DelayedAction(() => Spin(-degrees, duration / 2), duration / 2);
        DelayedAction(() =>
        {
            canRollTowardPlayer |= stopRolling;
            KillAllBeams();
        }, duration + 0.25f);

        foreach (var direction in Vectors(directionsToActivate))
            Fire(direction, offsetStartPos, beamWidth);
        beamCenterTouchTriggerer.ClearSelf();
        beamCenterVfx.Object.Active = true;
        beamCenterVfx.Play();
    }

    private IEnumerable<Vector3> Vectors(BeamDirection directions)
    {
        if (directions.HasFlag(BeamDirection.Forward))
            yield return beamParent.Forward;
        if (directions.HasFlag(BeamDirection.Back))
            yield return -beamParent.Forward;
        if (directions.HasFlag(BeamDirection.Left))
            yield return -beamParent.Right;
        if (directions.HasFlag(BeamDirection.Right))
            yield return beamParent.Right;
    }

    private void Fire(Vector3 direction, float offset, float width)
    {
        Transform start = SceneObject.Create("BeamStart", beamParent).Transform, end = SceneObject.Create("BeamEnd", beamParent).Transform;
        start.Position = Transform.Position + direction * offset + Vector3.UnitY * BeamHeight;
        var beam = (isBerserk ? furyBeamPrefab : genericBeamPrefab).Object.Instantiate(start.Position, Quaternion.Identity).Get<GenericBeamController>()!;
        UpdateBeam(start, end, direction);
        beam.Setup(start, end, CharacterTeam.Player);
        beam.SetBeamWidth(width);
        beam.OnBeamHit += HandleBeamHit;
        beam.ActivateBeam();
        activeBeams.Add((beam, start, end));
    }

    /// <summary>Turns the beams, and also the cube unless it is rolling.</summary>
    private void Spin(float degrees, float seconds)
    {
        Tweens.Stop(beamParent);
        Turn(beamParent, degrees, seconds);
        if (rollInProgress)
            return;
        Tweens.Stop(cubeParent);
        Turn(cubeParent, degrees, seconds);
    }

    private static void Turn(Transform part, float degrees, float seconds)
    {
        var from = part.Rotation;
        Tweens.Progress(part, seconds, progress => part.Rotation = Rotations.Yaw(degrees * progress) * from).Ease(Ease.Linear);
    }

    public void UpdateAllBeamPositions()
    {
        foreach (var (_, start, end) in activeBeams)
            if (start.Alive() && end.Alive())
                UpdateBeam(start, end, (end.Position - start.Position).Unit());
    }

    /// <summary>Extends a beam to the next wall.</summary>
    private static void UpdateBeam(Transform start, Transform end, Vector3 direction) =>
        end.Position = Physics.RayCast(start.Position, direction, out var hit, 200, LayerMask.Of(Layer.Obstacle), triggers: false)
            ? hit.Point
            : start.Position + direction * 100;

    public void KillAllBeams()
    {
        foreach (var (beam, start, end) in activeBeams)
        {
            if (beam.Alive())
            {
                beam.OnBeamHit -= HandleBeamHit;
                beam.Object.Destroy();
            }
            if (start.Alive())
                start.Object.Destroy();
            if (end.Alive())
                end.Object.Destroy();
        }
        activeBeams.Clear();
        beaming = false;
        if (beamCenterVfx.Alive())
            beamCenterVfx.Object.Active = false;
    }

    public void HandleBeamHit(QVActor target)
    {
        if (ReferenceEquals(target, activeTarget))
            HitHero(target);
    }

    public void OnTouchedBeamCenter(Collider collider, FlamethrowerController area)
    {
        if (collider.Get<QVActor>() is { } actor)
            HandleBeamHit(actor);
    }

    private void HitHero(QVActor target, [CallerMemberName] string attackName = "")
    {
        if (target.isDead)
            return;
        DealDamage(target, GetDamage() * 2, attackName: attackName);
        DealHealthDamage(HitShare, attackName);
    }

    /// <summary>Deals damage as a percentage of the hero's maximum health, regardless of his armor.</summary>
    public void DealHealthDamage(float percent, [CallerMemberName] string attackName = "") => DelayedAction(() =>
    {
        if (activeTarget.Alive() && !activeTarget.isDead)
            DealDamage(
                activeTarget, activeTarget.stats.GetActualStatCapped(Stat.MaxHp) * percent / 100 * (ActiveGameMode == GameMode.BossTower ? 0.7f : 1),
                ignoreArmor: true, attackName: attackName);
    }, 0.15f);

    public void ClearArena()
    {
        activeArena.OrNull()?.Disappear();
        activeArena = null;
    }

    private void StopTweens()
    {
        Tweens.Stop(cubeParent);
        Tweens.Stop(Transform);
    }

    protected override void OnBerserk() => cubeMeshRenderer.SetMaterial(IronSlot, enragedMaterial);

    protected override void OnBossReset()
    {
        cubeMeshRenderer.SetMaterial(IronSlot, normalMaterial);
        anim.Object.Active = false;
        StopTweens();
        Tweens.Stop(beamParent);
        cubeParent.LocalRotation = beamParent.LocalRotation = Quaternion.Identity;
        cubeParent.LocalPosition = startPosCubeParent;
        rollCounter = 0;
        isTipping = false;
        HoldBody(nameof(Land), false);
        KillAllBeams();
        ClearArena();
    }

    protected override void OnDeath()
    {
        smashVfx.Play();
        cubeMeshRenderer.SetMaterial(IronSlot, deadMaterial);
        canRollTowardPlayer = false;
        ST.AudioManager.PlaySound("ZozivodaAbility");
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        KillAllBeams();
        ClearArena();
    }
}
