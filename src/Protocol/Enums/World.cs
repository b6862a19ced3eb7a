namespace Protocol;

/// <summary>What a shrine gives.</summary>
public enum ShrineType
{
    Power = 0,
    MasteryPoint = 1,
}

/// <summary>The lands of a world.</summary>
public enum RegionId
{
    /// <summary>Also a place that no region holds.</summary>
    Other = 0,
    VerdantShores = 1,
    SearingDesert = 2,
    Gloomwood = 3,
    SerpentsSpine = 4,
    FrostbiteHollow = 5,
    HauntedDescent = 6,
    DelversDen = 7,
}
