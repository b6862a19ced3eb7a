namespace Game;

/// <summary>The two states of the interface.</summary>
public enum UiMode
{
    /// <summary>The menus and the footer are shown.</summary>
    Menu = 0,

    /// <summary>The player is playing. The footer is hidden.</summary>
    Game = 1,
}

/// <summary>Aspect ratios of the game window, named after typical devices.</summary>
public enum ScreenType
{
    SixPointFive = 0,
    FivePointFive = 1,
    GoogleFlip = 2,
    Sony1V = 3,
}

/// <summary>Styles of the standard button.</summary>
public enum ButtonGenericTypes
{
    Positive = 0,
    Negative = 1,
    Neutral = 2,
    Yellow = 3,
    Blue = 4,
    Orange = 5,
    Default = 6,
}

/// <summary>Where the target of a bubble or a tutorial is.</summary>
public enum TutorialTargetType
{
    /// <summary>A rectangle on the canvas for 3D models.</summary>
    RectTransformSSCamera = 0,

    /// <summary>A rectangle on the overlay canvas.</summary>
    RectTransformSSOverlay = 1,

    /// <summary>An object in the world.</summary>
    TransformWorld = 2,
}

/// <summary>The images of a button style.</summary>
[Authored]
public sealed class ButtonPresentation
{
    public ButtonGenericTypes buttonType;
    public Sprite? defaultSprite;
    public Sprite? pressedSprite;
    public Sprite? disabledSprite;
}
