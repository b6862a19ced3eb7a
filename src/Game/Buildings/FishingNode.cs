using System.Numerics;

namespace Game;

/// <summary>A school of fish that the hero can catch.</summary>
public sealed class FishingNode : ProfessionInteractable
{
    private const float SinkDepth = 0.5f;

    [NotAuthored] public Vector3 originalPosition;
    [NotAuthored] public SceneObject? fishingNodeContent;

    protected override void Created() => originalPosition = Transform.Position;

    public override void Spawned()
    {
        base.Spawned();
        fishingNodeContent = PlaceDesign();
    }

    public override void OnHit() => Sink(originalPosition, SinkDepth, 0.25, Ease.OutBounce);

    public override void Used()
    {
        base.Used();
        ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", Transform.Position)?.Destroy(2);
        ST.AudioManager.PlaySound("FishPull");
        fishingNodeContent.OrNull()?.Destroy();
    }
}
