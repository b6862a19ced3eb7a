namespace Game;

/// <summary>Shows the hero's power and its sources.</summary>
public class HeroPowerPopUp : Component
{
    public Label currentPowerText = null!;
    public Label maxPowerText = null!;
    public HeroPowerDetailsDisplayer heroPowerDisplayer = null!;

    public void SetUp(int currentPower, int maxPower)
    {
        (currentPowerText.Text, maxPowerText.Text) = (ST.HeroPowerText(currentPower), ST.HeroPowerText(maxPower));
        heroPowerDisplayer.SetUp();
    }
}

/// <summary>Settings for displaying the sources of hero power.</summary>
[DataFolder("heropower")]
public sealed class HeroPowerDisplayConfig : DataAsset
{
    public OrderedDictionary<HeroPowerDisplayType, HeroPowerDisplaySetting> powerDict = [];
}

public sealed class HeroPowerDisplaySetting
{
    public Sprite? icon;
    public string titleLocalizationKey = "";

    /// <summary>Power at which the bar is full.</summary>
    public int maxPower;
}
