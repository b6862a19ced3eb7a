using Protocol;

namespace Game;

/// <summary>Where the hero's power comes from.</summary>
public partial class HeroPowerPopUp : Component
{
    public Label currentPowerText = null!;
    public Label maxPowerText = null!;
    public HeroPowerDetailsDisplayer heroPowerDisplayer = null!;

    public void SetUp(int currentPower, int maxPower)
    {
        (currentPowerText.Text, maxPowerText.Text) = (Describe(currentPower), Describe(maxPower));
        heroPowerDisplayer.SetUp();
    }

    internal static string Describe(long power) => $"<sprite name=\"heroPower\"> {power:N0}";
}

/// <summary>How each part of the hero's power is shown.</summary>
[DataFolder("heropower")]
public sealed class HeroPowerDisplayConfig : DataAsset
{
    public OrderedDictionary<HeroPowerDisplayType, HeroPowerDisplaySetting> powerDict = [];
}

public sealed class HeroPowerDisplaySetting
{
    public Sprite? icon;
    public string titleLocalizationKey = "";

    /// <summary>Fills the bar.</summary>
    public int maxPower;
}

/// <summary>The eight parts of hero power as bars: the player's own, or somebody else's.</summary>
public partial class HeroPowerDetailsDisplayer : Component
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
        foreach (var type in Enum.GetValues<HeroPowerDisplayType>())
        {
            var look = config.powerDict[type];
            powerContainerPrefab.Instantiate(powerContainer).SetUp(look.icon, getPowerValue(type), look.maxPower, ST.Text(look.titleLocalizationKey));
        }
    }
}

/// <summary>One part of the power.</summary>
public partial class HeroPowerContainer : Component
{
    private const float Faint = 0.35f;
    public Image icon = null!;
    public Image sliderFill = null!;
    public Label heroPower = null!;
    public Label title = null!;
    public CanvasGroup canvasGroup = null!;
    public Color lowColor = Color.White;
    public Color midColor = Color.White;
    public Color highColor = Color.White;

    public void SetUp(Sprite? setIcon, long currentValue, int maxValue, string setTitle)
    {
        canvasGroup.Alpha = currentValue == 0 ? Faint : 1;
        (icon.Sprite, heroPower.Text, title.Text) = (setIcon, HeroPowerPopUp.Describe(currentValue), setTitle);
        float share = maxValue < 1 ? 0 : (float)currentValue / maxValue;
        sliderFill.FillAmount = share;
        sliderFill.Color = ColorAt(share);
    }

    internal Color ColorAt(float share) =>
        share <= 0.5f ? Color.Lerp(lowColor, midColor, Maths.Clamp01(2 * share)) : Color.Lerp(midColor, highColor, Maths.Clamp01(2 * (share - 0.5f)));
}
