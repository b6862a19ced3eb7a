namespace Game;

/// <summary>The vendor who augments items.</summary>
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

    public string GetPoiUid() => "";

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Anvil);

    public PoiStatus? GetPoiStatus() => null;
}
