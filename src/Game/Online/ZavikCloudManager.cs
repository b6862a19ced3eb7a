namespace Game;

/// <summary>Cloud functions, the first load of a save and gift codes.</summary>
public partial class ZavikCloudManager : Component
{
    protected override void Created() => RootManager.cloudManager = this;
}
