namespace Game;

/// <summary>Shows a guild's emblem: a background with an icon on it.</summary>
public class GuildEmblemController : Component
{
    public Image emblem = null!;
    public Image icon = null!;
    public Image? selectedBorder;
    public Button? button;

    protected override void Created() => button?.Click.Add(ClickEffect);

    public void SetEmblem(int emblemId) => emblem.Sprite = ST.UIManager.guildResourcesData.GetGuildEmblem(emblemId);

    public void SetIcon(int iconId) => icon.Sprite = ST.UIManager.guildResourcesData.GetGuildIcon(iconId);

    public void SetSelected(bool selected) => selectedBorder?.Object.Active = selected;

    public void SetOnClick(Action? onClick)
    {
        button?.Click.Clear();
        button?.Click.Add(() =>
        {
            onClick?.Invoke();
            ClickEffect();
        });
    }

    public void HideIcon() => icon.Object.Active = false;

    /// <summary>Makes the background invisible, but keeps its space.</summary>
    public void HideEmblem() => emblem.Color = Color.White.WithAlpha(0);

    public void ClickEffect() => Transform.ClickEffect(0.9f);
}
