namespace Game;

/// <summary>Group that a template belongs to. Currently has no effect.</summary>
public enum PrefabSource
{
    Generic = 0,
    UI = 1,
}

/// <summary>How the player gets a mount or costume.</summary>
public enum AcquisitionType
{
    Purchase = 0,
    Event = 1,
}

public enum ItemSource
{
    Shop = 0,
    Event = 1,
}

/// <summary>Not used by the game: progress that is reported to the developers.</summary>
public enum AnalyticsEventKeys
{
    EternalRiftProgression = 0,
    CharLevelProgression = 1,
}
