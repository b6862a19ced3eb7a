namespace Game;

/// <summary>What a run collected.</summary>
[NotBuilt]
public partial class CollectionRecorder : Component
{
}
