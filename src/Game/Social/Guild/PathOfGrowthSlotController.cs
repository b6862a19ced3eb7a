namespace Game;

/// <summary>A guild level, which either unlocks a feature or gives stat bonuses.</summary>
public class PathOfGrowthSlotController : Component
{
    public Button button = null!;
    public Image icon = null!;
    public Image background = null!;
    public Label levelText = null!;
    public Sprite? specialBg;
    public Sprite? normalBg;
    public Color defaultColor = Color.White;
    public Color activeColor = Color.White;

    [NotAuthored] public int level;

    /// <summary>Whether the level unlocks a feature.</summary>
    [NotAuthored] public bool feature;

    public RectTransform Rect => (RectTransform)Transform;

    public void SetUp(GuildPathOfGrowthData.GuildFeaturePresentation data, bool isLocked, int newLevel) =>
        SetUp(isFeature: true, data.icon, isLocked, newLevel);

    public void SetUp(GuildPathOfGrowthData.GuildStatBonusPresentation data, bool isLocked, int newLevel) =>
        SetUp(isFeature: false, data.icon, isLocked, newLevel);

    private void SetUp(bool isFeature, Sprite picture, bool isLocked, int newLevel)
    {
        feature = isFeature;
        level = newLevel;
        icon.Sprite = picture;
        background.Sprite = isFeature ? specialBg : normalBg;
        levelText.Text = $"{newLevel}";
        Locked(isLocked);
    }

    public void Locked(bool isLocked)
    {
        icon.Grayscale = isLocked ? 1 : 0;
        background.Color = isLocked ? defaultColor : activeColor;
    }
}
