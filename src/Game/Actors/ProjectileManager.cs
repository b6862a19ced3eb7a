namespace Game;

/// <summary>Moves all projectiles and orbiting bodies in one loop.</summary>
public partial class ProjectileManager : Component
{
    protected override void Created() => RootManager.projectileManager = this;
}
