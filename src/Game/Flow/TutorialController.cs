namespace Game;

/// <summary>Has no functions of its own. <see cref="TutorialManager"/> runs the tutorials.</summary>
public partial class TutorialController : Component;
