namespace Game;

/// <summary>The virtual cameras. Their objects in the scene have the same names.</summary>
public enum CameraState
{
    Default = 0,
    Win = 1,
    Lose = 2,
    Extra = 3,
    Menu = 4,
    Focus = 5,
}

public enum CameraShake
{
    Large = 0,
    Medium = 1,
    Small = 2,
    ExtraSmall = 3,
}
