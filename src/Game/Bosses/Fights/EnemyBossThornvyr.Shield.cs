using System.Numerics;

namespace Game;

// Twice per fight, the boss returns to his birth position and raises a shield with a ring of rocks around it. Above each rock is a sign. All signs except one
// have a feature in common. To break the shield, the hero has to stand next to the rock with the odd sign for a while. Meanwhile, poison closes in. In easy
// mode, there is only one shield and no poison.
public partial class EnemyBossThornvyr
{
    /// <summary>What all signs except the right one have in common.</summary>
    public enum CommonFeature
    {
        Symbol1,
        Symbol2,
        Filled,
        Empty,
        Circled,
        NotCircled,
    }

    private const float FirstShield = 70, SecondShield = 30, EasyShield = 65;
    private const float ShieldSeconds = 15, EasySeconds = 999;
    private const float SolveSeconds = 2.5f;
    private const float RiseSeconds = 1, RiseDepth = 5;
    private const float GoodZoneSize = 4.5f;
    private const float DeadlyDamage = 1_000_000_000;
    private const float EasyFactor = 0.35f;

    private static readonly Color mist1 = new(0, 0.5f, 0.5f), mist2 = new(0, 0.6f, 0.3f);

    /// <summary>The sign above a rock.</summary>
    public SymbolHolderUI symbolHolderPrefab = null!;

    public ParticleSystem? shieldVfx, shieldBreakVfx;

    /// <summary>Template of the rocks. Its first particle effect is stopped if the hero chooses the wrong rock.</summary>
    public TouchTriggerer rockPrefab = null!;

    public Color symbolColor = Color.White;
    public SceneObject correctDecisionVfx = null!;
    public SceneObject wrongDecisionVfx = null!;
    public ClosingMist poisonAreaPrefab = null!;

    /// <summary>Number of shields the boss has already raised in this fight.</summary>
    [NotAuthored] public int shieldLevel;

    /// <summary>Whether the boss is on his way to raise the shield, or has raised it.</summary>
    [NotAuthored] public bool shieldTriggered;

    /// <summary>Whether the boss has reached his starting position and raises the rocks, or has raised them.</summary>
    [NotAuthored] public bool shieldActive;

    /// <summary>Whether the riddle is solved, which makes the mist harmless.</summary>
    [NotAuthored] public bool disableMistDamage;

    [NotAuthored] public GenericCastBar? shieldCastBar;
    [NotAuthored] public List<TouchTriggerer> activeRocks = [];
    [NotAuthored] public List<SymbolHolderUI> activeSymbolHolders = [];
    [NotAuthored] public ClosingMist? activeMist;

    /// <summary>Removes the handler for the hero's death or revival.</summary>
    private Action? unsubscribe;

    public void CheckForShield()
    {
        float health = stats.GetActualStatCapped(Stat.CurrentHp);
        // Don't raise a shield if the next hit will kill the boss anyway.
        if (health < activeTarget!.stats.GetActualStatCapped(Stat.AllDamage))
            return;
        float percent = CurrentHealthPercent;
        if (isEasyMode ? shieldLevel > 0 || percent > EasyShield : percent > (shieldLevel switch { 0 => FirstShield, 1 => SecondShield, _ => -1 }))
            return;
        if (isStaggered)
            EndStagger();
        TriggerShield();
    }

    public void TriggerShield()
    {
        shieldLevel++;
        if (shieldTriggered)
            return;
        ST.GameplayManager.affixController.OrNull()?.RestartAffixes(initialAppearDelayedUsed: true);
        shieldTriggered = cantBeTargeted = true;
        immunity.Set(this, true);
        unsubscribe = ChangeHero(hero => hero.OnDeath += PauseBoss, hero => hero.OnDeath -= PauseBoss);
        SetPace(2);
        SetWalk(speed: 3, turning: 200, stopDistance: 0.75f);
        // He may still be in the pose of a stagger.
        animator.Flush();
        MayWalk(true);
        if (pathfinder.Alive())
            pathfinder.Destination = PathService.Active?.Nearest(birthPosition)?.Position ?? birthPosition;
        ST.ProjectileManager.KillProjectilesCastFrom(this);
        ForceCancelAllActions();
        ResetAllAttacks();
        OnReachedDestination += ActivateShield;
        ToggleShield(true);
        ST.AudioManager.PlaySound("ThornvyrShieldCast");
        OnBigAbility.Raise();
    }

    public void ActivateShield()
    {
        OnReachedDestination -= ActivateShield;
        shieldActive = true;
        Stand();
        Warn($"{ST.Text("boss_line_danger")} {ST.Text(isEasyMode ? "thornvyr_line_1" : "thornvyr_line_2")}", isEasyMode ? 5.5f : 4);
        SetPace(1);
        animator.PlayAnim("Shield", isUnInterruptable: true, isForced: true, isCrossFade: true);
        SpawnRocks();
        float castTime = isEasyMode ? EasySeconds : ShieldSeconds;
        ST.CameraManager.ShowAround(9.6f, castTime);
        if (!isEasyMode)
            DelayedAction(() => SpawnPoisonMist(castTime), 0.6f);
        shieldCastBar = ShowCast(ST.Text(isEasyMode ? "thornvyr_line_2" : "boss_line_casting"), mist1, mist2, castTime);
    }

    public void ToggleShield(bool visible)
    {
        if (!shieldVfx.Alive())
            return;
        if (visible)
            shieldVfx.Play();
        else
            shieldVfx.StopAndClear();
    }

    /// <summary>Chooses the signs of a riddle.</summary>
    public sealed class Signs(int rockCount, CommonFeature commonFeature)
    {
        private int numOfFilled, numOfEmpty, numOfCircled, numOfNotCircled, numOfSymbol1, numOfSymbol2;

        /// <summary>Returns whether the next sign is filled, whether it is circled, and whether it shows the first of the two symbols.</summary>
        /// <param name="oddOneOut">Whether this is the sign that differs from the others.</param>
        public (bool Filled, bool Circled, bool First) Next(bool oddOneOut)
        {
            bool filled = Balanced(ref numOfFilled, ref numOfEmpty);
            bool circled = Balanced(ref numOfCircled, ref numOfNotCircled);
            bool first = Balanced(ref numOfSymbol1, ref numOfSymbol2);
            return commonFeature switch
            {
                CommonFeature.Symbol1 => (filled, circled, !oddOneOut),
                CommonFeature.Symbol2 => (filled, circled, oddOneOut),
                CommonFeature.Filled => (!oddOneOut, circled, first),
                CommonFeature.Empty => (oddOneOut, circled, first),
                CommonFeature.Circled => (filled, !oddOneOut, first),
                _ => (filled, oddOneOut, first),
            };
        }

        /// <summary>Returns a random answer, but makes sure that yes and no are about equally frequent among the rocks.</summary>
        private bool Balanced(ref int yes, ref int no)
        {
            bool answer = Rng.Index(2) == 0;
            if ((answer ? yes : no) >= rockCount / 2)
                answer = !answer;
            if (answer)
                yes++;
            else
                no++;
            return answer;
        }
    }

    public void SpawnRocks()
    {
        int rockCount = shieldLevel + 3, oddOneOutIndex = Rng.Index(rockCount);
        float radius = Rng.Between(6.5f, 7.5f);
        var signs = new Signs(rockCount, (CommonFeature)Rng.Index(6));
        for (int i = 0; i < rockCount; i++)
        {
            bool oddOneOut = i == oddOneOutIndex;
            var position = (Transform.Position + Transform.Forward.RotateVector(360f / rockCount * i) * radius).WithY(Ground);
            DelayedAction(
                () =>
                {
                    if (CanOperate)
                        RaiseRock(position, oddOneOut, signs);
                },
                i * 0.1f);
        }
        DelayedAction(UpdatePaths, rockCount * 0.1f + RiseSeconds);
    }

    private void RaiseRock(Vector3 position, bool oddOneOut, Signs signs)
    {
        var rock = rockPrefab.Object.Instantiate(position - RiseDepth * Vector3.UnitY, Rotations.Look((Transform.Position - position).Flat()))
            .Get<TouchTriggerer>()!;
        activeRocks.Add(rock);
        // The hero can't choose a rock before it has risen. If he is already there, he starts to choose it at that moment.
        var collider = rock.Get<Collider>()!;
        collider.Enabled = false;
        rock.Transform.TweenPosition(position, RiseSeconds).Ease(Ease.InQuint).OnEnd(() =>
        {
            ShowSign(rock, position, oddOneOut, signs);
            collider.Enabled = true;
        });
    }

    /// <summary>Shows the sign above a rock. From now on, the hero can choose this rock.</summary>
    private void ShowSign(TouchTriggerer rock, Vector3 position, bool oddOneOut, Signs signs)
    {
        ST.AudioManager.PlaySound("ThornvyrRockAppear");
        Puff(position);
        var zone = SetGoodZoneBoundToObject(rock.Transform, GoodZoneSize);
        var (filled, circled, first) = signs.Next(oddOneOut);
        var symbol = InstantiateSymbolHolder(
            position + Vector3.UnitY, first ? "Symbol_One" : "Symbol_Two", filled, circled, rock.Transform, 2, 0.5f, symbolColor);
        activeSymbolHolders.Add(symbol);
        rock.disableAfterTrigger = false;
        rock.OnTouchTriggered += OnReached;

        void OnReached(QVActor actor)
        {
            if (actor is not PlayerController)
                return;
            rock.isDisabled = true;
            symbol.SetRadialProgress(SolveSeconds, 0, Choose, () => rock.isDisabled = false, 1.1f);
        }

        void Choose()
        {
            if (targetNotValid)
                return;
            rock.OnTouchTriggered -= OnReached;
            if (oddOneOut)
                Solve(rock);
            else
                Fail(rock, zone);
        }
    }

    private static void Puff(Vector3 position) => ST.Puff(position + new Vector3(0, 0.5f, 0), 0.4f);

    public SymbolHolderUI InstantiateSymbolHolder(
        Vector3 position, string iconKey, bool filled, bool circled, Transform attachTo, float scale, float offset, Color iconColor)
    {
        var symbol = symbolHolderPrefab.Instantiate(ST.UIManager.WorldCanvasRect);
        symbol.SetSymbol(position, iconKey, filled, circled, attachTo, scale, offset, iconColor);
        return symbol;
    }

    private void Solve(TouchTriggerer rock)
    {
        ST.AudioManager.PlaySound("ThornvyrCorrectRock");
        disableMistDamage = true;
        ST.GameplayManager.ShowVfx(correctDecisionVfx, rock.Transform.Position, Quaternion.Identity, 2);
        DelayedAction(OnShieldDestroyed, 0.25f);
    }

    private void Fail(TouchTriggerer rock, SceneObject? zone)
    {
        ST.AudioManager.PlaySound("ThornvyrWrongRock");
        var hero = activeTarget!;
        if (isEasyMode)
            Warn(ST.Text("thornvyr_line_3"));
        hero.TakeDamage(GetDamage() * (isEasyMode ? EasyFactor : 1), ignoreArmor: true);
        rock.GetInChildren<ParticleSystem>()?.StopEmitting();
        ST.GameplayManager.ShowVfx(wrongDecisionVfx, rock.Transform.Position, Quaternion.Identity, 2);
        if (zone.Alive())
            zone.Transform.TweenScale(0, 0.5).OnEnd(() => zone.Destroy());
    }

    public void SpawnPoisonMist(float castTime)
    {
        var rocks = activeRocks.FindAll(rock => rock.Alive());
        var center = Vector3.Zero;
        if (rocks.Count == 0)
            Log.Warning("No objects in the list to calculate the center.");
        else
            center = (rocks.Aggregate(Vector3.Zero, (sum, rock) => sum + rock.Transform.Position) / rocks.Count).WithY(
                activeTarget!.Transform.Position.Y + 0.5f);
        var mist = activeMist = poisonAreaPrefab.Object.Instantiate(center, Quaternion.Identity).Get<ClosingMist>()!;
        float growth = 100 / (castTime + 2), closed = 0;
        mist.FadeIn(0.25f, () => OnUpdateTick += Close);

        void Close()
        {
            if (!mist.Alive() || !shieldActive || disableMistDamage)
            {
                OnUpdateTick -= Close;
                return;
            }
            closed += Time.Step * growth;
            mist.Close(closed);
            if (activeTarget.Alive() && Vector3.Distance(activeTarget.Transform.Position, mist.Transform.Position) > mist.SafeRadius)
                // Not `DealDamage`, because the mist must kill the hero even while the boss can't attack.
                activeTarget.TakeDamage(DeadlyDamage, this, ignoreArmor: true);
        }
    }

    public void OnShieldDestroyed()
    {
        foreach (var rock in activeRocks)
            if (rock.Alive())
                Puff(rock.Transform.Position);
        currentStagger = 1;
        Staggered();
        ST.AudioManager.PlaySound("ThornvyrShieldBreak");
        shieldBreakVfx.OrNull()?.Play();
        ResetShield();
    }

    public void ResetShield()
    {
        unsubscribe?.Invoke();
        unsubscribe = null;
        OnReachedDestination -= ActivateShield;
        ToggleShield(false);
        if (shieldActive)
        {
            ST.CameraManager.OrNull()?.ShowAround(0);
            UpdatePaths();
        }
        cantBeTargeted = disableMistDamage = shieldTriggered = shieldActive = false;
        immunity.Set(this, false);
        Shrink(activeRocks);
        foreach (var symbol in activeSymbolHolders)
            if (symbol.Alive())
                symbol.Cancel();
        activeSymbolHolders.DestroyAll();
        activeMist.OrNull()?.FadeOut();
        activeMist = null;
        DefaultSpeeds();
    }

    /// <summary>Called when the hero dies during the shield. Removes the shield and pauses the fight until he is revived.</summary>
    public void PauseBoss()
    {
        ResetAllAttacks();
        ResetShield();
        ForceCancelAllActions();
        Stand();
        animator.PlayAnim(defaultAnim, isForced: true, isCrossFade: true);
        unsubscribe = ChangeHero(hero => hero.OnRevive += ContinueBoss, hero => hero.OnRevive -= ContinueBoss);
    }

    public void ContinueBoss()
    {
        unsubscribe?.Invoke();
        unsubscribe = null;
        GoOn();
        StartEngageRoutine();
    }
}
