namespace Game;

/// <summary>The loading screen.</summary>
[NotBuilt]
public partial class LoadingController : Component;
