namespace Game;

/// <summary>How far an altar is filled, as the save keeps it.</summary>
public partial class WorldAltarData
{
    public float contributedAshes;
}
