namespace Game;

/// <summary>Data for the interface: colors that show the state of talents.</summary>
[DataFolder("looks/ui")]
public class UIRelatedDataConfig : DataAsset
{
    /// <summary>For talents that have points, but can't get more at the moment.</summary>
    public Color TALENT_UI_COLOR_UPGRADED_BUT_NOTFULL = new(0.85f, 1, 1);

    public Color TALENT_UI_COLOR_DEFAULT = new(0.35f, 0.4f, 0.42f);
    public Color TALENT_UI_COLOR_CAN_BE_UPGRADED = new(0.55f, 1, 0.65f);
    public Color TALENT_UI_COLOR_FULLY_UPGRADED = new(1, 0.75f, 0.5f);
    public Color TALENT_UI_COLOR_ERROR = new(1, 0.5f, 0.5f);
}
