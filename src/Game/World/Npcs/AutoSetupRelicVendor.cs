namespace Game;

/// <summary>The vendor who sells relics and takes them apart.</summary>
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
