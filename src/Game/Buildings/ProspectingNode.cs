using System.Numerics;

namespace Game;

/// <summary>A gem vein that the hero can prospect.</summary>
public sealed class ProspectingNode : ProfessionInteractable
{
    private const float SinkDepth = 0.25f;

    [NotAuthored] public ProspectingNodeReferences? references;
    [NotAuthored] public Vector3 originalPosition;

    protected override void Created() => originalPosition = Transform.Position;

    public override void Spawned()
    {
        base.Spawned();
        references = PlaceDesign()?.Get<ProspectingNodeReferences>();
        RotateRandomly(references?.Transform);
    }

    public override void OnHit()
    {
        Sink(originalPosition, SinkDepth, 0.1, Ease.OutQuad);
        references?.hitVfx.Play();
    }

    public override void Used()
    {
        base.Used();
        ST.AudioManager.PlaySound("MiningBreak");
        if (references is not { } design)
            return;
        design.hitVfx.Play();
        design.hitVfx.Transform.SetParent(null);
        design.hitVfx.Object.Destroy(3);
        design.Object.Destroy();
    }
}

public sealed class ProspectingNodeReferences : Component
{
    public ParticleSystem hitVfx = null!;
}
