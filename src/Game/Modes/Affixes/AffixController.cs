using System.Numerics;

namespace Game;

/// <summary>Runs the affixes, which make a game mode harder: recurring hazards, more damage to the hero, or more armor for enemies.</summary>
public partial class AffixController : Component
{
    /// <summary>Don't reorder the members. Their order determines which affixes a level gets, and these must be the same for all players.</summary>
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

    /// <summary>How much <see cref="AffixType.ChallengersBurden"/> increases the damage that the hero takes, in percent.</summary>
    public const float BurdenDamage = 25;

    /// <summary>Armor that <see cref="AffixType.Fortified"/> adds to every enemy.</summary>
    public const float FortifiedArmor = 50;

    /// <summary>Tag of all delayed steps of the hazards. A reset cancels them.</summary>
    private const int StepTag = 243657;

    /// <summary>Factor for the damage of hazards in the Eternal Rift.</summary>
    private const float RiftDamageFactor = 0.8f;

    private const float ShrinkSeconds = 0.5f;

    /// <summary>Active affixes, in the order in which they were started.</summary>
    public readonly List<AffixType> activeAffixes = [];
    public readonly List<AffixIndicatorController> activeIndicators = [];
    public readonly List<SceneObject> activeAffixObjects = [];

    /// <summary>Enemies that have received the armor of <see cref="AffixType.Fortified"/>.</summary>
    public readonly List<Enemy> alreadyFortified = [];

    /// <summary>Whether hazards that are started now wait longer than usual before they first appear.</summary>
    [NotAuthored] public bool initialAppearDelayed;

    public AffixControllerData affixData => Data.Single<AffixControllerData>();

    private static GameplayManager Hub => ST.GameplayManager;

    /// <summary>Raised when all affixes end. Affixes use it to undo lasting changes.</summary>
    public Event OnAffixesReset = new();

    /// <summary>Raised every frame.</summary>
    public Event OnAffixesUpdate = new();

    protected override void FirstFrame() => Hub.OnGameModeChange += _ => ResetAffixes();

    protected override void Frame() => OnAffixesUpdate.Raise();

    /// <summary>Starts an affix. Does nothing if it is already active.</summary>
    public void StartAffix(AffixType affixType)
    {
        if (activeAffixes.Contains(affixType))
            return;
        switch (affixType)
        {
            case AffixType.SawBlades:
                Repeat(first: 7, delayedFirst: 14, interval: 14, SendSawBlades);
                break;
            case AffixType.ChokingClouds:
                StartClouds();
                break;
            case AffixType.ShadesOfVengeance:
                StartShade();
                break;
            case AffixType.Spikes:
                Repeat(first: 5, delayedFirst: 15, interval: 10, RaiseSpikes);
                break;
            case AffixType.LightningStrikes:
                Repeat(first: 7.5f, delayedFirst: 20, interval: 15, SendLightning);
                break;
            case AffixType.BeamsOfDoom:
                Repeat(first: 6, delayedFirst: 17, interval: 12, SendBeams);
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

    /// <summary>Ends all affixes.</summary>
    public void ResetAffixes()
    {
        this.StopCall(StepTag);
        activeAffixes.Clear();
        ClearIndicators();
        ClearAffixObjects();
        OnAffixesReset.Raise();
    }

    /// <summary>Restarts all active affixes. Calls within the same frame are combined.</summary>
    /// <param name="initialAppearDelayedUsed">Whether hazards wait longer than usual before they first appear.</param>
    public void RestartAffixes(bool initialAppearDelayedUsed)
    {
        this.OnceSoon(Restart);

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

    /// <summary>Returns random affixes without duplicates.</summary>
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
        // Indicators destroy themselves after they have faded out.
        activeIndicators.RemoveAll(static played => !played.Alive());
        var indicator = template.Instantiate(Transform).Get<AffixIndicatorController>()!;
        activeIndicators.Add(indicator);
        return indicator;
    }

    private void DelayedAction(float delay, Action action) => this.CallAfter(action, delay, StepTag);

    /// <summary>Runs an action at regular intervals until the next reset.</summary>
    /// <param name="first">Seconds until the first run.</param>
    /// <param name="delayedFirst">Seconds until the first run if <see cref="initialAppearDelayed"/> is set.</param>
    private void Repeat(float first, float delayedFirst, float interval, Action cycle)
    {
        DelayedAction(initialAppearDelayed ? delayedFirst : first, Next);

        void Next()
        {
            DelayedAction(interval, Next);
            cycle();
        }
    }

    /// <summary>Runs an action once, at the next reset.</summary>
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
        var created = template.Instantiate(position, template.Transform.Rotation);
        activeAffixObjects.Add(created);
        ST.AudioManager.PlaySoundFrom(affixType, position);
        return created;
    }

    /// <param name="animated">Whether the object shrinks before it disappears.</param>
    private void DeleteAffixObject(SceneObject created, bool animated)
    {
        activeAffixObjects.Remove(created);
        if (!created.Alive())
            return;
        if (animated)
            created.Transform.TweenScale(0.05f, ShrinkSeconds).Ease(Ease.InBack);
        created.Destroy(animated ? ShrinkSeconds + 0.01 : 0);
    }

    /// <summary>Damages the hero. Armor doesn't protect him from hazards, but resilience does.</summary>
    /// <param name="damagePercent">Percentage of the hero's maximum health.</param>
    /// <param name="attackName">Name of the method that deals the damage, see <see cref="QVActor.TakeDamage"/>.</param>
    private static void PlayerTakeDamage(float damagePercent, string attackName = nameof(PlayerTakeDamage))
    {
        var stats = Hub.player.stats;
        float amount = ST.Percent(stats.GetActualStatCapped(Stat.MaxHp), damagePercent);
        if (Hub.gameMode == GameMode.EternalRift)
            amount *= RiftDamageFactor;
        if (stats.GetActualStatCapped(Stat.Resilience) is > 0 and var resilience)
            amount -= ST.Percent(amount, resilience);
        Hub.player.TakeDamage(amount, ignoreArmor: true, attackName: attackName);
    }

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
