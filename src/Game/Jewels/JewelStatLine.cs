namespace Game;

/// <summary>A line with a bonus and the stars that the jewel needs for it.</summary>
public class JewelStatLine : Component
{
    public Label stars = null!;
    public Label line = null!;
}
