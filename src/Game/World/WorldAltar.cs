using System.Collections;
using System.Numerics;
using static Game.WorldAltarSettings;

namespace Game;

public static class WorldAltarSettings
{
    public const float requiredAshesToActivate = 1000;

    /// <summary>Drop chance in percent. The essence only drops in the fourth world.</summary>
    public const float essenceDropChance = 0.5f;
    public const float altarActiveTimer = 60;
    public const float enemySpawnInterval = 0.15f;
    public const int maxConcurrentEnemyCountCap = 30;

    // Expected rewards of one activation.
    public const int TargetDust = 1150;
    public const int TargetBeastSoul = 2;
    public const int TargetSoulGem = 400;
    public const int TargetAugmentShard = 12;

    public static int GetCurrencyAmountPerDrop(CurrencyType type) => type switch
    {
        CurrencyType.ForgingDust => 10,
        CurrencyType.BeastSoul or CurrencyType.AugmentShard => 1,
        CurrencyType.SoulGem => 5,
        _ => 0,
    };

    /// <summary>Returns the drop chance per defeated enemy in percent. It is chosen so that all enemies together drop the expected amount.</summary>
    public static float GetCurrencyDropChance(CurrencyType type)
    {
        int target = type switch
        {
            CurrencyType.ForgingDust => TargetDust,
            CurrencyType.BeastSoul => TargetBeastSoul,
            CurrencyType.SoulGem => TargetSoulGem,
            CurrencyType.AugmentShard => TargetAugmentShard,
            _ => 0,
        };
        return Math.Clamp(target / (Math.Max(1, GetCurrencyAmountPerDrop(type)) * (altarActiveTimer / enemySpawnInterval)) * 100, 0, 100);
    }
}

/// <summary>Takes ashes from the hero. When the altar is full, it is lit for a minute, and enemies with rewards appear.</summary>
public class WorldAltar : Component, IMapPoi
{
    private const float interactCloseDistance = 7;
    private const int AshesPerStep = 50;
    private const float StepSeconds = 0.15f;
    private const float CooldownSeconds = 15;
    private const float SpawnDelay = 0.5f;
    private const float MinSpawnDistance = 15, MaxSpawnDistance = 28;

    /// <summary>Types of enemies that can appear.</summary>
    public List<EnemyType> enemiesToSpawn = [];
    public List<AffixController.AffixType> affixes = [];

    /// <summary>Currency that the enemies can drop.</summary>
    public CurrencyType rewardCurrencyType = CurrencyType.Ashes;
    public int spawnLevel = 5000;
    public SpriteRenderer? rewardSprite;

    /// <summary>Shown while the altar is lit.</summary>
    public List<SceneObject> altarActiveVisuals = [];
    public WorldLabel statusText = null!;

    /// <summary>Fills the border as the altar receives ashes.</summary>
    public GroundShape progressBarFill = null!;
    public GroundShape progressBarBorder = null!;

    /// <summary>Identifies the altar in the save. Must never change.</summary>
    public string uniqueID = "";

    private readonly List<Enemy> liveEnemies = [];
    private bool initialized, isActive, onCooldown;
    private double nextStepTime;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    private static GameplayManager Hub => ST.GameplayManager;

    private WorldAltarData Saved
    {
        get
        {
            var all = ST.SaveManager.playerWorldData.worldAltarStates;
            return all.TryGetValue(uniqueID, out var data) ? data : all[uniqueID] = new();
        }
    }

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.World, () => Run(Begin()));

    private IEnumerator Begin()
    {
        Hub.UpdateAvailableAltars(this);
        var loading = ST.EnemyManager.LoadEnemyPrefabList(enemiesToSpawn);
        while (!loading.IsCompleted)
            yield return null;
        initialized = true;
        if (rewardSprite.Alive())
            rewardSprite.Sprite = ST.CurrencyManager.GetCurrencyData(rewardCurrencyType).icon;
        ShowVisuals(false);
        ShowFill();
        Hub.player.OnRevive += OnRevive;
        RegisterPoi();
    }

    protected override void Destroyed()
    {
        if (!initialized || !ST.GameplayManager.Alive())
            return;
        RemoveEnemies();
        if (!isActive)
            return;
        Hub.affixController.ResetAffixes();
        HideTimer();
    }

    private void ShowFill()
    {
        progressBarBorder.Object.Active = progressBarFill.Object.Active = true;
        progressBarFill.Size = progressBarBorder.Size with { Y = (progressBarBorder.Size.Y - 0.25f) * Saved.GetFillPercent() };
        statusText.Text = $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(CurrencyType.Ashes)}\"> {(int)Saved.contributedAshes}/{requiredAshesToActivate}\n"
            + ST.Text("altar_offer", ST.CurrencyManager.GetCurrencyName(rewardCurrencyType, 2));
    }

    private void HideFill() => progressBarBorder.Object.Active = progressBarFill.Object.Active = false;

    private void ShowVisuals(bool isShown)
    {
        foreach (var part in altarActiveVisuals)
            part.Active = isShown;
    }

    protected override void Frame()
    {
        if (!initialized || onCooldown || isActive || !Hub.IsInGame() || Hub.gameMode != GameMode.OpenWorld
            || Hub.player is not { isDead: false, playerReviving: false, teleporting: false, heroicLanding: false } hero)
            return;
        if (Vector3.Distance(hero.Transform.Position, Transform.Position) <= interactCloseDistance)
            TakeAshes(hero);
    }

    private void TakeAshes(PlayerController hero)
    {
        if (Time.Now < nextStepTime)
            return;
        nextStepTime = Time.Now + StepSeconds;
        int amount = (int)Math.Min(Math.Min(AshesPerStep, ST.CurrencyManager.GetAmount(CurrencyType.Ashes)), requiredAshesToActivate - Saved.contributedAshes);
        if (amount > 0 && ST.CurrencyManager.TryPay(CurrencyType.Ashes, amount))
        {
            Saved.ContributeAshes(amount);
            ShowFill();
            FlyAsh(hero.center.Position);
        }
        // The hero may already have used the ashes for this quest. New ones would take him hours.
        else if (ST.QuestManager.IsAskedFor(static task => task.type == QuestObjectiveType.ActivateAltar))
            Saved.ContributeAshes(requiredAshesToActivate);
        // The altar may already be full, if the game was closed just as it was lit.
        if (!Saved.IsFull())
            return;
        StartActivation();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private void FlyAsh(Vector3 from)
    {
        ST.AudioManager.PlaySound("GainMaterial");
        if (!rewardSprite.Alive())
            return;
        var ash = rewardSprite.Object.Instantiate(from, Quaternion.Identity).Get<SpriteRenderer>()!;
        ash.Sprite = ST.CurrencyManager.GetCurrencyData(CurrencyType.Ashes).icon;
        ash.FacesCamera = true;
        ash.Transform.TweenPosition(Transform.Position + Vector3.UnitY * 3, 0.25).Ease(Ease.InQuad).OnEnd(ash.Object.Destroy);
    }

    public void StartActivation()
    {
        if (isActive)
            return;
        isActive = true;
        Show("TemporaryLevelUp", Transform.Position + Vector3.UnitY * 2, 1.5f, 2);
        ST.AudioManager.PlaySound("ERTemporaryLevelUp");
        ST.AudioManager.PlayMusic("AltarTheme");
        ST.UIManager.headerController!.ShowTimeLeft();
        ST.UIManager.headerController.GetTimeLeftController().StartTimer(altarActiveTimer);
        Announce("altar_activated", Color.Green);
        ShowVisuals(true);
        foreach (var affix in affixes)
            Hub.affixController.StartAffix(affix);
        Run(Burn());
        Hub.OnAltarActivated();
    }

    private IEnumerator Burn()
    {
        HideFill();
        statusText.Text = ST.Text("altar_active");
        float sinceSpawn = 0;
        for (float elapsed = 0; elapsed < altarActiveTimer; elapsed += Time.Step)
        {
            if ((sinceSpawn += Time.Step) >= enemySpawnInterval)
            {
                sinceSpawn = 0;
                TrySpawn();
            }
            liveEnemies.RemoveAll(static enemy => !enemy.Alive());
            // Save the ashes that haven't burned yet. The altar keeps them if the game is closed or the hero leaves this world.
            Saved.contributedAshes = (int)(requiredAshesToActivate * (1 - elapsed / altarActiveTimer));
            yield return null;
        }
        EndActivation();
    }

    private void TrySpawn()
    {
        if (enemiesToSpawn.Count == 0 || liveEnemies.Count >= maxConcurrentEnemyCountCap)
            return;
        var type = Rng.Pick(enemiesToSpawn);
        var position = Transform.Position + Rng.Between(MinSpawnDistance, MaxSpawnDistance) * Rng.InSphere().Flat();
        Show("EnemyAppearVfx", position, 1, 2.5);
        this.CallAfter(() =>
        {
            // Don't create an enemy after the altar has burned out, because nothing would remove it.
            if (!isActive)
                return;
            var enemy = ST.EnemyManager.InstantiateEnemy(
                type, position, Rotations.FromEuler(new(0, Rng.Between(0f, 360), 0)), parent: null, spawnLevel, chanceToSpawnGoblin: false);
            liveEnemies.Add(enemy);
            enemy.OnDeathProvideSelf += Drop;
            enemy.InCombat(Hub.player, alsopullCloseEnemies: false);
        }, SpawnDelay);
    }

    private void Drop(QVActor fallen)
    {
        float roll = Rng.Between(0f, 100);
        int amount = GetCurrencyAmountPerDrop(rewardCurrencyType);
        if (amount > 0 && GetCurrencyDropChance(rewardCurrencyType) >= roll)
            Hub.SpawnCurrency(rewardCurrencyType, amount, fallen.Transform.Position);
        if (roll <= essenceDropChance && Hub.GetWorldLevel() == 4)
            Hub.SpawnCurrency(CurrencyType.DuvivirovurEssence, 1, fallen.Transform.Position);
    }

    private void EndActivation()
    {
        isActive = false;
        onCooldown = true;
        this.CallAfter(() =>
        {
            onCooldown = false;
            ShowFill();
        }, CooldownSeconds);
        ShowVisuals(false);
        if (!Hub.IsInBossFight())
            Hub.PlayWorldMusic();
        HideTimer();
        ShowFill();
        Saved.Reset();
        statusText.Text = ST.Text("refreshing");
        ST.AudioManager.PlaySound("ForgingSuccess");
        Show("Firecracker", Transform.Position, 2, 2.5);
        Announce("altar_depleted", Color.Red);
        Hub.affixController.ResetAffixes();
        RemoveEnemies();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private void RemoveEnemies()
    {
        for (int i = liveEnemies.Count - 1; i >= 0; i--)
            if (liveEnemies[i].Alive())
                ST.EnemyManager.RemoveEnemy(liveEnemies[i]);
        liveEnemies.Clear();
    }

    private static void HideTimer()
    {
        if (ST.UIManager.headerController.OrNull() is not { } header)
            return;
        header.HideTimeLeft();
        header.GetTimeLeftController().ResetTimer();
    }

    private static void Announce(string key, Color color)
    {
        ST.UIManager.ShowAnimatedNotification(ST.Text(key), color, 1.75f);
        ST.UIManager.AddNotification(ST.Text(key), NotificationType.System);
    }

    private static void Show(string effect, Vector3 position, float size, double seconds)
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync(effect, position) is not { } instance)
            return;
        instance.Transform.LocalScale *= size;
        instance.Destroy(seconds);
    }

    private void OnRevive() => this.CallAfter(() =>
    {
        if (!isActive)
            return;
        ST.AudioManager.PlayMusic("AltarTheme");
        // The hazards follow the hero. End them if he has been revived at a distant checkpoint.
        if (Vector3.Distance(Hub.player.Transform.Position, Transform.Position) > MaxSpawnDistance)
            Hub.affixController.ResetAffixes();
    }, 1);

    public string GetPoiUid() => uniqueID;

    public void RegisterPoi() => ST.MapManager.RegisterPoi(this, MapPoiType.Altar);

    public PoiStatus? GetPoiStatus() => null;
}
