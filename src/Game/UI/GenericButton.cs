namespace Game;

/// <summary>The standard button: plain, with a price, with a video, with a store price.</summary>
[NotBuilt]
public partial class GenericButton : Component
{
}
