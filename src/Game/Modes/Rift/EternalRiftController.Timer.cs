using System.Numerics;
using static Game.GameProgressConfig;

namespace Game;

// Time limits, crates, and the speed of the game.
public partial class EternalRiftController
{
    private const string speedModePrefKey = "EternalRiftSpeedModeSpeed";
    private const float crateSpawnInterval = EternalRiftSettings.crateSpawnInterval;

    private static readonly Color orange = new(1, 0.5f, 0);

    /// <summary>Crates on the current floor. Broken ones are removed at the next update.</summary>
    [NotAuthored] public readonly List<Enemy> activeCrates = [];

    [NotAuthored] public float crateSpawnTimer;
    [NotAuthored] public bool pauseTime = true;

    /// <summary>Whether something else controls the speed of the game.</summary>
    [NotAuthored] public bool pauseSpeedHandling;

    [NotAuthored] public EternalRiftSpeed currentSpeedMode;

    private float timeAccumulator;

    /// <summary>Whether the timer counts the seconds in a vault. The time limit of the run is paused meanwhile.</summary>
    private bool isVaultTime;

    [NotAuthored]
    public int timeLeftSeconds
    {
        get => (isVaultTime ? activeRiftData?.vaultSecondsLeft : activeRiftData?.timeLeftSeconds) ?? 0;
        set
        {
            if (isVaultTime)
                activeRiftData!.vaultSecondsLeft = value;
            else
                activeRiftData!.timeLeftSeconds = value;
        }
    }

    private bool IsTimeHeld => pauseTime || floorTransitioning || activeRiftEnded || !canExit || Hero.IsDead;

    private void StartTimer(int duration, string message)
    {
        timeLeftSeconds = duration;
        eternalRiftHeader.SetTimeVisible(true);
        eternalRiftHeader.SetTimeRemainingText(duration);
        // Remove the last title, because this banner is in the same place.
        lastTitle.OrNull()?.Object.Destroy();
        UI.ShowAnimatedNotification($"{message}<br>{ST.Text("you_have_x_time", ST.FormatSecondsNoZero(duration))}", Color.Green);
        pauseTime = false;
    }

    /// <summary>Adds seconds to the timer, unless the hero is dead.</summary>
    /// <param name="message">Reason that the player sees, or null.</param>
    public void AddToTimer(int amountToAdd, string? message = null)
    {
        if (Hero.IsDead)
            return;
        timeLeftSeconds += amountToAdd;
        ST.FloatingTextManager.ShowFloatingText(
            Hero.Transform.Position, $"{(message is null ? "" : message + "<br>")}+{amountToAdd}{ST.Text("time_abbr_second")}", 1.5f, 7.5f,
            color: Color.Green, type: FloatingTextType.Notification);
    }

    private void DecreaseTimeLeft()
    {
        const int firstWarning = 60, lastWarning = 10, countdownStart = 5;
        if (IsTimeHeld || Hero.playerReviving || Hero.disabledByUi)
            return;
        timeAccumulator += Time.Step;
        if (timeAccumulator < 1)
            return;
        timeAccumulator--;
        int remaining = timeLeftSeconds = Math.Max(0, timeLeftSeconds - 1);
        eternalRiftHeader.SetTimeRemainingText(remaining);
        if (remaining == 0)
        {
            if (isVaultTime)
                OnVaultFloorTimeUp.Raise();
            else
                OnTimeUp();
        }
        else if (remaining is firstWarning or lastWarning)
            UI.ShowAnimatedNotification(
                ST.Text("time_ends_in", ST.FormatSeconds(remaining, includeWeek: false, includeSeconds: true)), remaining == firstWarning ? orange : Color.Red);
        if (remaining <= countdownStart)
            UI.ShowCountdownNumber(remaining);
    }

    private void OnTimeUp()
    {
        // A boss without health dies at the end of this frame, and the run may be won. If it isn't, the time is up one second later.
        if (IsTimeHeld || Hub.activeBossFight is { IsDead: false, CurrentHealthPercent: 0 })
            return;
        StopTime(true);
        string title = ST.Text("time_is_up"), name = ST.Text("heroic_rift");
        UI.AddNotification(title, NotificationType.System);
        UI.ShowAnimatedNotification(title, Color.Red, 2);
        GenericPopUp.PopUpButton exit = new(ST.Text("exit"), ButtonGenericTypes.Negative, () =>
        {
            StopTime(false);
            ExitEternalRift(exitedCallback: null);
        });
        if (activeRiftData!.hcTimerExtendedOnce)
            UI.ShowGenericPopUpForced(
                title, $"{ST.Text("extend_timer_only_once", name)}<br><br>{ST.Text("game_mode_failed", name, activeLevel)}",
                [exit], 450, hideCloseButtons: true);
        else
            UI.ShowGenericPopUpForced(
                title, ST.Text("game_mode_about_to_fail_timer", name, activeLevel, $"<color=green>+{EternalRiftSettings.extensionSeconds}</color>"),
                [
                    exit,
                    GenericPopUp.PopUpButton.ForGems(ST.Text("add"), EternalRiftSettings.heroicExtensionGemCost, ExtendTime),
                ],
                500, hideCloseButtons: true);
    }

    private void ExtendTime()
    {
        activeRiftData!.hcTimerExtendedOnce = true;
        timeLeftSeconds += EternalRiftSettings.extensionSeconds;
        StopTime(false);
        canExit = true;
    }

    private void StopTime(bool isStopped)
    {
        pauseTime = pauseSpeedHandling = isStopped;
        Time.Stopped.Set(this, isStopped);
    }

    private void HandleCrates()
    {
        crateSpawnTimer += Time.Step;
        activeCrates.RemoveAll(static crate => !crate.Alive());
        if (inVaultFloor || activeCrates.Count >= EternalRiftSettings.maxActiveCrates || crateSpawnTimer < crateSpawnInterval)
            return;
        SpawnCrate();
        crateSpawnTimer = 0;
    }

    /// <summary>Creates a crate at a random position. Returns null while a floor is loading.</summary>
    public Enemy? SpawnCrate()
    {
        if (floorTransitioning)
            return null;
        var crate = ST.EnemyManager.InstantiateEnemy(EnemyType.EternalRiftCrate, AnyPosition(), Quaternion.Identity, parent: null, 1);
        activeCrates.Add(crate);
        return crate;
    }

    public void ClearCrates()
    {
        foreach (var crate in activeCrates)
            if (crate.Alive())
                ST.EnemyManager.RemoveEnemy(crate);
        activeCrates.Clear();
    }

    private Vector3 AnyPosition() => activeWalkableNodes is { Count: > 0 } nodes ? Rng.Pick(nodes).Position : Vector3.Zero;

    public void CheckSpeedMode() => currentSpeedMode = (EternalRiftSpeed)Preferences.GetInt(speedModePrefKey);

    private static (float Scale, string Label) SettingsOf(EternalRiftSpeed speed) => speed switch
    {
        EternalRiftSpeed.Default => (1, "1x"),
        EternalRiftSpeed.OneAndHalf => (1.5f, "1.5x"),
        EternalRiftSpeed.Double => (2, "2x"),
        _ => (1, ""),
    };

    /// <summary>Applies the selected speed, except while the game is paused or something else controls the speed.</summary>
    public void HandleSpeedMode()
    {
        if (!eternalRiftActive || !playerReady || pauseSpeedHandling || Hub.specialBossEffectIsActive || Time.Scale == 0)
            return;
        bool isSlow = Hero.IsDead || Hero.playerReviving || UI.footer.OrNull() is { activeTabIndex: not FooterController.World };
        Time.Scale = isSlow ? 1 : SettingsOf(currentSpeedMode).Scale;
    }

    public void OnSpeedButtonClicked()
    {
        if (activeRiftEnded || Hero.IsDead)
            return;
        currentSpeedMode = currentSpeedMode switch
        {
            EternalRiftSpeed.Default => EternalRiftSpeed.Double,
            EternalRiftSpeed.Double => EternalRiftSpeed.OneAndHalf,
            _ => EternalRiftSpeed.Default,
        };
        Preferences.SetInt(speedModePrefKey, (int)currentSpeedMode);
        if (currentSpeedMode != EternalRiftSpeed.Default)
        {
            OnSpeedModeEnabled();
            return;
        }
        eternalRiftHeader.SpeedToggledOff();
        eternalRiftHeader.SetSpeedToggleText(SettingsOf(currentSpeedMode).Label);
        Time.Scale = 1;
        UI.AddNotification(ST.Text("game_mode_speed_mode_disabled", ST.Text("eternal_rift")), NotificationType.System);
    }

    public void OnSpeedModeEnabled()
    {
        ST.AudioManager.PlaySound("ButtonPositive");
        var (scale, label) = SettingsOf(currentSpeedMode);
        Time.Scale = scale;
        eternalRiftHeader.SetSpeedToggleText(label);
        eternalRiftHeader.SpeedToggledOn();
        pauseSpeedHandling = false;
        UI.AddNotification(ST.Text("game_mode_speed_mode_enabled", ST.Text("eternal_rift"), $"({label})"), NotificationType.System);
    }
}
