using System.Numerics;

namespace Game;

/// <summary>
/// A treasure chest in the world. Permanent chests refill after a time that depends on their type and is stored in the save. Summoned chests can be opened only
/// once.
/// </summary>
public partial class TreasureChestGroundPickUpController : Component, IMapPoi
{
    private const int DailyLimit = 3000;

    public ZavikAnimator? _animator;

    /// <summary>Visual effect of the opening.</summary>
    public ParticleSystem openVfx = null!;

    /// <summary>The hero opens the chest by touching this trigger.</summary>
    public SphereCollider coll = null!;

    /// <summary>The chest itself. Hidden until it refills.</summary>
    public SceneObject hideOnCooldown = null!;

    public WorldLabel cooldownText = null!;
    public WorldTreasureType treasureType;

    /// <summary>Identifies the chest in the save and on the map. Empty for summoned chests.</summary>
    public string uniqueID = "";

    [NotAuthored] public bool onCooldown;
    [NotAuthored] public Vector3 originalScale;
    [NotAuthored] public bool pickedUp;

    /// <summary>Whether the chest is still falling.</summary>
    [NotAuthored] public bool cantBePickedUp;

    /// <summary>Whether the chest was created as a reward, for example by a game mode or a puzzle.</summary>
    [NotAuthored] public bool summonedChest;

    /// <summary>Whether the chest doesn't drop the usual loot.</summary>
    [NotAuthored] public bool lootDropDisabled;

    /// <summary>Loot that was determined when the hero earned the chest, or null if it is determined when he opens it.</summary>
    [NotAuthored] public OwedLoot? content;

    [NotAuthored] public Action? onOpenAction;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    /// <summary>Not used by the game.</summary>
    public SphereCollider Coll => coll;

    private static OrderedDictionary<string, SecureLong> SavedResets => ST.SaveManager.playerWorldData.TreasureChestCooldown;

    // Not in Created, because <c>summonedChest</c> is set right after the chest has been created.
    protected override void FirstFrame()
    {
        originalScale = hideOnCooldown.Transform.LocalScale;
        cooldownText.Object.Active = false;
        if (summonedChest)
            return;
        CheckForCooldown();
        RegisterPoi();
    }

    public string GetPoiUid() => uniqueID;

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, ChestTypeToMapPoiType());

    public MapPoiType ChestTypeToMapPoiType() => treasureType switch
    {
        WorldTreasureType.Epic => MapPoiType.TreasureEpic,
        WorldTreasureType.Legendary => MapPoiType.TreasureLegendary,
        WorldTreasureType.Mythic => MapPoiType.TreasureMythic,
        _ => MapPoiType.TreasureBasic,
    };

    public PoiStatus? GetPoiStatus() => summonedChest ? null : new(onCooldown, onCooldown ? (int)secondsLeft.Value : 0, "");

    public void PlayVfx() => openVfx.Play();

    /// <summary>Opens the chest and drops its loot.</summary>
    public void PickedUp()
    {
        if (pickedUp || onCooldown)
            return;
        var hub = ST.GameplayManager;
        if (hub.player.IsUsingTestItem)
        {
            ST.UIManager.ShowTestItemText();
            return;
        }
        if (treasureType == WorldTreasureType.Common && hub.gameMode == GameMode.OpenWorld && !UseDailyLimit())
        {
            hub.player.NotificationWithDelay(ST.Text("chest_limit_reached"));
            return;
        }
        pickedUp = true;
        coll.Enabled = false;
        PlayVfx();
        TreasureChestConstants.SpawnVfx(treasureType, Transform.Position);
        _animator.OrNull()?.PlayAnim("ChestOpen");
        Disappear(!_animator.Alive());
        ST.AudioManager.PlaySound(TreasureChestConstants.chestOpenSoundKeys[treasureType]);
        ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", Transform.Position)?.Destroy(2);
        hub.hapticController.Haptic();
        if (!lootDropDisabled)
            hub.OnTreasureChestOpen(this);
        if (content is not null)
            hub.Pay(content, Transform.Position);
        onOpenAction?.Invoke();
        if (!summonedChest)
            BeginCooldown();
    }

    private static bool UseDailyLimit()
    {
        var progress = ST.SaveManager.playerProgressData;
        progress.AddOrUpdateLimit(LimitedUseageContent.WorldTreasureChestOpen, DailyLimit, ResetType.IntervalInDailyMidnight, 0, 1);
        if (progress.GetRemainingLimit(LimitedUseageContent.WorldTreasureChestOpen) < 1)
            return false;
        progress.UseLimit(LimitedUseageContent.WorldTreasureChestOpen);
        return true;
    }

    private void Disappear(bool instant) =>
        hideOnCooldown.Transform.TweenScale(0, instant ? 0.1 : 0.5).Delay(instant ? 0 : 1).RealTime().Ease(Ease.OutBack).Link(this)
        .OnStart(PlayVfx)
        .OnEnd(() =>
        {
            hideOnCooldown.Active = false;
            cooldownText.Object.Active = onCooldown;
            if (summonedChest)
                Object.Destroy();
        });
}
