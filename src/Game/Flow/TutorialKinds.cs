namespace Game;

/// <summary>Where the text stands beside the cut-out.</summary>
public enum TextPlacement
{
    Above = 0,
    Below = 1,
    Left = 2,
    Right = 3,
}

/// <summary>What ends a step of a lesson, and what can be touched meanwhile.</summary>
public enum StepEnd
{
    /// <summary>A tap anywhere. It touches nothing else, unless it is the button that the step is about.</summary>
    Tap = 0,

    /// <summary>A tap anywhere. On the target it does there what it always does.</summary>
    TapThrough = 1,

    /// <summary>A tap on the target, which does there what it always does.</summary>
    TapOnTarget = 2,

    /// <summary>What the player does with the target: the game reports it by <see cref="TutorialManager.OnExternalActionTriggered"/>.</summary>
    Deed = 3,
}
