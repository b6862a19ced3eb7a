namespace Game;

/// <summary>Not used by the game: moves its object to the top level of the scene, and keeps it in front of all others there.</summary>
public sealed class LastSiblingSetter : Component
{
    protected override void Frame()
    {
        Transform.SetParent(null);
        Transform.SetAsLastSibling();
    }
}
