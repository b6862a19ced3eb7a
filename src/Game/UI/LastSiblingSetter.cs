namespace Game;

/// <summary>Moves its object to the top level of the scene, and keeps it in front of all others there.</summary>
public sealed class LastSiblingSetter : Component
{
    protected override void Frame()
    {
        Transform.SetParent(null);
        Transform.SetAsLastSibling();
    }
}
