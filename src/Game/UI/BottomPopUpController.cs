namespace Game;

/// <summary>The prompt that slides up when the hero walks up to something.</summary>
[NotBuilt]
public partial class BottomPopUpController : Component;
