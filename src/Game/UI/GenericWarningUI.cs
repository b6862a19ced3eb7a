namespace Game;

/// <summary>A short warning that removes itself.</summary>
[NotBuilt]
public partial class GenericWarningUI : Component;
