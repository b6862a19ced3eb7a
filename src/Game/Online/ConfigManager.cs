namespace Game;

/// <summary>Values that are set from afar.</summary>
public partial class ConfigManager : Component
{
    protected override void Created() => RootManager.configManager = this;

    [NotBuilt]
    public float GetConfigFloat(string key)
    {
        NotBuilt.Report();
        return 0;
    }
}
