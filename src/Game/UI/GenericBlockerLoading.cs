namespace Game;

/// <summary>A window that blocks everything while something loads.</summary>
[NotBuilt]
public partial class GenericBlockerLoading : Component;
