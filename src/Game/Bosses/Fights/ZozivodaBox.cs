using System.Numerics;

namespace Game;

/// <summary>A crate of coals that Zozivoda drops. It burns until wind puts it out, and then gives cover.</summary>
public class ZozivodaBox : Component
{
    private const double ShakeSeconds = 1;

    private static readonly int DetailMapImpact = Material.DetailId, RimEnabled = Material.RimId;
    private static readonly Vector3 shake = new(0.015f, 0.02f, 0.015f);

    public MeshRenderer meshRenderer = null!;
    public ParticleSystem fireVfx = null!;

    /// <summary>The part that shakes while the crate is burning.</summary>
    public Transform model = null!;

    [NotAuthored] public bool isBurning = true;

    protected override void Created() => Show();

    public void EnableBurnEffect() => Burn(true);

    public void DisableBurnEffect() => Burn(false);

    private void Burn(bool on)
    {
        if (isBurning == on)
            return;
        isBurning = on;
        Show();
    }

    private void Show()
    {
        var material = meshRenderer.OwnMaterial();
        material.SetFloat(DetailMapImpact, isBurning ? 1 : 0);
        material.SetFloat(RimEnabled, isBurning ? 1 : 0);
        Tweens.Stop(model);
        if (isBurning)
        {
            model.TweenShakeScale(shake, ShakeSeconds, fadesOut: false).Loops(-1);
            fireVfx.Play();
        }
        else
            fireVfx.StopEmitting();
    }
}
