namespace Game;

/// <summary>One level of a color's perk.</summary>
public class SpecialityLineController : Component
{
    public OrderedDictionary<SkillTreeNodeType, IconSetup> nodeTypeIcons = [];

    /// <summary>Images that are tinted with the color.</summary>
    public List<Image> iconsForColor = [];
    public Image iconForSprite = null!;
    public Label text = null!;
    public Color unlockedColor = Color.White;
    public Color lockedColor = new(1, 0.8f, 0.6f);

    public void Setup(SkillTreeNodeType type, int reqUnlockPoint, int specialityLevel, bool isUnlocked)
    {
        if (!nodeTypeIcons.TryGetValue(type, out var look))
            return;
        foreach (var image in iconsForColor)
            image.Color = look.color;
        iconForSprite.Sprite = look.icon;
        text.Color = isUnlocked ? unlockedColor : lockedColor;
        string description = ST.GameplayManager.pathOfAscensionController.GetAbilityTextForSpecialityLevelAndColor(type, specialityLevel);
        text.Text = isUnlocked ? description : $"{ST.Text(look.unlock_key, reqUnlockPoint)}<br><br>{NodeTooltipView.WithoutGreen(description)}";
    }

    /// <summary>Icon and color for the perks of one color, and the key of the text shown while a perk is locked.</summary>
    [Authored]
    public sealed class IconSetup
    {
        public Sprite? icon;
        public Color color = Color.White;
        public string unlock_key = "";
    }
}
