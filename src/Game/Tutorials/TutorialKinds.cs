namespace Game;

/// <summary>Position of the text relative to the cut-out.</summary>
public enum TextPlacement
{
    Above = 0,
    Below = 1,
    Left = 2,
    Right = 3,
}

/// <summary>What ends a step of a tutorial, and what the player can click during the step.</summary>
public enum StepEnd
{
    /// <summary>A click anywhere. It has no other effect, unless it hits the button that the step is about.</summary>
    Tap = 0,

    /// <summary>A click anywhere. If it hits the target, the target reacts as usual.</summary>
    TapThrough = 1,

    /// <summary>A click on the target, which reacts as usual.</summary>
    TapOnTarget = 2,

    /// <summary>An action of the player. The game reports it with <see cref="TutorialManager.OnExternalActionTriggered"/>.</summary>
    Action = 3,
}
