namespace Game;

/// <summary>Does nothing. <see cref="TutorialManager"/> runs the tutorials.</summary>
public partial class TutorialController : Component;
