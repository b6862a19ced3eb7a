namespace Game;

/// <summary>Where a template key is looked up.</summary>
public enum PrefabSource
{
    Generic = 0,
    UI = 1,
}

/// <summary>How a mount or costume is won.</summary>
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

/// <summary>Steps that the maker counts.</summary>
public enum AnalyticsEventKeys
{
    EternalRiftProgression = 0,
    CharLevelProgression = 1,
}
