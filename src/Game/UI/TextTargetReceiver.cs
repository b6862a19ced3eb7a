namespace Game;

/// <summary>Not used by the game: lets events in templates change a text.</summary>
public sealed class TextTargetReceiver : Component
{
    public Label? label;
    public WorldLabel? worldLabel;

    public void SetText(string val)
    {
        if (label is not null)
            label.Text = val;
        else
            worldLabel?.Text = val;
    }
}
