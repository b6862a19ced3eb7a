namespace Game;

/// <summary>A bar over an actor.</summary>
[NotBuilt]
public partial class GenericCastBar : Component;
