namespace Game;

/// <summary>Dresses a body and knows where its hands are.</summary>
[NotBuilt]
public partial class CharDresser : Component
{
    /// <summary>Weapons and tools hang there.</summary>
    public Transform GetHandTransform(Hand hand) =>
        GetInChildren<Skeleton>()?.SocketOf(hand == Hand.Left ? "LeftGrip" : "RightGrip")?.Transform ?? Transform;
}
