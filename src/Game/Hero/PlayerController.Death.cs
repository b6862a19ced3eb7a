namespace Game;

// The hero's death and revival.
public partial class PlayerController
{
    /// <summary>ID of a quest early in the game. The hero can't die until it is completed.</summary>
    private const int LastSafeQuest = 2;

    private const float FullHeal = 9999;
    private const float PopUpDelay = 2;

    /// <summary>How long only the hero's fall is shown after his death, in seconds. Windows with details about the death open later.</summary>
    internal const float FallSeconds = 1.9f;

    private const float RevivalImmunitySeconds = 6;

    /// <summary>How deep the body of a hero who died in the water lies below its surface, in units.</summary>
    private const float FloatingDepth = 0.25f;

    /// <summary>Name of the holder that disables the hero, makes him immune and keeps him in place during a revival.</summary>
    private const string Revival = "Revival";

    public override void Die(bool ignoreEvent = false)
    {
        if (!ignoreEvent && !environmentalDeathWhileInGameModes)
            OnPreDeath.Raise();
        if (nextDeathPrevented && !environmentalDeathWhileInGameModes)
        {
            nextDeathPrevented = false;
            return;
        }
        if (!ST.QuestManager.IsQuestCompleted(LastSafeQuest))
        {
            coreAbilities.Heal(FullHeal);
            return;
        }
        // Choose the tip now, because the boss who killed the hero leaves in the next frame.
        isSlain = !environmentalDeathWhileInGameModes && !genericDeathPopUpPrevention;
        adviceAfterDeath = isSlain ? DeathAdvice.For(lastHit.By, lastHit.Name) : null;
        environmentalDeathWhileInGameModes = false;
        base.Die(ignoreEvent);
        // Save now. If the player quits, the hero will start at the checkpoint.
        ST.SaveManager.SaveAll_Local(isForced: true);
        HideMount(true);
        SwitchState(Standing);
        joystick.Active(false);
        ST.CameraManager.BindCameraTo(CameraState.Default, bindedTransform: null);
        ST.CameraManager.SwitchCameraTo(CameraState.Lose);
        ST.AudioManager.StopMusic();
        ST.AudioManager.PlaySound("PlayerFail");
        bool isFemale = ST.SaveManager.playerAccountData.outfitData.bodyType == BodyType.Female;
        ST.AudioManager.PlaySound(isFemale ? "PlayerDeathFemale" : "PlayerDeathMale");
        oldAnimator.SetAnimation(AnimationType.Failed);
        animator.PlayAnim("Dead", isUnInterruptable: true, isForced: true);
        rb.Velocity = default;
        if (genericDeathPopUpPrevention)
        {
            genericDeathPopUpPrevention = false;
            return;
        }
        NotifyInRed("you_died");
        this.CallAfter(ShowDeathPopUp, PopUpDelay);
    }

    /// <summary>
    /// Kills the hero without an attack, for example by drowning, a fall, a trap or cold. At the start of the game, he is healed and brought to a safe place
    /// instead.
    /// </summary>
    public void EnvironmentalDeath(string reason)
    {
        if (isDead)
            return;
        if (!ST.QuestManager.IsQuestCompleted(LastSafeQuest))
        {
            rb.Position = ST.GameplayManager.GetValidPlayerSpawnPosition();
            coreAbilities.Heal(FullHeal);
            return;
        }
        ST.UIManager.Pulse(Color.Red);
        string? title = reason switch
        {
            "Drowning" => "you_drowned",
            "FallToDeath" => "you_fell",
            "Trap" => "caught_in_trap",
            "Frozen" => "you_froze",
            _ => null,
        };
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld)
        {
            environmentalDeathWhileInGameModes = true;
            Die();
            adviceAfterDeath = title is null ? null : ST.Text(title + "_desc");
            return;
        }
        genericDeathPopUpPrevention = true;
        animator.ResetLayerWeights();
        if (reason == "Drowning")
        {
            ST.AudioManager.PlaySound("WaterSplash");
            waterVfxs.GetValueOrDefault(WaterType.Water)?.Play();
            NotificationWithDelay(ST.GetLocalizedString(LocalizationTable.Tutorial, "tutorial_cant_swim"));
        }
        if (title is not null)
            NotifyInRed(title);
        if (reason is "Drowning" or "FallToDeath" or "Frozen")
            this.CallAfter(() => HoldBody(Revival, true), PopUpDelay);
        Die(ignoreEvent: true);
        if (reason is "Drowning" or "Frozen")
        {
            // Let him float. If he sank, the camera would follow him below his companions, who would then fill the screen.
            rb.Position = rb.Position.WithY(activeWaterSurface - FloatingDepth);
            rb.Frozen = Freeze.Turn | Freeze.MoveY;
        }
        animator.ResetLayerWeights();
        this.CallAfter(
            () => ST.UIManager.ShowGenericPopUp(
                ST.Text(title ?? "you_died"), ST.Text(title is null ? "you_died" : title + "_desc"),
                [new(ST.Text("revive_at_checkpoint"), ButtonGenericTypes.Positive, () => Revive(withLoading: true, respawnAtCheckPoint: true))]),
            PopUpDelay);
    }

    /// <summary>Revives the hero in the way that the current game mode requires.</summary>
    public void Revive(
        bool withLoading, bool respawnAtCheckPoint, bool reviveInEternalRift = false, bool reviveInLabyrinth = false, bool reviveInBossTower = false)
    {
        if (ST.GameplayManager.ActiveMode?.Revive(this, reviveInEternalRift || reviveInLabyrinth || reviveInBossTower) == true)
            return;
        if (withLoading)
            ST.UIManager.Loading(InPlace);
        else
            InPlace();

        void InPlace() => RevivePlayer(respawnAtCheckPoint, !respawnAtCheckPoint, ignoreMusic: false);
    }

    /// <summary>Revives the hero if he is dead after leaving a game mode. Flames that are still burning can kill him after the end of a run.</summary>
    internal void ReviveAfterExit(bool hasLeft)
    {
        if (hasLeft && IsDead)
            RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: true, ignoreMusic: false);
    }

    /// <summary>Heals the hero immediately. He gets up after a moment and can act once he stands.</summary>
    public void RevivePlayer(bool respawnAtCheckPoint, bool enableResImmunity, bool ignoreMusic)
    {
        playerReviving = true;
        waterVfxs.GetValueOrDefault(activeWaterType)?.StopAndClear();
        OnRevive.Raise();
        HoldBody(Revival, true);
        rb.Frozen = Freeze.Turn;
        if (respawnAtCheckPoint)
            rb.Position = ST.SaveManager.GetPlayerLastCheckpoint();
        if (enableResImmunity)
            EnableResImmunity();
        if (ST.GameplayManager.gameMode == GameMode.OpenWorld)
            ST.GameplayManager.ForceUpdateGraph();
        bodyTransform.LocalRotation = System.Numerics.Quaternion.Identity;
        Disable(Revival, true);
        HolsterWeapons(true);
        coreAbilities.HealPercentage(100, shouldVfx: true, shouldSfx: true);
        ShowDanger(0);
        this.CallAfter(() => landVfx.OrNull()?.Play(), 0.15f, isTimeScaleDependent: false);
        this.CallAfter(() => GetUp(ignoreMusic), 0.75f, isTimeScaleDependent: false);
        this.CallAfter(StandAgain, 3.85f, isTimeScaleDependent: false);
    }

    /// <summary>Makes the hero immune for six seconds.</summary>
    public void EnableResImmunity()
    {
        if (isResImmune)
            return;
        isResImmune = true;
        immunity.Set(Revival, true);
        resImmune.OrNull()?.Object.Active = true;
        resImmune.OrNull()?.Play();
        this.CallAfter(() =>
        {
            isResImmune = false;
            immunity.Set(Revival, false);
            resImmune.OrNull()?.StopAndClear();
            resImmune.OrNull()?.Object.Active = false;
        }, RevivalImmunitySeconds);
    }

    private void GetUp(bool ignoreMusic)
    {
        joystick.Active(true);
        ST.CameraManager.BindAllCameras(Transform);
        animator.PlayAnim("GetUp", isForced: true);
        if (!ignoreMusic)
            ST.GameplayManager.PlayWorldMusic();
        isDead = false;
    }

    private void StandAgain()
    {
        HoldBody(Revival, false);
        SwitchState(Standing);
        oldAnimator.SetAnimation(AnimationType.Idle);
        animator.PlayAnim("Idle", isForced: true);
        HolsterWeapons(false);
        playerReviving = false;
        Disable(Revival, false);
    }

    private static void NotifyInRed(string key) =>
        ST.UIManager.AddNotification("<color=red>" + ST.Text(key) + "</color>", NotificationType.General);
}
