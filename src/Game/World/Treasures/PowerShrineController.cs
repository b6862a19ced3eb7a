using System.Numerics;

namespace Game;

/// <summary>A shrine that makes the hero permanently stronger. It can be used once.</summary>
public class PowerShrineController : ProximityRing, IMapPoi
{
    private const float ChannelSeconds = 3;
    private const float MaxDistance = 10;

    /// <summary>Identifies the shrine in the save. Never change it.</summary>
    public string uniqueID = "";
    public ShrineType shrineType;

    /// <summary>Shown until the hero has used the shrine.</summary>
    public SceneObject vfxGroup = null!;
    public Collider triggerCollider = null!;
    public SceneObject collectedVfxShrine = null!;
    public SceneObject collectedVfxPlayer = null!;
    public ParticleSystem poof = null!;
    [NotAuthored] public bool isInteractable;

    private SceneObject? activeShrineTakingEffect;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    private static OrderedDictionary<string, ShrineType> CollectedShrines => ST.SaveManager.playerWorldData.CollectedShrines;

    protected override void FirstFrame()
    {
        if (!ST.SaveManager.Alive())
            return;
        if (CollectedShrines.ContainsKey(uniqueID))
            Disable();
        else
            isInteractable = true;
        RegisterPoi();
    }

    private void Disable()
    {
        isInteractable = vfxGroup.Active = triggerCollider.Enabled = false;
        StopEffect();
    }

    protected override bool CanBeUsed() => isInteractable;

    protected override void Begin()
    {
        Fill(ChannelSeconds, Collect, MaxDistance * MaxDistance);
        StopEffect();
        activeShrineTakingEffect = collectedVfxShrine.Instantiate(Transform.Position, Quaternion.Identity);
    }

    protected override void TriggerLeft(Collider other)
    {
        base.TriggerLeft(other);
        if (other.Object.IsHero() && isInteractable)
            StopEffect();
    }

    private void StopEffect()
    {
        activeShrineTakingEffect.OrNull()?.Destroy();
        activeShrineTakingEffect = null;
    }

    private void Collect()
    {
        if (!isInteractable)
            return;
        var hub = ST.GameplayManager;
        hub.hapticController.Haptic();
        Say(ST.Text("shrine_text_1"), Color.White, 1, 8);
        if (shrineType == ShrineType.MasteryPoint)
            this.CallAfter(static () => Say(ST.Text("shrine_text_2"), Color.Green, 1.5f, 8), 0.75f);
        else
            foreach (var (i, (stat, amount)) in GameProgressConfig.PlayerLevelingSettings.perPowerShrineBuff.Index())
                this.CallAfter(() => Say(ContentDatabase.GetFormattedStatBonusText(stat, amount), Color.Green, 1.5f, 7), 0.65f + i * 0.75f);
        Disable();
        poof.Play();
        ST.AudioManager.PlaySound("PowerShrine");
        hub.SpawnVfx(collectedVfxPlayer, hub.player.Transform.Position, Quaternion.Identity, 3);
        ST.SaveManager.playerWorldData.ShrineActivated(uniqueID, triggerEvent: true, shrineType);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.UIManager.footer.OrNull()?.UpdateFooterBadges();
        bindedMapPOI.OrNull()?.ForcedUpdatePoiStatus();
    }

    private static void Say(string text, Color color, float seconds, float size) => ST.FloatingTextManager.ShowFloatingText(
        ST.GameplayManager.player.Transform.Position, text, seconds, size, color: color, type: FloatingTextType.Notification);

    public string GetPoiUid() => uniqueID;

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, shrineType == ShrineType.Power ? MapPoiType.ShrinePower : MapPoiType.ShrineMastery);

    public PoiStatus? GetPoiStatus() => new(!isInteractable, 0, "");
}
