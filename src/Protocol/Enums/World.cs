namespace Protocol;

/// <summary>What a shrine gives.</summary>
public enum ShrineType
{
    Power = 0,
    MasteryPoint = 1,
}
