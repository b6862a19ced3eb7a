namespace Game;

/// <summary>Not used by the game: stores the fog color of a part of the story.</summary>
public sealed class Chapter : Component
{
    public Color fogColor = Color.White;
}
