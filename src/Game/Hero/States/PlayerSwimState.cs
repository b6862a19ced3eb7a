using System.Numerics;

namespace Game;

/// <summary>The hero swims. Lava and ice water hurt him.</summary>
public sealed class PlayerSwimState : PlayerState
{
    private const int WaterCheckTag = 9585;

    /// <summary>Calls with this tag are canceled when the hero starts to swim. At present, no call has it.</summary>
    private const int OtherCallTag = 101;

    /// <summary>Distance in units between the water's surface and the feet of a swimming hero.</summary>
    private const float Depth = 1.8f;

    /// <summary>How far rising ground lifts a swimming hero before he can stand, in units.</summary>
    private const float MaxLift = 0.7f;

    private const float FreezingSeconds = 7;

    /// <summary>Size of the freezing bar compared with other bars. It must catch the player's eye, because he has little time.</summary>
    private const float FreezingBarSize = 1.7f;

    /// <summary>Distance in units ahead of the hero at which he notices that the water gets shallower.</summary>
    private const float ShoreAhead = 0.5f;

    private static readonly LayerMask water = LayerMask.Of(Layer.Water);
    private static readonly LayerMask ground = LayerMask.Of(Layer.Climbable, Layer.Ground);

    /// <summary>Whether the hero has sunk to his swimming depth and is held there.</summary>
    public bool isSnapped;

    /// <summary>Whether swimming ends if there is no water. False for a moment after the hero has entered the water.</summary>
    public bool canCheckForWater;

    public bool coldWaterTriggered;
    public GenericCastBar? freezingCastBar;
    public bool lavaDamageOnCooldown;
    public float lavaDamageInterval = 0.5f;

    /// <summary>Fraction (0 to 1) of the maximum health that the hero loses each time lava hurts him.</summary>
    public float lavaHpPercentage = 0.1f;

    private float secondsInColdWater;

    public override void EnterState(PlayerController player)
    {
        if (player.isUsingMountAnimations)
            player.activeMountInstance!.SetSwim();
        else
            player.oldAnimator.SetAnimation(AnimationType.Swim);
        ST.AudioManager.PlaySound("WaterSplash");
        player.waterVfxs.GetValueOrDefault(player.activeWaterType)?.Play();
        player.CallAfter(() => canCheckForWater = true, 0.23f, WaterCheckTag);
        if (!ST.GameplayManager.professionController.PerformingAction)
            player.HolsterWeapons(false);
        player.StopCall(OtherCallTag);
        player.OnSwim.Raise();
    }

    public override void ExitState(PlayerController player)
    {
        player.StopCall(WaterCheckTag);
        player.waterVfxs.GetValueOrDefault(player.activeWaterType)?.StopEmitting();
        player.rb.Frozen = Freeze.Turn;
        isSnapped = canCheckForWater = false;
        Thaw();
    }

    public override void UpdateState(PlayerController player)
    {
        if (!PlayerController.canSwim)
            return;
        if (canCheckForWater && (player.isWading || !Physics.RayCast(player.Transform.Position + Vector3.UnitY * 100, -Vector3.UnitY, 102, water)))
        {
            player.SwitchState(player.isSteered ? player.Running : player.Standing);
            return;
        }
        float depth = player.activeWaterSurface - Depth, height = player.Transform.Position.Y;
        bool risesWithShore = HasGroundAbove(player, depth);
        if (isSnapped && risesWithShore)
        {
            isSnapped = false;
            player.rb.Frozen = Freeze.Turn;
        }
        if (height < depth && !isSnapped && !risesWithShore)
        {
            isSnapped = true;
            player.rb.Frozen = Freeze.Turn | Freeze.MoveY;
            MoveToDepth(player, depth);
        }
        if (isSnapped && MathF.Abs(height - depth) > 0.1f)
            MoveToDepth(player, depth);
        float lift = Maths.Clamp01((height - depth) / MaxLift);
        player.charTypeReferences.animatorComponent.SetFloat("Deep", 1 - lift);
        player.charTypeReferences.animatorComponent.SetFloat("Shallow", lift);
        if (player.activeWaterType == WaterType.Lava && !lavaDamageOnCooldown)
        {
            player.TakeEnvironmentalDamage(lavaHpPercentage);
            lavaDamageOnCooldown = true;
            player.CallAfter(() => lavaDamageOnCooldown = false, lavaDamageInterval);
        }
        if (coldWaterTriggered)
            ContinueFreezing(player);
        else if (player.activeWaterType == WaterType.ColdWater)
            StartFreezing(player);
    }

    public override void FixedUpdateState(PlayerController player)
    {
        if (!PlayerController.canSwim)
            return;
        bool swims = player.isSteered;
        if (swims)
            player.CanMove();
        else
            player.rb.Velocity *= 0.01f;
        if (!player.isUsingMountAnimations)
            player.oldAnimator.SetAnimation(swims ? AnimationType.Swim : AnimationType.SwimIdle);
    }

    /// <summary>Returns whether the ground ahead is higher than the hero's swimming depth.</summary>
    private static bool HasGroundAbove(PlayerController player, float depth)
    {
        var positionAhead = player.Transform.Position + (player.isSteered ? player.InputDirection * ShoreAhead : Vector3.Zero);
        return Physics.RayCast(positionAhead.WithY(depth + Depth), -Vector3.UnitY, Depth, ground, triggers: false);
    }

    private static void MoveToDepth(PlayerController player, float depth)
    {
        var position = player.Transform.Position;
        player.Transform.Position = Maths.Lerp(position, position.WithY(depth), Time.Step * 10);
    }

    private void StartFreezing(PlayerController player)
    {
        coldWaterTriggered = true;
        secondsInColdWater = 0;
        freezingCastBar = ST.UIManager.CreateCastBar(
            player.Transform, new(0, -2, 0), ST.Text("freezing"), new(0, 1, 1), new(0, 0, 1), FreezingSeconds, 4, 0.9f, fillWithTime: false);
        freezingCastBar.Transform.LocalScale *= FreezingBarSize;
    }

    /// <summary>Advances the freezing timer. It stops while a window is open, because this is only called while the hero can act.</summary>
    private void ContinueFreezing(PlayerController player)
    {
        secondsInColdWater += Time.Step;
        freezingCastBar.OrNull()?.UpdateFill(secondsInColdWater / FreezingSeconds);
        if (secondsInColdWater < FreezingSeconds)
            return;
        Thaw();
        player.EnvironmentalDeath("Frozen");
    }

    private void Thaw()
    {
        freezingCastBar.OrNull()?.Object.Destroy();
        freezingCastBar = null;
        coldWaterTriggered = false;
    }
}
