namespace Game;

/// <summary>Numbers and words that rise over the fight.</summary>
public partial class FloatingTextManager : Component
{
    protected override void Created() => RootManager.floatingTextManager = this;
}
