namespace Game;

/// <summary>Dresses a body and knows where its hands are.</summary>
[NotBuilt]
public partial class CharDresser : Component
{
    /// <summary>Weapons and tools hang there.</summary>
    [NotBuilt]
    public Transform GetHandTransform(Hand hand)
    {
        NotBuilt.Report();
        return Transform;
    }
}
