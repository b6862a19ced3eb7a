namespace Game;

/// <summary>Extra shops.</summary>
[NotBuilt]
public partial class ExtraShopController : Component
{
}
