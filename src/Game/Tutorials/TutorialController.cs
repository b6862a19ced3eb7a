namespace Game;

/// <summary>Does nothing. <see cref="TutorialManager"/> runs the tutorials.</summary>
public class TutorialController : Component;
