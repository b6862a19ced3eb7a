namespace Game;

/// <summary>A link in a mail.</summary>
public class MailLinkButton : Component
{
    public Button button = null!;
    public Image ground = null!;
    public Image icon = null!;
    public Label text = null!;

    public void SetData(MailLinkButtonData data)
    {
        text.Text = RichText.Literal(data.Text);
        ground.Color = ST.ColorFromHex(data.ColorHex);
        button.Click.Clear();
        button.Click.Add(() => Device.OpenAddress(data.Url));
        ST.UIManager.SetSpriteAsync(icon, data.SpriteKey ?? "MailIcon");
    }
}
