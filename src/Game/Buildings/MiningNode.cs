using System.Numerics;

namespace Game;

/// <summary>A rock that the hero can mine.</summary>
public sealed class MiningNode : ProfessionInteractable
{
    private const float SinkDepth = 0.5f, PieceSeconds = 4, ShrinkSeconds = 0.4f;

    [NotAuthored] public MiningNodeReferences? references;
    [NotAuthored] public Vector3 originalPosition;

    protected override void Created() => originalPosition = Transform.Position;

    public override void Spawned()
    {
        base.Spawned();
        references = PlaceDesign()?.Get<MiningNodeReferences>();
    }

    public override void OnHit() => Sink(originalPosition, SinkDepth, 0.25, Ease.OutBounce);

    public override void Used()
    {
        base.Used();
        foreach (var part in references?.breakParts ?? [])
        {
            part.Active = true;
            part.Transform.SetParent(null);
            part.Layer = Layer.Default;
            var body = part.Add<Body>();
            body.Drag = 1;
            body.AngularDrag = 1;
            var hull = part.Add<HullCollider>();
            hull.Mesh = part.Get<MeshRenderer>()?.Mesh;
            // The pieces must not block the hero and his enemies.
            hull.NeverMeets = LayerMask.Of(Layer.Player, Layer.Enemy);
            body.AddImpulse(Vector3.Normalize(Vector3.UnitY + Rng.OnSphere()) * Rng.Between(3, 6) + Vector3.UnitY * 2);
            part.Transform.TweenScale(0, ShrinkSeconds).Delay(PieceSeconds - ShrinkSeconds).Ease(Ease.InBack);
            part.Destroy(PieceSeconds);
        }
        ST.AudioManager.PlaySound("MiningBreak");
        references?.Object.Destroy();
    }
}

/// <summary>The pieces that fly apart when the rock breaks. They are hidden until then.</summary>
public sealed class MiningNodeReferences : Component
{
    public List<SceneObject> breakParts = [];
}
