using System.Numerics;

namespace Game;

/// <summary>Makes a challenge harder: hazards that come again and again, and two changes of strength. All of it ends together.</summary>
public partial class AffixController : Component
{
    /// <summary>Shared draws pick by the order of the members.</summary>
    public enum AffixType
    {
        SawBlades = 0,
        ChokingClouds = 1,
        ShadesOfVengeance = 2,
        Spikes = 3,
        LightningStrikes = 4,
        BeamsOfDoom = 5,
        ChallengersBurden = 6,
        Fortified = 7,
    }

    /// <summary>Percent more damage that the hero takes under his burden.</summary>
    public const float BurdenDamage = 25;

    /// <summary>Armour that fortified enemies have more.</summary>
    public const float FortifiedArmor = 50;

    /// <summary>All steps still to come carry it, so that a reset drops them at once.</summary>
    private const int StepTag = 243657;

    private const string RestartTag = "AffixRestart";

    /// <summary>What is left of a hazard's damage in the eternal rift.</summary>
    private const float RiftShare = 0.8f;

    private const float ShrinkSeconds = 0.5f;

    /// <summary>Those that run, in the order of their start.</summary>
    public readonly List<AffixType> activeAffixes = [];
    public readonly List<AffixIndicatorController> activeIndicators = [];
    public readonly List<SceneObject> activeAffixObjects = [];

    /// <summary>Enemies with the armour of <see cref="AffixType.Fortified"/>.</summary>
    public readonly List<Enemy> alreadyFortified = [];

    /// <summary>Hazards that start now wait longer for their first time.</summary>
    [NotAuthored] public bool initialAppearDelayed;

    public AffixControllerData affixData => Data.Single<AffixControllerData>();

    private static GameplayManager Hub => ST.GameplayManager;

    /// <summary>Every running affix undoes here what lasts.</summary>
    public event Action? OnAffixesReset;

    /// <summary>Every frame.</summary>
    public event Action? OnAffixesUpdate;

    protected override void Started() => Hub.OnGameModeChange += _ => ResetAffixes();

    protected override void Frame() => OnAffixesUpdate?.Invoke();

    /// <summary>One that runs already goes on.</summary>
    public void StartAffix(AffixType affixType)
    {
        if (activeAffixes.Contains(affixType))
            return;
        switch (affixType)
        {
            case AffixType.SawBlades:
                Repeat(7, 14, 14, SendSawBlades);
                break;
            case AffixType.ChokingClouds:
                StartClouds();
                break;
            case AffixType.ShadesOfVengeance:
                StartShade();
                break;
            case AffixType.Spikes:
                Repeat(5, 15, 10, RaiseSpikes);
                break;
            case AffixType.LightningStrikes:
                Repeat(7.5f, 20, 15, SendLightning);
                break;
            case AffixType.BeamsOfDoom:
                Repeat(6, 17, 12, SendBeams);
                break;
            case AffixType.ChallengersBurden:
                BurdenHero();
                break;
            case AffixType.Fortified:
                FortifyEnemies();
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(affixType), affixType, null);
        }
        activeAffixes.Add(affixType);
    }

    /// <summary>Ends all.</summary>
    public void ResetAffixes()
    {
        this.StopCall(StepTag);
        activeAffixes.Clear();
        ClearIndicators();
        ClearAffixObjects();
        OnAffixesReset?.Invoke();
    }

    /// <summary>Begins all running ones anew in the next moment, however often it is asked for.</summary>
    /// <param name="initialAppearDelayedUsed">They wait longer for their first time.</param>
    public void RestartAffixes(bool initialAppearDelayedUsed)
    {
        this.OnceSoon(RestartTag, Restart);

        void Restart()
        {
            if (activeAffixes.Count == 0)
                return;
            AffixType[] running = [.. activeAffixes];
            ResetAffixes();
            this.CallAfter(
                () =>
                {
                    initialAppearDelayed |= initialAppearDelayedUsed;
                    foreach (var affix in running)
                        StartAffix(affix);
                    initialAppearDelayed &= !initialAppearDelayedUsed;
                },
                0);
        }
    }

    /// <summary>Different ones, drawn out of all.</summary>
    public List<AffixType> GetRandomUniqueAffixTypes(int amount)
    {
        List<AffixType> pool = [.. Enum.GetValues<AffixType>()];
        pool.Shuffle();
        return [.. pool.Take(amount)];
    }

    public static List<AffixType> GetAllAffixes(AffixType exception) => [.. Enum.GetValues<AffixType>().Where(affix => affix != exception)];

    public AffixControllerData.AffixPresentation GetAffixData(AffixType affixType) => affixData.GetAffixPresentation(affixType);

    public AffixControllerData.AffixPresentation GetAnomalyData(BossTowerController.AnomalyType anomalyType) => affixData.GetAnomalyPresentation(anomalyType);

    public AffixIndicatorController SetIndicatorLine(AffixIndicatorController.LineIndicator lineIndicator) =>
        AddIndicator(affixData.LineIndicatorPrefab).SetLine(lineIndicator);

    public AffixIndicatorController SetIndicatorCircle(AffixIndicatorController.CircleIndicator circleIndicator) =>
        AddIndicator(affixData.CircleIndicatorPrefab).SetCircle(circleIndicator);

    public void ClearIndicators() => activeIndicators.DestroyAll();

    public void ClearAffixObjects() => activeAffixObjects.DestroyAll();

    private AffixIndicatorController AddIndicator(SceneObject template)
    {
        // Those that have played are gone by themselves.
        activeIndicators.RemoveAll(static played => !played.Alive());
        var indicator = template.Instantiate(Transform).Get<AffixIndicatorController>()!;
        activeIndicators.Add(indicator);
        return indicator;
    }

    // For the hazards.

    private void DelayedAction(float delay, Action action) => this.CallAfter(action, delay, StepTag);

    /// <summary>Again and again until the reset.</summary>
    private void Repeat(float first, float longFirst, float every, Action cycle)
    {
        DelayedAction(initialAppearDelayed ? longFirst : first, Next);

        void Next()
        {
            DelayedAction(every, Next);
            cycle();
        }
    }

    /// <summary>Once, at the next reset.</summary>
    private void UndoAtReset(Action undo)
    {
        OnAffixesReset += Undo;

        void Undo()
        {
            OnAffixesReset -= Undo;
            undo();
        }
    }

    private SceneObject SpawnAffixObject(string affixType, Vector3 position)
    {
        var template = affixData.GetAffixPrefab(affixType);
        var made = template.Instantiate(position, template.Transform.Rotation);
        activeAffixObjects.Add(made);
        ST.AudioManager.PlaySoundFrom(affixType, position);
        return made;
    }

    /// <param name="animated">Shrinks away.</param>
    private void DeleteAffixObject(SceneObject made, bool animated)
    {
        activeAffixObjects.Remove(made);
        if (!made.Alive())
            return;
        if (animated)
            made.Transform.TweenScale(0.05f, ShrinkSeconds).Ease(Ease.InBack);
        made.Destroy(animated ? ShrinkSeconds + 0.01 : 0);
    }

    /// <summary>Armour does not help against hazards, resilience does.</summary>
    /// <param name="damagePercent">Of the hero's full health.</param>
    /// <param name="blow">See <see cref="QVActor.TakeDamage"/>.</param>
    private static void PlayerTakeDamage(float damagePercent, string blow = nameof(PlayerTakeDamage))
    {
        var stats = Hub.player.stats;
        float amount = ST.Percent(stats.GetActualStatCapped(Stat.MaxHp), damagePercent);
        if (Hub.gameMode == GameMode.EternalRift)
            amount *= RiftShare;
        if (stats.GetActualStatCapped(Stat.Resilience) is > 0 and var resilience)
            amount -= ST.Percent(amount, resilience);
        Hub.player.TakeDamage(amount, ignoreArmor: true, blow: blow);
    }

    // Changes of strength.

    private void BurdenHero()
    {
        var hero = Hub.player;
        hero.stats.AddStat(Stat.IncreasedDamageTaken, BurdenDamage);
        UndoAtReset(() => hero.stats.RemoveStat(Stat.IncreasedDamageTaken, BurdenDamage));
    }

    private void FortifyEnemies()
    {
        ST.EnemyManager.OnEnemySpawn += Fortify;
        foreach (var enemy in ST.EnemyManager.activeEnemies)
            Fortify(enemy);
        UndoAtReset(() =>
        {
            ST.EnemyManager.OnEnemySpawn -= Fortify;
            foreach (var enemy in alreadyFortified)
                if (enemy.Alive())
                    enemy.stats.RemoveStat(Stat.Armor, FortifiedArmor);
            alreadyFortified.Clear();
        });
    }

    private void Fortify(Enemy enemy)
    {
        if (!enemy.Alive() || alreadyFortified.Contains(enemy))
            return;
        enemy.stats.AddStat(Stat.Armor, FortifiedArmor);
        alreadyFortified.Add(enemy);
    }
}
