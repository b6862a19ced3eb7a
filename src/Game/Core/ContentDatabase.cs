namespace Game;

/// <summary>Authored content by id or member, and copies of templates by name.</summary>
public partial class ContentDatabase : Component
{
    protected override void Created() => RootManager.gameContent = this;
}
