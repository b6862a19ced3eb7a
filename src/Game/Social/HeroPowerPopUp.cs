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
