namespace Game;

public enum AuraType
{
    Buff = 0,
    Cooldown = 1,
}

/// <summary>Not used by the game: kinds of damage sources.</summary>
public enum DetailSourceType
{
    Talent = 0,
    Item = 1,
    RiftAbility = 2,
    Other = 3,
    Mount = 4,
    Jewel = 5,
}
