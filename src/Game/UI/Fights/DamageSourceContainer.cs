namespace Game;

/// <summary>A row of the damage details. Shows one source of damage.</summary>
public class DamageSourceContainer : Component
{
    public Label damageSourceText = null!;
    public Label totalDamageText = null!;
    public Label dpsText = null!;
    public Label hitsText = null!;
    public Label percentText = null!;
    public Image icon = null!;
    [NotAuthored] public string sourceKey = "";

    public void SetData(
        string damageSource, float totalDamage, float dps, Sprite? iconSprite, float percent, string sourceKey, int hits, string? iconFallbackString)
    {
        this.sourceKey = sourceKey;
        damageSourceText.Text = damageSource;
        totalDamageText.Text = ST.FormatNumber(totalDamage);
        dpsText.Text = ST.FormatNumber(dps);
        (hitsText.Text, percentText.Text) = (ST.FormatNumber(hits), percent.ToString(TextCulture.Current) + "%");
        if (iconSprite is not null)
            icon.Sprite = iconSprite;
        else if (iconFallbackString is not null)
            ST.UIManager.SetSpriteAsync(icon, iconFallbackString);
    }
}
