namespace Game;

/// <summary>The reaper's pet. What it does in a fight is still to come.</summary>
[NotBuilt]
public partial class Baron : QVPet
{
    /// <summary>How much stronger its aura makes the flesh monstrosity, in percent.</summary>
    public const float eternalAbominationBuffStatic = 75;
}
