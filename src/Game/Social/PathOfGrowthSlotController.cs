namespace Game;

/// <summary>A level of the guild: what it opens, or how it strengthens its members.</summary>
public partial class PathOfGrowthSlotController : Component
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

    /// <summary>It opens something.</summary>
    [NotAuthored] public bool feature;

    public RectTransform Rect => (RectTransform)Transform;

    public void SetUp(GuildPathOfGrowthData.GuildFeaturePresentation shown, bool isLocked, int ofLevel) => SetUp(true, shown.icon, isLocked, ofLevel);

    public void SetUp(GuildPathOfGrowthData.GuildStatBonusPresentation shown, bool isLocked, int ofLevel) => SetUp(false, shown.icon, isLocked, ofLevel);

    private void SetUp(bool isFeature, Sprite picture, bool isLocked, int ofLevel)
    {
        (feature, level, icon.Sprite) = (isFeature, ofLevel, picture);
        background.Sprite = isFeature ? specialBg : normalBg;
        levelText.Text = $"{ofLevel}";
        Locked(isLocked);
    }

    public void Locked(bool isLocked)
    {
        icon.Grayscale = isLocked ? 1 : 0;
        background.Color = isLocked ? defaultColor : activeColor;
    }
}
