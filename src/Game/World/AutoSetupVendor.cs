namespace Game;

/// <summary>Makes a vendor of the person on its object: who comes near is offered his wares and his craft.</summary>
public abstract partial class AutoSetupVendor : Component
{
    public QVNpc npc = null!;

    private BottomPopUpController? prompt;

    /// <summary>Key of what he says to those who come near.</summary>
    protected abstract string Talk { get; }
    protected abstract string Description { get; }
    protected abstract WorldNpcType Person { get; }
    protected abstract string Icon { get; }
    protected abstract List<(string, Action?, ButtonGenericTypes)> Offers { get; }

    protected override void Created()
    {
        npc.isTriggerNpc = true;
        npc.npcTalkWhenClose = ST.Text(Talk);
        npc.OnNpcTriggerEnter += Show;
        npc.OnNpcTriggerExit += Hide;
    }

    protected override void Started() => this.CallAfter(npc.EnlargeTriggerSize, 0);

    private void Show()
    {
        if (prompt.Alive())
            return;
        ST.AudioManager.PlaySound(ST.ContentManager.GetNpcData(npc.npcId)?.greetSoundEffectKey ?? "");
        prompt = ST.UIManager.ShowBottomPopUp(ST.ContentManager.GetNpcName(Person), ST.Text(Description), Offers, Icon, false);
    }

    private void Hide()
    {
        ST.AudioManager.PlaySound(ST.ContentManager.GetNpcData(npc.npcId)?.byeSoundEffectKey ?? "");
        prompt.OrNull()?.Close();
    }
}

/// <summary>The smith who augments.</summary>
public sealed class AutoSetupAugmentVendor : AutoSetupVendor, IMapPoi
{
    protected override string Talk => "augmentation_npc_talk";
    protected override string Description => "augmentation_npc_found";
    protected override WorldNpcType Person => WorldNpcType.ZarivorSteelbender;
    protected override string Icon => "Augmentation";

    protected override List<(string, Action?, ButtonGenericTypes)> Offers =>
    [
        (ST.Text("shop"), () => ST.UIManager.OpenVendorWindow(VendorType.AugmentationVendor).Forget(), ButtonGenericTypes.Orange),
        (ST.Text("augment"), ST.UIManager.OpenAugmentationPanel, ButtonGenericTypes.Positive),
    ];

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void Activated() => RegisterPoi();

    protected override void Deactivated() => ST.MapManager.OrNull()?.UnregisterPoi(this);

    public string GetPoiUid() => "";

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Anvil);

    public PoiStatus? GetPoiStatus() => null;
}

/// <summary>He who takes relics apart.</summary>
public sealed class AutoSetupRelicVendor : AutoSetupVendor
{
    protected override string Talk => "relic_vendor_talk";
    protected override string Description => "relic_vendor_desc";
    protected override WorldNpcType Person => WorldNpcType.EldrakTheBinder;
    protected override string Icon => "BrokenRelic";

    protected override List<(string, Action?, ButtonGenericTypes)> Offers =>
    [
        (ST.Text("relics"), () => ST.UIManager.OpenVendorWindow(VendorType.RelicVendor).Forget(), ButtonGenericTypes.Orange),
        (ST.Text("extract"), ST.UIManager.OpenExtractRelicPanel, ButtonGenericTypes.Positive),
    ];
}
