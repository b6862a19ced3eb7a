namespace Game;

/// <summary>A bonus, and the stars that it takes.</summary>
public partial class JewelStatLine : Component
{
    public Label stars = null!;
    public Label line = null!;
}
