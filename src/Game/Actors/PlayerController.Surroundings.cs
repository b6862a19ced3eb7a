using System.Numerics;

namespace Game;

// What the world around the hero makes him do: climb, jump, swim, ride, fall, open chests.
public partial class PlayerController
{
    private const string QuickHands = "InstantChestBuffClover", Chest = "TreasureChest", Income = "BuildingIncomePickUp";

    /// <summary>Higher than anything in the world.</summary>
    private const float AboveAll = 500;

    private const float LeastWallAngle = 80;
    private const float SteepestTop = 85;
    private const float SteepestLanding = 20;
    private const float SteepestFooting = 88;

    /// <summary>1.6, and the breadth of a hair that a body floats over its ground.</summary>
    private const float LeastDrop = 1.605f;

    private const float ShadowAlpha = 0.6f;
    private const float ShadowLift = 0.02f;
    private const float LaunchSpeed = 31.5f;

    /// <summary>Up to here water leaves him on his feet; lava and ice water never do.</summary>
    private const float WadingDepth = 1.1f;

    private const float WetSoles = 0.05f;

    /// <summary>From his middle to a wall that he slides along.</summary>
    private const float Touching = 0.45f;

    private static readonly LayerMask climbMask = LayerMask.Of(Layer.Climbable);
    private static readonly LayerMask fallMask = LayerMask.Of(Layer.Climbable, Layer.FallToDeath, Layer.Ground);
    private static readonly LayerMask plainGroundMask = LayerMask.Of(Layer.Ground);

    /// <summary>He stands beside them and has not opened them yet: he had no hand free, or was interrupted.</summary>
    private readonly HashSet<Collider> waitingChests = [];

    /// <summary>He has climbed, jumped or landed in its ring: it begins as soon as he stands.</summary>
    private Collider? waitingRide;

    public bool HasFreeHands => CanOperate && ST.UIManager.activeRadialProgress.OrNull() is not { isReady: true };

    /// <summary>He stands in water that is too shallow to swim or drown in.</summary>
    public bool isWading => isGrounded && activeWaterSurface - Transform.Position.Y < DeepestWading;

    private float DeepestWading => activeWaterType == WaterType.Water ? WadingDepth : WetSoles;

    private static ProfessionController Professions => ST.GameplayManager.professionController;

    private void CheckForParkour()
    {
        if (Professions.JustPerformedAction)
            return;
        ClimbDetection();
        JumpDetection();
        GroundDetection();
    }

    /// <summary>Climbs what he runs into, if it can be climbed.</summary>
    private void ClimbDetection()
    {
        // Over an abyss he holds on to any wall that he meets, wherever he is steered.
        bool isOverAbyss = currentState == Jumping && PerilAt(Transform.Position) is not null;
        if (currentState == Climbing || currentState == RopeSliding || Professions.PerformingAction || !isSteered && !isOverAbyss)
            return;
        var mask = currentState == Swimming ? groundMask : climbMask;
        var direction = isOverAbyss ? activeJumpDirection : alongBrink ?? InputDirection;
        // In a leap he also takes hold of walls beside him, if they have stopped it.
        if (!Meets(direction, 0.75f, out var wall)
            && !(isOverAbyss && (Meets(direction.RotateVector(90), Touching, out wall) || Meets(direction.RotateVector(-90), Touching, out wall))
                && !CanLeap(direction, rb.Velocity.Flat().Length())))
            return;
        if (isOverAbyss)
            direction = -wall.Normal.Flat().Unit();
        var above = (wall.Point + direction * 0.15f).WithY(AboveAll);
        if (!Physics.RayCast(above, -Vector3.UnitY, out var top, 600, mask)
            || SlopeOf(wall.Normal) is not >= LeastWallAngle || SlopeOf(top.Normal) > SteepestTop)
            return;
        if (canClimb)
        {
            activeClimbTarget = top.Point + direction * 0.125f + Vector3.UnitY * 0.5f;
            SwitchState(Climbing);
        }
        else
            NotificationWithDelay(ST.GetLocalizedString(LocalizationTable.Tutorial, "tutorial_cant_climb"));

        bool Meets(Vector3 way, float reach, out Hit met) => Physics.RayCast(Transform.Position + Vector3.UnitY, way, out met, reach, mask);
    }

    /// <summary>Jumps where the ground ahead ends.</summary>
    private void JumpDetection()
    {
        if (heroicLanding || currentState == Jumping || currentState == Climbing || currentState == Swimming || IsCarried || !isSteered)
            return;
        activeJumpDirection = InputDirection;
        float breadth = 0.6f;
        if (PerilAt(Transform.Position) is { } below)
        {
            // Who turns beyond a deadly edge still leaps the way he ran.
            if (rb.Velocity.Flat() is var run && run.Length() > SlowestLeap && !CanLeap(InputDirection, run.Length()))
                activeJumpDirection = run.Unit();
            // The land beside an abyss does not carry him.
            if (below == Peril.Abyss)
                breadth = 0.1f;
        }
        if (!Physics.SphereCast(Transform.Position + activeJumpDirection * 0.4f + Vector3.UnitY, breadth, -Vector3.UnitY, out var landing, 500, fallMask))
            return;
        activeJumpHeight = MathF.Abs(Transform.Position.Y - landing.Point.Y);
        // The cast begins inside of a steep slope and does not see it; but then the ground goes on.
        if (activeJumpHeight > LeastDrop && !(SlopeOf(landing.Normal) > SteepestLanding)
            && !HasGroundAhead(Transform.Position, activeJumpDirection))
            SwitchState(Jumping);
    }

    /// <summary>Where there is none any more he takes off.</summary>
    private bool HasGroundAhead(Vector3 place, Vector3 direction) => FindGround(place + direction * 0.15f) is not null;

    private void GroundDetection()
    {
        (onSteepSlope, groundNormal, groundAngle) = (false, Vector3.UnitY, 0);
        if (!Physics.RayCast(Transform.Position + Transform.Up * 0.2f, -Vector3.UnitY, out var ground, 0.3f, groundMask))
        {
            isGrounded = hasFooting && IsOnFoot;
            return;
        }
        groundNormal = ground.Normal;
        groundAngle = SlopeOf(ground.Normal) ?? 0;
        if (!isGrounded)
        {
            HolsterWeapons(false);
            HoldShadow(ShadowAlpha);
        }
        isGrounded = groundAngle <= SteepestFooting;
        if (!launchedInAirWaiting)
            launchedInAir = false;
    }

    /// <summary>In the air the shadow lies on the ground far below, fainter the higher he is.</summary>
    private void DropShadow()
    {
        LayMarks(Quaternion.Identity);
        if (!shadowParent.Alive())
            return;
        if (!Physics.RayCast(Transform.Position + Transform.Up * 0.2f - Transform.Forward * 0.15f, -Vector3.UnitY, out var ground, 150, plainGroundMask))
        {
            HoldShadow(0);
            return;
        }
        if (shadowParent.Parent is not null)
        {
            shadowParent.SetParent(null);
            shadowParent.Object.SurvivesSceneLoads = true;
        }
        shadowParent.Position = Transform.Position.WithY(ground.Point.Y + ShadowLift);
        if (shadowRenderer.Alive())
        {
            Tweens.Stop(shadowRenderer);
            shadowRenderer.Alpha = MathF.Max(0, ShadowAlpha - Vector3.Distance(Transform.Position, ground.Point) / 15);
        }
    }

    /// <summary>The shadow goes with him again.</summary>
    private void HoldShadow(float alpha)
    {
        if (!shadowParent.Alive())
            return;
        if (shadowParent.Parent != Transform)
            shadowParent.SetParent(Transform);
        shadowParent.LocalPosition = new(0, ShadowLift, 0);
        if (!shadowRenderer.Alive() || shadowRenderer.Alpha == alpha)
            return;
        Tweens.Stop(shadowRenderer);
        shadowRenderer.TweenAlpha(alpha, 0.3);
    }

    private void LayMarks(Quaternion slope)
    {
        matchNormals.OrNull()?.Rotation = slope;
        shadowParent.OrNull()?.Rotation = slope;
    }

    /// <summary>Degrees between a normal and straight up; none for no normal.</summary>
    private static float? SlopeOf(Vector3 normal) => normal.LengthSquared() < 1e-15f ? null : Vectors.Angle(normal, Vector3.UnitY);

    protected override void TriggerEntered(Collider other)
    {
        string tag = other.Object.Tag;
        if (tag == "Water")
        {
            activeWaterType = other.Get<WaterTypeSetter>()?.waterType ?? WaterType.Water;
            activeWaterSurface = other.Bounds.Max.Y;
            if (!isWading)
                SwimDetected();
        }
        if (tag is Chest or Income)
        {
            // A chest that goes with its world says no farewell.
            waitingChests.RemoveWhere(static chest => !chest.Alive());
            waitingChests.Add(other);
        }
        // Where he ended the game on a ride he comes down in its ring.
        if (tag is "SlideRope" or "RailCart" && (heroicLanding || !ST.GameplayManager.IsInGame()))
            waitingRide = other;
        if (!CanOperate)
            return;
        OnTriggerEnterEvent?.Invoke(other);
        switch (tag)
        {
            case "SlideRope" or "RailCart" when currentState == Climbing || currentState == Jumping || currentState == Rolling || justPerformedJump:
                waitingRide = other;
                break;
            case "SlideRope":
                SlideRopeDetected(other.Get<ZiplineController>()!);
                break;
            case "RailCart":
                RailCartDetected(other.Get<CartPointerController>()!);
                break;
            case "PlayerLauncher":
                LaunchInAir();
                break;
            case "ConditionalBlocker":
                if (other.Get<ConditionalPathBlocker>() is { } blocker)
                    NotificationWithDelay(blocker.GetNotificationText());
                break;
            // Only in the open world: the people who carry checkpoints stand in other places, too.
            case "CheckPoint" when ST.GameplayManager.gameMode == GameMode.OpenWorld:
                ST.SaveManager.SetPlayerLastCheckpoint(other.Transform.Position);
                break;
        }
    }

    protected override void TriggerStayed(Collider other)
    {
        if (other.Object.Tag == "FallToDeath")
            EnvironmentalDeath("FallToDeath");
        else if (other.Object.Tag == "Water" && IsOnFoot && CanOperate && !isWading)
            SwimDetected();
        else if (other.Object.Tag == "ProfessionInteractable")
            OnTriggerStayEvent?.Invoke(other);
        else if (waitingChests.Contains(other) && HasFreeHands)
            OpenChest(other);
        else if (other == waitingRide && CanOperate && MayRide)
        {
            waitingRide = null;
            TriggerEntered(other);
        }
    }

    protected override void TriggerLeft(Collider other)
    {
        waitingChests.Remove(other);
        if (other == waitingRide)
            waitingRide = null;
    }

    private void OpenChest(Collider found)
    {
        if (found.Get<IncomeCollectController>() is { } income)
        {
            PickUpSlowly(found, () => income.OrNull()?.PickedUp(), 7, null);
            return;
        }
        if (found.Get<TreasureChestGroundPickUpController>() is not { onCooldown: false, cantBePickedUp: false } chest)
            return;
        float reach = 2 * chest.coll.Radius * chest.Transform.LocalScale.X;
        PickUpSlowly(found, () => chest.OrNull()?.PickedUp(), reach * reach, chest.coll.Transform.Point(chest.coll.Center));
    }

    /// <summary>Takes a second in which he must stay near; quick hands need none.</summary>
    /// <param name="reach">The largest distance, squared.</param>
    private void PickUpSlowly(Collider found, Action pickUp, float reach, Vector3? middle)
    {
        if (IsAuraExists(QuickHands))
            Finish();
        else
            ST.UIManager.RadialProgress(
                1, 0, Transform.Position, Finish, found.Transform, Transform, iconKey: null, distanceCheck: reach, distanceCheckTargetOverride: middle);

        void Finish()
        {
            waitingChests.Remove(found);
            pickUp();
        }
    }

    private bool MayRide =>
        ST.GameplayManager.IsInGame() && currentState != RopeSliding && currentState != Jumping && currentState != Climbing && currentState != Rolling
        && !justUsedTheSlideRope && !justPerformedJump;

    private void SlideRopeDetected(ZiplineController ziplineController)
    {
        if (!MayRide)
            return;
        if (!canZipline)
        {
            NotificationWithDelay(ST.GetLocalizedString(LocalizationTable.Tutorial, "tutorial_cant_zipline"));
            return;
        }
        activeRopeSlide = ziplineController.ziplineRope;
        activeRopeSlide.isDecay = ziplineController.startingPositionOnZipline <= 0.5f;
        ST.SaveManager.UpdatePlayerLastPositionKnown();
        SwitchState(RopeSliding);
    }

    private void RailCartDetected(CartPointerController railCartPointer)
    {
        if (!MayRide || currentState == RailCarting)
            return;
        activeCartRail = railCartPointer;
        ST.SaveManager.UpdatePlayerLastPositionKnown();
        SwitchState(RailCarting);
    }

    private void SwimDetected()
    {
        if (!ST.GameplayManager.IsInGame() || currentState == Climbing)
            return;
        if (canSwim)
            SwitchState(Swimming);
        // Who leaps into shallow water will stand in it.
        else if (!Physics.RayCast(Transform.Position.WithY(activeWaterSurface), -Vector3.UnitY, DeepestWading, groundMask, triggers: false))
            EnvironmentalDeath("Drowning");
    }

    private void LaunchInAir()
    {
        SwitchState(Jumping);
        rb.Velocity = Vector3.UnitY * LaunchSpeed;
        launchedInAir = launchedInAirWaiting = canMoveDisabled = true;
        this.CallAfter(() => launchedInAirWaiting = false, 0.75f);
        this.CallAfter(() => canMoveDisabled = false, 0.1f);
    }
}
