namespace Game;

/// <summary>Shows a text on a label in the player's language.</summary>
public sealed class Sign : Component
{
    public string key = "";
    public WorldLabel label = null!;

    protected override void FirstFrame()
    {
        Show();
        StringTables.LanguageChanged += Show;
    }

    private void Show() => label.Text = ST.Text(key);
}
