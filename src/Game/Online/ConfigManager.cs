namespace Game;

/// <summary>Values that are set from afar.</summary>
public partial class ConfigManager : Component
{
    protected override void Created() => RootManager.configManager = this;
}
