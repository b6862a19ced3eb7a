namespace Game;

/// <summary>How the heads-up display stands.</summary>
public enum UiMode
{
    /// <summary>Menus and the footer are shown.</summary>
    Menu = 0,

    /// <summary>Play: the footer has slid away.</summary>
    Game = 1,
}

/// <summary>The window's shape, by its longer side over its shorter one.</summary>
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

/// <summary>Where the target of a hint lives.</summary>
public enum TutorialTargetType
{
    /// <summary>A rectangle on the canvas with 3D models.</summary>
    RectTransformSSCamera = 0,

    /// <summary>A rectangle on the overlay canvas.</summary>
    RectTransformSSOverlay = 1,

    /// <summary>A thing of the world.</summary>
    TransformWorld = 2,
}

/// <summary>The pictures of one button style.</summary>
[Authored]
public sealed class ButtonPresentation
{
    public ButtonGenericTypes buttonType;
    public Sprite? defaultSprite;
    public Sprite? pressedSprite;
    public Sprite? disabledSprite;
}
