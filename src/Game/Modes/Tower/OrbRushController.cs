namespace Game;

/// <summary>An orb that drifts toward the boss.</summary>
public class OrbRushController : Component
{
    public SceneObject healOrb = null!;
    public SceneObject darkOrb = null!;

    /// <summary>Visual effect on the hero when the orb strengthens him.</summary>
    public SceneObject buffVfx = null!;
    public TouchTriggerer touchTriggerer = null!;

    [NotAuthored] public bool isHealOrb;

    public void SetHealOrb() => Become(heals: true, 1);

    public void SetDarkOrb() => Become(heals: false, 2);

    private void Become(bool heals, float size)
    {
        isHealOrb = healOrb.Active = heals;
        darkOrb.Active = !heals;
        Transform.LocalScale = new(size);
    }
}
