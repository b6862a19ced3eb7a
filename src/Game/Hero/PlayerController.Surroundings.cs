using System.Numerics;

namespace Game;

// How the hero reacts to what is around him: he climbs, jumps, swims, rides, falls and opens chests.
public partial class PlayerController
{
    private const string InstantChestAura = "InstantChestBuffClover", Chest = "TreasureChest", Income = "BuildingIncomePickUp";

    /// <summary>Height in units above everything in the world.</summary>
    private const float AboveWorldHeight = 500;

    // Slopes in degrees.
    private const float MinWallSlope = 80;
    private const float MaxTopSlope = 85;
    private const float MaxLandingSlope = 20;
    private const float MaxFootingSlope = 88;

    /// <summary>Smallest drop, in units, at which the hero jumps: 1.6, plus the small gap between his body and the ground.</summary>
    private const float MinDrop = 1.605f;

    private const float ShadowAlpha = 0.6f;
    private const float ShadowLift = 0.02f;
    private const float LaunchSpeed = 31.5f;

    /// <summary>Deepest water, in units, in which the hero can stand. In lava and ice water, it is <see cref="HarmfulWadingDepth"/>.</summary>
    private const float WadingDepth = 1.1f;

    private const float HarmfulWadingDepth = 0.05f;

    /// <summary>
    /// How much shallower than <see cref="WadingDepth"/>, in units, the water must be before a swimming hero stands up. Otherwise he could immediately start to
    /// swim again.
    /// </summary>
    private const float StandUpMargin = 0.05f;

    /// <summary>Maximum distance in units at which the hero can grab a wall beside him, measured from his center.</summary>
    private const float SideRange = 0.45f;

    private static readonly LayerMask climbMask = LayerMask.Of(Layer.Climbable);
    private static readonly LayerMask fallMask = LayerMask.Of(Layer.Climbable, Layer.FallToDeath, Layer.Ground);
    private static readonly LayerMask plainGroundMask = LayerMask.Of(Layer.Ground);

    /// <summary>Chests and building income next to the hero that he hasn't picked up yet, because his hands weren't free or he was interrupted.</summary>
    private readonly HashSet<Collider> waitingChests = [];

    /// <summary>Whether the shadow isn't attached to the hero or is hidden, because he has been in the air.</summary>
    private bool isShadowDropped;

    /// <summary>Start of a ride that the hero reached while he couldn't get on, for example during a jump, or null. The ride begins when he stands.</summary>
    private Collider? waitingRide;

    public bool HasFreeHands => CanOperate && ST.UIManager.activeRadialProgress.OrNull() is not { isReady: true };

    /// <summary>Whether the hero stands in water that is too shallow to swim or drown in.</summary>
    public bool isWading => isGrounded && activeWaterSurface - Transform.Position.Y < MaxWadingDepth;

    private float MaxWadingDepth =>
        activeWaterType != WaterType.Water ? HarmfulWadingDepth : currentState == Swimming ? WadingDepth - StandUpMargin : WadingDepth;

    private static ProfessionController Professions => ST.GameplayManager.professionController;

    private void CheckForParkour()
    {
        if (Professions.JustPerformedAction)
            return;
        ClimbDetection();
        JumpDetection();
        GroundDetection();
    }

    /// <summary>Makes the hero climb the wall that he runs into.</summary>
    private void ClimbDetection()
    {
        // Over an abyss, the hero grabs any wall that he reaches, wherever he is steered.
        bool isOverAbyss = currentState == Jumping && HazardAt(Transform.Position) is not null;
        if (currentState == Climbing || currentState == RopeSliding || Professions.PerformingAction || !isSteered && !isOverAbyss)
            return;
        var mask = currentState == Swimming ? groundMask : climbMask;
        var direction = isOverAbyss ? activeJumpDirection : directionAlongEdge ?? InputDirection;
        // If the hero can't land safely anymore, he also grabs walls beside him.
        if (!FindsWall(direction, 0.75f, out var wall)
            && !(isOverAbyss && (FindsWall(direction.RotateVector(90), SideRange, out wall) || FindsWall(direction.RotateVector(-90), SideRange, out wall))
                && !CanLeap(direction, rb.Velocity.Flat().Length())))
            return;
        if (isOverAbyss)
            direction = -wall.Normal.Flat().Unit();
        var rayStart = (wall.Point + direction * 0.15f).WithY(AboveWorldHeight);
        if (!Physics.RayCast(rayStart, -Vector3.UnitY, out var top, 600, mask)
            || SlopeOf(wall.Normal) is not >= MinWallSlope || SlopeOf(top.Normal) > MaxTopSlope)
            return;
        if (canClimb)
        {
            activeClimbTarget = top.Point + direction * 0.125f + Vector3.UnitY * 0.5f;
            SwitchState(Climbing);
        }
        else
            NotificationWithDelay(ST.GetLocalizedString(LocalizationTable.Tutorial, "tutorial_cant_climb"));

        bool FindsWall(Vector3 toward, float range, out Hit hit) => Physics.RayCast(Transform.Position + Vector3.UnitY, toward, out hit, range, mask);
    }

    /// <summary>Makes the hero jump where the ground in front of him ends.</summary>
    private void JumpDetection()
    {
        if (heroicLanding || currentState == Jumping || currentState == Climbing || currentState == Swimming || IsCarried || !isSteered)
            return;
        activeJumpDirection = InputDirection;
        float radius = 0.6f;
        if (HazardAt(Transform.Position) is { } below)
        {
            // Beyond a deadly edge, the hero continues in his old direction if he can't reach the ground in the new one.
            if (rb.Velocity.Flat() is var run && run.Length() > MinLeapSpeed && !CanLeap(InputDirection, run.Length()))
                activeJumpDirection = run.Unit();
            // Use a thin cast. Otherwise it would find the ground next to the abyss, which can't carry the hero.
            if (below == TerrainHazard.Abyss)
                radius = 0.1f;
        }
        if (!Physics.SphereCast(Transform.Position + activeJumpDirection * 0.4f + Vector3.UnitY, radius, -Vector3.UnitY, out var landing, 500, fallMask))
            return;
        activeJumpHeight = MathF.Abs(Transform.Position.Y - landing.Point.Y);
        // The cast misses a steep slope if it starts inside the slope. The ground continues there, so the hero must not jump.
        if (activeJumpHeight > MinDrop && !(SlopeOf(landing.Normal) > MaxLandingSlope)
            && !HasGroundAhead(Transform.Position, activeJumpDirection))
            SwitchState(Jumping);
    }

    /// <summary>Returns whether the ground continues in front of a position. If it doesn't, the hero jumps there.</summary>
    private bool HasGroundAhead(Vector3 position, Vector3 direction) => FindGround(position + direction * 0.15f) is not null;

    private void GroundDetection()
    {
        onSteepSlope = false;
        groundNormal = Vector3.UnitY;
        groundAngle = 0;
        if (!Physics.RayCast(Transform.Position + Transform.Up * 0.2f, -Vector3.UnitY, out var ground, 0.3f, groundMask))
        {
            isGrounded = IsOnFoot ? hasFooting : currentState == Swimming && TouchesBank();
            return;
        }
        groundNormal = ground.Normal;
        groundAngle = SlopeOf(ground.Normal) ?? 0;
        if (!isGrounded)
            HolsterWeapons(false);
        isGrounded = groundAngle <= MaxFootingSlope;
        if (!launchedInAirWaiting)
            launchedInAir = false;
    }

    /// <summary>
    /// Returns whether the swimming hero touches a bank that he can walk up. On a steep bank, the ground below his center is out of reach of the ray in
    /// <see cref="GroundDetection"/>.
    /// </summary>
    private bool TouchesBank() =>
        Physics.SphereCast(
            Above(Transform.Position) + Vector3.UnitY * Radius, Radius, -Vector3.UnitY, out var bank, MaxStepUp + 0.1f, groundMask, triggers: false)
        && SlopeOf(bank.Normal) <= MaxGroundSlope;

    /// <summary>Moves the hero's shadow to the ground below him while he is in the air. The higher he is, the fainter it gets.</summary>
    private void DropShadow()
    {
        TiltMarks(Quaternion.Identity);
        isShadowDropped = true;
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

    /// <summary>Attaches the shadow to the hero again.</summary>
    private void HoldShadow(float alpha)
    {
        if (!shadowParent.Alive())
            return;
        if (shadowParent.Parent != Transform)
            shadowParent.SetParent(Transform);
        shadowParent.LocalPosition = new(0, ShadowLift, 0);
        if (!shadowRenderer.Alive())
            return;
        Tweens.Stop(shadowRenderer);
        shadowRenderer.TweenAlpha(alpha, 0.3);
    }

    /// <summary>Tilts the shadow and the other marks under the hero.</summary>
    private void TiltMarks(Quaternion slope)
    {
        matchNormals.OrNull()?.Rotation = slope;
        shadowParent.OrNull()?.Rotation = slope;
    }

    /// <summary>Returns the slope of a surface in degrees, or null if its normal is zero.</summary>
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
            // Remove chests that have been destroyed together with their world. They never report that the hero has left them.
            waitingChests.RemoveWhere(static chest => !chest.Alive());
            waitingChests.Add(other);
        }
        // A ride that can't start yet, for example because the hero is landing or a window is open, begins as soon as he is free, if he is still there.
        // Right after a ride, he would only be carried back.
        if (tag is "SlideRope" or "RailCart" && !IsCarried && !justUsedTheSlideRope && !(CanOperate && MayRide))
            waitingRide = other;
        if (!CanOperate)
            return;
        OnTriggerEnterEvent.Raise(other);
        switch (tag)
        {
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
            // Only in the open world, because NPCs with checkpoints also appear in other places.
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
            OnTriggerStayEvent.Raise(other);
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
            PickUpSlowly(found, () => income.OrNull()?.PickedUp(), 7, middle: null);
            return;
        }
        if (found.Get<TreasureChestGroundPickUpController>() is not { onCooldown: false, cantBePickedUp: false } chest)
            return;
        float range = 2 * chest.coll.Radius * chest.Transform.LocalScale.X;
        PickUpSlowly(found, () => chest.OrNull()?.PickedUp(), range * range, chest.coll.Transform.Point(chest.coll.Center));
    }

    /// <summary>
    /// Picks something up after one second, during which the hero must stay close. With the bonus for instant chests, this happens immediately.
    /// </summary>
    /// <param name="range">Squared distance within which the hero must stay.</param>
    private void PickUpSlowly(Collider found, Action pickUp, float range, Vector3? middle)
    {
        if (IsAuraExists(InstantChestAura))
            Finish();
        else
            ST.UIManager.RadialProgress(
                1, 0, Transform.Position, Finish, found.Transform, Transform, iconKey: null, distanceCheck: range, distanceCheckTargetOverride: middle);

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
        // A hero who can't swim drowns, unless the water is so shallow that he can stand in it.
        else if (!Physics.RayCast(Transform.Position.WithY(activeWaterSurface), -Vector3.UnitY, MaxWadingDepth, groundMask, triggers: false))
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
