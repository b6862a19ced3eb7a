namespace Game;

/// <summary>What the talents of an actor do.</summary>
[NotBuilt]
public partial class TalentAbilities : Component
{
    [NotAuthored] public QVActor owner = null!;
}
