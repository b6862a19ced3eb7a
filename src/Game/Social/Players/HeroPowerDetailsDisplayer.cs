namespace Game;

/// <summary>Shows the sources of hero power as bars, for the player or for another player.</summary>
public class HeroPowerDetailsDisplayer : Component
{
    public RectTransform powerContainer = null!;
    public HeroPowerContainer powerContainerPrefab = null!;

    public void SetUp()
    {
        var own = ST.SaveManager.playerAccountData;
        GeneratePowerContainers(type => type switch
        {
            HeroPowerDisplayType.Equipment => own.totalItemPower,
            HeroPowerDisplayType.Stables => own.totalMountPower,
            HeroPowerDisplayType.Buildings => own.totalBuildingPower,
            HeroPowerDisplayType.Mastery => own.totalMasteryPower,
            HeroPowerDisplayType.PathOfAscension => own.totalPathOfAscensionPower,
            HeroPowerDisplayType.Clan => own.totalClanPower,
            HeroPowerDisplayType.JewelGlobals => own.totalJewelGlobalPower,
            _ => own.totalProfessionPower,
        });
    }

    public void SetUp(PlayerInspectData data) => GeneratePowerContainers(type => type switch
    {
        HeroPowerDisplayType.Equipment => data.ItemPower,
        HeroPowerDisplayType.Stables => data.MountPower,
        HeroPowerDisplayType.Buildings => data.BuildingPower,
        HeroPowerDisplayType.Mastery => data.MasteryPower,
        HeroPowerDisplayType.PathOfAscension => data.PathOfAscensionPower,
        HeroPowerDisplayType.Clan => data.GuildPower,
        HeroPowerDisplayType.JewelGlobals => data.JewelGlobalsPower,
        _ => data.ProfessionPower,
    });

    private void GeneratePowerContainers(Func<HeroPowerDisplayType, long> getPowerValue)
    {
        var config = Data.Single<HeroPowerDisplayConfig>();
        powerContainer.DestroyAllChildren();
        foreach (var type in Enum.GetValues<HeroPowerDisplayType>())
        {
            var look = config.powerDict[type];
            powerContainerPrefab.Instantiate(powerContainer).SetUp(look.icon, getPowerValue(type), look.maxPower, ST.Text(look.titleLocalizationKey));
        }
    }
}
