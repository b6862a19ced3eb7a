namespace Game;

/// <summary>A window over everything with one line of text. The game's time stands still while it is there.</summary>
public partial class GenericBlockerIndependent : Component
{
    public Label text = null!;

    protected override void Frame() => Time.Scale = 0;

    // Also when it is destroyed.
    protected override void Deactivated() => Time.Scale = 1;
}
