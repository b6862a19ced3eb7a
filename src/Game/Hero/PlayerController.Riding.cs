using System.Numerics;

namespace Game;

// Mounting, riding and dismounting.
public partial class PlayerController
{
    private const float SaddleAim = 2.5f;
    private const float PuffSize = 1.25f;
    private const double PuffSeconds = 1.5;

    /// <summary>Whether the hero slides on a rope or rides in a cart. This lasts until he stands next to the end of the ride.</summary>
    public bool IsCarried => currentState == RopeSliding || currentState == RailCarting;

    /// <summary>Loads a mount for the hero and lets him ride it. Does nothing if he already has a mount or doesn't own this one.</summary>
    /// <returns>Whether the hero has the mount now. It may still be hidden, for example while he climbs.</returns>
    public async Task<bool> MountUp(MountType mountType)
    {
        var record = ST.SaveManager.playerProgressData.mountData;
        if (isMountActive || !record.IsMountUnlocked(mountType))
            return false;
        isMountActive = true;
        isMountHidden = false;
        isMountHiddenByChoice = false;
        record.lastMountType = mountType;
        if (ST.ContentManager.GetMountData(mountType) is not { prefabAsync.Key.Length: > 0 } definition)
        {
            Log.Error($"There is no model for the mount {mountType}.");
            return false;
        }
        var handle = mountHandle = Loader.Instance(definition.prefabAsync.Key, Transform);
        var mount = (await handle)?.Get<MountController>();
        // In the meantime, the hero may have dismounted or chosen another mount.
        if (!this.Alive() || mountHandle != handle)
        {
            handle.Release();
            return false;
        }
        if (mount is null)
        {
            Log.Error($"The mount {mountType} couldn't be loaded.");
            return false;
        }
        Seat(mount, definition.speed);
        return true;
    }

    public void Dismount()
    {
        if (!isMountActive)
            return;
        ST.SaveManager.playerProgressData.mountData.lastMountType = null;
        bool wasRiding = isUsingMountAnimations, wasSwimming = currentState == Swimming;
        HideMount(true);
        mountHandle?.Release();
        mountHandle = null;
        activeMountInstance = null;
        // On a wall or a rope, the hero must stay in his state. Otherwise he would fall. In the air, he would stop and could jump again.
        if (currentState != Climbing && currentState != Jumping && !IsCarried)
            SwitchState(Standing);
        isMountActive = isMountHidden = false;
        if (wasRiding)
            animator.PlayAnim("Idle", isForced: true);
        if (wasRiding && currentState == Jumping)
            oldAnimator.SetAnimation(AnimationType.JumpHigh);
        // Otherwise the hero could sink at first, as if he were falling.
        if (wasSwimming)
            SwitchState(Swimming);
        PlayWeaponIdleAnimation();
    }

    /// <param name="active">True hides the mount, false brings it back.</param>
    public void HideMount(bool active, bool setPlayerAnimation = false, bool byChoice = false)
    {
        if (!isMountActive || activeMountInstance is not { } mount || !mount.Alive() || active == isMountHidden || !active && isMountHiddenByChoice)
            return;
        UpdateAimRig(!active);
        isMountHidden = active;
        mount.Hide(active);
        ShowMountPuff();
        // When the mount comes back, seat the hero on it, whatever he was doing.
        if (setPlayerAnimation || !active)
        {
            animator.PlayAnim("MountSit", isForced: true);
            AimAheadOfSaddle();
        }
        if (active)
        {
            bodyTransform.SetParent(Transform);
            (bodyTransform.Position, bodyTransform.Rotation) = (Transform.Position, Transform.Rotation);
            animator.animatorComponent.OrNull()?.IsSeated = false;
            ApplyMountMovementSpeedBonus(false, 0);
        }
        else
        {
            Sit(mount);
            ApplyMountMovementSpeedBonus(true, ST.ContentManager.GetMountData(mount.mountType).speed);
            AimAheadOfSaddle();
            SetGait(mount);
        }
        UpdateHpBar();
    }

    /// <summary>Hides the mount while the hero can't sit on it, and then brings it back.</summary>
    private void UpdateMount()
    {
        if (isDead || playerReviving || heroicLanding || currentState is CarriedState || Professions.PerformingAction)
            HideMount(true);
        else if (shouldBringMountBack)
            HideMount(false);
    }

    /// <summary>Hides or shows the mount because the player wants it. The choice is saved.</summary>
    public void HideMountByChoice(bool active)
    {
        if (!isMountActive || !activeMountInstance.Alive())
            return;
        isMountHiddenByChoice = ST.SaveManager.playerProgressData.mountData.isMountHiddenByChoice = active;
        HideMount(active);
        if (active && (currentState == Running || currentState == Swimming))
        {
            oldAnimator.SetAnimation(AnimationType.Idle);
            oldAnimator.SetAnimation(currentState == Running ? AnimationType.Run : AnimationType.Swim);
        }
        else
            animator.PlayAnim(active ? "Idle" : "MountSit", isForced: true);
        if (active)
            PlayWeaponIdleAnimation();
    }

    /// <summary>Adds or removes the speed bonus for riding. Repeated calls have no effect.</summary>
    public void ApplyMountMovementSpeedBonus(bool apply, float speed)
    {
        if (apply == isMountBonusMovementSpeedApplied)
            return;
        isMountBonusMovementSpeedApplied = apply;
        if (apply)
            stats.AddStat(Stat.MovementSpeed, appliedMountMovementSpeedBonus = speed);
        else
        {
            stats.RemoveStat(Stat.MovementSpeed, appliedMountMovementSpeedBonus);
            appliedMountMovementSpeedBonus = 0;
        }
    }

    private void Seat(MountController mount, float speed)
    {
        activeMountInstance = mount;
        mount.Transform.LocalPosition = Vector3.Zero;
        mount.Transform.LocalRotation = Quaternion.Identity;
        Sit(mount);
        ApplyMountMovementSpeedBonus(true, speed);
        UpdateMount();
        if (isMountHidden)
            return;
        ShowMountPuff();
        animator.PlayAnim("MountSit", isForced: true);
        SetGait(mount);
        UpdateHpBar();
    }

    private void ShowMountPuff() => ST.Puff(Transform.Position, PuffSize, PuffSeconds);

    /// <summary>Makes a mount that has just appeared move in the same way as the hero.</summary>
    private void SetGait(MountController mount)
    {
        if (currentState == Running)
            mount.SetRunning();
        else if (currentState == Swimming)
            mount.SetSwim();
        else if (currentState == Standing)
            mount.SetIdle();
    }

    private void Sit(MountController mount)
    {
        bodyTransform.SetParent(mount.GetSaddle(), keepWorldPose: false);
        bodyTransform.LocalPosition = Vector3.Zero;
        bodyTransform.LocalRotation = Quaternion.Identity;
        animator.animatorComponent.OrNull()?.IsSeated = true;
        // If the hero ran before he mounted, he would otherwise glide when he runs on foot again, as if the clip were still playing.
        oldAnimator.currentAnimationType = AnimationType.Idle;
    }

    /// <summary>Turns the waist and arms toward enemies. On a mount the hero always does this, but on foot only with pistols.</summary>
    private void UpdateAimRig(bool isRiding)
    {
        if (!aimController.Alive() || aimController.rig is not { } rig)
            return;
        bool aims = isRiding || aimController.Enabled;
        rig.Weight = aims ? 1 : 0;
        rig.Enabled = aims;
    }

    private void AimAheadOfSaddle() =>
        aimController.OrNull()?.centerTargeter.Position = Transform.Position + (Transform.Forward * SaddleAim).Flat() + Vector3.UnitY * AimHeight;
}
