namespace Game;

/// <summary>The side that an actor fights on.</summary>
public enum CharacterTeam
{
    Player = 0,
    PlayerAlly = 1,
    Enemy = 2,

    /// <summary>A character that is only displayed in a window.</summary>
    UIDummy = 3,
}

/// <summary>Types of damage over time.</summary>
public enum DecayingDamageType
{
    Bleed = 0,
    Poison = 1,
    Fire = 2,
}

/// <summary>Determines how a floating text looks and moves.</summary>
public enum FloatingTextType
{
    Normal = 0,
    Bleed = 1,
    Poison = 2,
    Fire = 3,
    PlayerGetHit = 4,
    Notification = 5,
    PlayerHealed = 6,
}

/// <summary>The hero's jumps. They differ in height and animation.</summary>
public enum JumpStyle
{
    None = 0,
    High = 1,
    Mid = 2,
    Short = 3,
    Roof = 4,
    Dive = 5,
    Free = 6,
}

public enum WaterType
{
    Water = 0,
    Lava = 1,
    ColdWater = 2,
}

/// <summary>How a <see cref="Targeter"/> chooses its targets.</summary>
public enum TargetingStyle
{
    Closest = 0,
}

/// <summary>How the smaller projectiles spread when a projectile splits.</summary>
public enum ScatterType
{
    Circular = 0,
}

/// <summary>Easing curves for projectiles. They are implemented in <see cref="ST.ApplyEasing"/>.</summary>
public enum ZavikEase
{
    Linear = 0,
    InSine = 1,
    OutSine = 2,
    InOutSine = 3,
    InQuad = 4,
    OutQuad = 5,
    InOutQuad = 6,
}

/// <summary>Animations that the hero's movement states can request.</summary>
public enum AnimationType
{
    Idle = 0,
    Run = 1,
    Death = 2,
    Dance = 3,
    Climb_2mt = 4,
    JumpMiddle = 5,
    Roll = 6,
    Slide = 7,
    JumpHigh = 8,
    JumpShort = 9,
    WallRunLeft = 10,
    WallRunRight = 11,
    ClimbLong = 12,
    ShortStep = 13,
    GroundSlide = 14,
    Failed = 15,
    Swim = 16,
    SwimIdle = 17,
    DiveWater = 18,
}
