using System.Numerics;

namespace Game;

/// <summary>
/// A treasure chest that stands in the world. Those that belong to the world fill again after a time that their kind decides and that the save
/// remembers; summoned ones are opened once.
/// </summary>
public partial class TreasureChestGroundPickUpController : Component, IMapPoi
{
    private const int DailyLimit = 3000;

    public ZavikAnimator? _animator;

    /// <summary>The opening's effect.</summary>
    public ParticleSystem openVfx = null!;

    /// <summary>Whoever touches it opens the chest.</summary>
    public SphereCollider coll = null!;

    /// <summary>All that is seen of the chest.</summary>
    public SceneObject hideOnCooldown = null!;

    public WorldLabel cooldownText = null!;
    public WorldTreasureType treasureType;

    /// <summary>Names the chest in the save and on the map. None for chests that were summoned.</summary>
    public string uniqueID = "";

    [NotAuthored] public bool onCooldown;
    [NotAuthored] public Vector3 originalScale;
    [NotAuthored] public bool pickedUp;

    /// <summary>Still falling.</summary>
    [NotAuthored] public bool cantBePickedUp;

    /// <summary>Placed by a mode's end or a puzzle.</summary>
    [NotAuthored] public bool summonedChest;

    /// <summary>It pays nothing by itself.</summary>
    [NotAuthored] public bool lootDropDisabled;

    /// <summary>Drawn when the chest was earned. None: its loot is drawn when it is opened.</summary>
    [NotAuthored] public OwedLoot? content;

    [NotAuthored] public Action? onOpenAction;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    public SphereCollider Coll => coll;

    private static OrderedDictionary<string, SecureLong> SavedResets => ST.SaveManager.playerWorldData.TreasureChestCooldown;

    /// <summary>Not earlier: whoever summons a chest sets `summonedChest` right after he has made it.</summary>
    protected override void Started()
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

    /// <summary>Opens it and drops its loot.</summary>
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
            if (summonedChest)
                Object.Destroy();
        });
}
