namespace Game;

/// <summary>Marks the place of the tutorials among the hub's controllers.</summary>
public partial class TutorialController : Component;
