namespace Game;

/// <summary>Keeps its object on top, free of any parent.</summary>
public sealed partial class LastSiblingSetter : Component
{
    protected override void Frame()
    {
        Transform.SetParent(null);
        Transform.SetAsLastSibling();
    }
}
