namespace Game;

/// <summary>Measures the damage of a fight and shows it in the header: damage per second, total damage, duration and kills.</summary>
public class CombatDetailsController : Component
{
    private const int EndCall = 30345;
    private const float disableAfterCombatTime = 15, updateInterval = 0.15f;

    /// <summary>ID of the only region where the hero can damage himself to test his armor.</summary>
    internal const string TestRegion = "d1791dff-7813-44e0-8e3a-c1fec6a871b0";

    public Button details = null!;
    public Button reset = null!;
    public CanvasGroup group = null!;
    public Label dpsValue = null!;
    public Label totalDamageValue = null!;
    public Label timeValue = null!;
    public Label killsValue = null!;

    // Total damage and number of hits by source. `damageSources` is in the order of the first hits.
    public readonly OrderedDictionary<string, float> damageSources = [];
    public readonly Dictionary<string, int> damageHits = [];

    private PlayerController? player;
    private bool isActive, disabling;
    private float updateTimer, damageTakeTimer, combatDuration, totalDamageDone;
    private int enemiesKilled;

    private static GameplayManager Hub => ST.GameplayManager;

    public float dps => combatDuration > 0 ? totalDamageDone / combatDuration : 0;

    public float GetTotalDamage() => totalDamageDone;

    public int GetCombatDuration() => (int)combatDuration;

    protected override void Created()
    {
        group.Alpha = 0;
        details.Click.Add(() => ST.UIManager.OpenCombatDetailedView());
        reset.Click.Add(ResetTracking);
        if (!SaveManager.options.combatDetailsOn)
            Object.Active = false;
    }

    protected override void Activated() => this.WhenHeroIsHere(HeroSpawnOrder.Screens, Subscribe);

    private void Subscribe()
    {
        player = Hub.player;
        Hub.OnGameModeChange.While(this, OnGameModeChange);
        player.OnDecayingDamageDone.While(this, OnDecayingDamageDone);
        player.OnDamageDone.While(this, OnDamageDone);
        player.OnEnemyKill.While(this, OnEnemyKill);
        player.OnTeleport.While(this, OnPlayerTeleport);
    }

    protected override void Deactivated()
    {
        ResetTracking();
        isActive = disabling = false;
        if (player is null)
            return;
        player = null;
    }

    private void OnDamageDone(QVActor target, float amount, string? source) => ProcessDamage(amount, source);

    private void OnDecayingDamageDone(DecayingDamageType type, float amount, string? source, QVActor target) => ProcessDamage(amount, source);

    internal void ProcessDamage(float damage, string? source)
    {
        totalDamageDone += damage;
        string key = source ?? "";
        damageSources[key] = damageSources.GetValueOrDefault(key) + damage;
        damageHits[key] = damageHits.GetValueOrDefault(key) + 1;
    }

    private void OnEnemyKill(Enemy enemy)
    {
        if (!enemy.isSummon)
            enemiesKilled++;
    }

    /// <summary>Starts a new measurement, except in game modes that measure the whole run.</summary>
    private void OnPlayerTeleport(System.Numerics.Vector3 destination)
    {
        if (Hub.Rules.countsWholeRun)
            return;
        group.TweenAlpha(0, 0.25);
        ResetTracking();
    }

    private void OnGameModeChange(GameMode mode) => ResetTracking();

    public void ResetTracking()
    {
        damageSources.Clear();
        damageHits.Clear();
        totalDamageDone = combatDuration = enemiesKilled = 0;
    }

    protected override void Frame()
    {
        if (!SaveManager.options.combatDetailsOn)
        {
            Object.Active = false;
            return;
        }
        // Hide the panel while the game is stopped, for example while the player chooses an upgrade.
        float size = Time.Stopped.IsOn ? 0 : 1;
        if (Transform.LocalScale.X != size)
            Transform.LocalScale = new(size);
        // Between fights the panel is invisible, and clicks must reach the world behind it.
        group.BlocksTouches = group.Alpha > 0;
        if (!player.Alive())
            return;
        bool isAttacking = player.IsAttacking();
        updateTimer += Time.Step;
        if (isActive)
        {
            TestArmor();
            combatDuration += Time.Step;
            if (updateTimer >= updateInterval)
                UpdateDetails();
        }
        if (isAttacking && !isActive)
        {
            isActive = true;
            ResetTracking();
            group.TweenAlpha(1, 0.25).From(0);
        }
        else if (isAttacking && disabling)
        {
            Tweens.Stop(group);
            group.Alpha = 1;
            this.StopCall(EndCall);
            disabling = false;
        }
        else if (!isAttacking && isActive && !disabling)
            EndSoon();
    }

    private void EndSoon()
    {
        disabling = true;
        group.TweenAlpha(0, disableAfterCombatTime / 2).Delay(disableAfterCombatTime / 2).Ease(Ease.Linear);
        this.CallAfter(() =>
        {
            ResetTracking();
            isActive = disabling = false;
            group.TweenAlpha(0, 0.25);
        }, disableAfterCombatTime, EndCall);
    }

    private void UpdateDetails()
    {
        updateTimer = 0;
        dpsValue.Text = ST.FormatNumber(dps);
        totalDamageValue.Text = ST.FormatNumber(totalDamageDone);
        timeValue.Text = ST.FormatSeconds(GetCombatDuration());
        killsValue.Text = ST.FormatNumber(enemiesKilled);
    }

    private void TestArmor()
    {
        if (!SelfTick.IsOn || (damageTakeTimer += Time.Step) < SelfTick.Interval)
            return;
        damageTakeTimer = 0;
        if (Hub.gameMode != GameMode.OpenWorld || Hub.IsInBossFight() || Hub.regionController.GetPlayerRegionID() != TestRegion)
            return;
        player!.TakeDamage(SelfTick.Damage, ignoreArmor: SelfTick.IsPure);
        // End the test when the hero dies. He is revived in the same place, so it would kill him again and again.
        if (player.IsDead)
            SelfTick.IsOn = false;
    }
}

/// <summary>Settings of the armor test, in which the hero damages himself at regular intervals. They are stored on the device.</summary>
public static class SelfTick
{
    public const float DefaultSelfTickInterval = 0.5f;
    public const int DefaultSelfTickDamage = 1000;

    public static bool IsOn
    {
        get => Preferences.GetInt("EnableSelfTickToggleState") == 1;
        set => Preferences.SetInt("EnableSelfTickToggleState", value ? 1 : 0);
    }

    /// <summary>Whether the damage ignores armor.</summary>
    public static bool IsPure
    {
        get => Preferences.GetInt("PureDamageToggleState") == 1;
        set => Preferences.SetInt("PureDamageToggleState", value ? 1 : 0);
    }

    public static float Interval
    {
        get => Preferences.GetFloat("SelfTickInterval", DefaultSelfTickInterval);
        set => Preferences.SetFloat("SelfTickInterval", Math.Clamp(value, 0.15f, 10));
    }

    public static int Damage
    {
        get => Preferences.GetInt("SelfTickDamage", DefaultSelfTickDamage);
        set => Preferences.SetInt("SelfTickDamage", Math.Clamp(value, 1, 5_000_000));
    }
}
