namespace Game;

/// <summary>Creates colored spots where the drops of a particle system land.</summary>
public class SplatSpawner : Component
{
    public ParticleSystem part = null!;
    public SceneObject splatPrefab = null!;

    protected override void Created() => part.Collided += Splash;

    private void Splash(Hit hit)
    {
        var splat = splatPrefab.Instantiate(hit.Point, Rotations.Look(hit.Normal)).Get<SplatController>()!;
        splat.splatRenderer.Color = part.Color.Brightness(1.25f).WithAlpha(0);
        splat.splatRenderer.TweenAlpha(Rng.Between(0.75f, 1), 0.15);
    }
}
