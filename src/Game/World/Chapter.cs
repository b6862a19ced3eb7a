namespace Game;

/// <summary>Stores the fog color of a part of the story.</summary>
public sealed class Chapter : Component
{
    public Color fogColor = Color.White;
}
