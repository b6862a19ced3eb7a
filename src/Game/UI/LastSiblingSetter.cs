namespace Game;

/// <summary>Keeps its object in front of all others, without a parent.</summary>
public sealed partial class LastSiblingSetter : Component
{
    protected override void Frame()
    {
        Transform.SetParent(null);
        Transform.SetAsLastSibling();
    }
}
