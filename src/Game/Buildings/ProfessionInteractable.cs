using System.Numerics;

namespace Game;

/// <summary>Something that can be gathered: it stands there until somebody has worked on it long enough.</summary>
public partial class ProfessionInteractable : Component, IMapPoi
{
    /// <summary>Of the colliders at which the hero begins.</summary>
    public const string Tag = "ProfessionInteractable";

    protected const float Remains = 5;

    /// <summary>Seen while it is there.</summary>
    public List<SceneObject> hidingParts = [];

    public List<Collider> colliders = [];

    [NotAuthored] public bool isUsed;

    /// <summary>From its first frame on.</summary>
    [NotAuthored] public bool isReady;

    [NotAuthored] public ResourceNodeType nodeType;
    [NotAuthored] public ProfessionInteractSpawnPoint spawnPoint = null!;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    public ProfessionType Profession => spawnPoint.professionType;

    protected override void Started() => isReady = true;

    public string GetPoiUid() => spawnPoint.uniqueId;

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, Profession switch
    {
        ProfessionType.Mining => MapPoiType.MiningNode,
        ProfessionType.Logging => MapPoiType.LoggingNode,
        ProfessionType.Fishing => MapPoiType.FishingNode,
        ProfessionType.Prospecting => MapPoiType.ProspectingNode,
        var other => throw new ArgumentOutOfRangeException(nameof(Profession), other, null),
    });

    public PoiStatus? GetPoiStatus() => null;

    public SceneObject? GetDesignPrefab()
    {
        if (ProfessionController.professionDefinitionData.ResourceNodeDefinitions.TryGetValue(nodeType, out var definition))
            return Templates.Get(definition.designPrefab.Key);
        Log.Error($"No definition found for {nodeType}");
        return null;
    }

    /// <summary>At each stroke.</summary>
    public virtual void OnHit() { }

    public virtual void Used()
    {
        SetThere(false);
        ST.MapManager.OrNull()?.UnregisterPoi(this);
        Object.Destroy(Remains);
    }

    public virtual void Spawned()
    {
        SetThere(true);
        RegisterPoi();
    }

    private void SetThere(bool isThere)
    {
        isUsed = !isThere;
        foreach (var part in hidingParts)
            part.Active = isThere;
        foreach (var collider in colliders)
            collider.Enabled = isThere;
    }

    protected SceneObject? PlaceDesign() => GetDesignPrefab()?.Instantiate(Transform);

    /// <summary>Starts under its place and comes back up.</summary>
    protected void Sink(Vector3 place, float depth, double seconds, Ease ease)
    {
        Tweens.Stop(Transform);
        Transform.Position = place - Vector3.UnitY * depth;
        Transform.TweenY(place.Y, seconds).Ease(ease);
    }

    protected static void TurnAnyhow(Transform? thing) => thing?.LocalRotation = Rotations.FromEuler(0, Rng.Looks.NextSingle() * 360, 0);
}

/// <summary>Fish under the surface.</summary>
public sealed partial class FishingNode : ProfessionInteractable
{
    private const float Dip = 0.5f;

    [NotAuthored] public Vector3 originalPosition;
    [NotAuthored] public SceneObject? fishingNodeContent;

    protected override void Created() => originalPosition = Transform.Position;

    public override void Spawned()
    {
        base.Spawned();
        fishingNodeContent = PlaceDesign();
    }

    public override void OnHit() => Sink(originalPosition, Dip, 0.25, Ease.OutBounce);

    public override void Used()
    {
        base.Used();
        ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", Transform.Position)?.Destroy(2);
        ST.AudioManager.PlaySound("FishPull");
        fishingNodeContent.OrNull()?.Destroy();
    }
}

/// <summary>A rock that bursts.</summary>
public sealed partial class MiningNode : ProfessionInteractable
{
    private const float Dip = 0.5f, PieceLife = 4;

    [NotAuthored] public MiningNodeReferences? references;
    [NotAuthored] public Vector3 originalPosition;

    protected override void Created() => originalPosition = Transform.Position;

    public override void Spawned()
    {
        base.Spawned();
        references = PlaceDesign()?.Get<MiningNodeReferences>();
    }

    public override void OnHit() => Sink(originalPosition, Dip, 0.25, Ease.OutBounce);

    public override void Used()
    {
        base.Used();
        foreach (var part in references?.breakParts ?? [])
        {
            part.Active = true;
            part.Transform.SetParent(null);
            part.Layer = Layer.Default;
            var body = part.Add<Body>();
            (body.Drag, body.AngularDrag) = (1, 1);
            var hull = part.Add<HullCollider>();
            hull.Mesh = part.Get<MeshRenderer>()?.Mesh;
            // Nobody stumbles over them.
            hull.NeverMeets = LayerMask.Of(Layer.Player, Layer.Enemy);
            body.AddImpulse(Vector3.Normalize(Vector3.UnitY + Rng.OnSphere()) * Rng.Between(3, 6) + Vector3.UnitY * 2);
            part.Destroy(PieceLife);
        }
        ST.AudioManager.PlaySound("MiningBreak");
        references?.Object.Destroy();
    }
}

/// <summary>A tree that falls.</summary>
public sealed partial class LoggingNode : ProfessionInteractable
{
    private const double Growing = 0.5, Shrinking = 0.4;

    [NotAuthored] public Quaternion originalRotation;
    [NotAuthored] public LoggingNodeReferences? loggingNodeContent;

    public override void Spawned()
    {
        base.Spawned();
        loggingNodeContent = PlaceDesign()?.Get<LoggingNodeReferences>();
        if (loggingNodeContent is not { Transform: var tree } design)
            return;
        TurnAnyhow(tree);
        originalRotation = tree.Rotation;
        tree.TweenScale(tree.LocalScale, Growing).From(0.1f).OnEnd(() => design.hitVfx.Play());
    }

    public override void OnHit()
    {
        if (loggingNodeContent is not { Transform: var tree } design)
            return;
        design.hitVfx.Play();
        Tweens.Stop(tree);
        tree.Rotation = originalRotation;
        tree.TweenShakeRotation(new(7), 0.4, 10, 90, fadesOut: false).OnEnd(() => tree.Rotation = originalRotation);
    }

    public override void Used()
    {
        base.Used();
        ST.AudioManager.PlaySound("TreeFall");
        if (loggingNodeContent is not { } design)
            return;
        design.hitVfx.Play();
        design.destroyOnBreak.Destroy();
        design.glowVfx.OrNull()?.Destroy();
        var tree = design.addColliderPart;
        var trunk = tree.Add<CapsuleCollider>();
        (trunk.Radius, trunk.Height, trunk.Center) = (0.3f, 4, new(0, 2.1f, 0));
        trunk.NeverMeets = LayerMask.Of(Layer.Player, Layer.Enemy);
        var body = tree.Add<Body>();
        (body.Drag, body.AngularDrag, body.Interpolates) = (0.5f, 0.5f, true);
        body.AddImpulse(Vector3.Normalize(Vector3.UnitY + Rng.OnSphere()) * 2);
        // Before it goes with its node.
        tree.Transform.TweenScale(0, Shrinking).Delay(Remains - Shrinking).Ease(Ease.InBack);
    }
}

/// <summary>A vein of gems.</summary>
public sealed partial class ProspectingNode : ProfessionInteractable
{
    private const float Dip = 0.25f;

    [NotAuthored] public ProspectingNodeReferences? references;
    [NotAuthored] public Vector3 originalPosition;

    protected override void Created() => originalPosition = Transform.Position;

    public override void Spawned()
    {
        base.Spawned();
        references = PlaceDesign()?.Get<ProspectingNodeReferences>();
        TurnAnyhow(references?.Transform);
    }

    public override void OnHit()
    {
        Sink(originalPosition, Dip, 0.1, Ease.OutQuad);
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

/// <summary>What flies apart when a rock breaks: hidden until then.</summary>
public sealed partial class MiningNodeReferences : Component
{
    public List<SceneObject> breakParts = [];
}

public sealed partial class LoggingNodeReferences : Component
{
    /// <summary>What falls.</summary>
    public SceneObject addColliderPart = null!;

    /// <summary>What is gone at once.</summary>
    public SceneObject destroyOnBreak = null!;

    public ParticleSystem hitVfx = null!;
    public SceneObject? glowVfx;
}

public sealed partial class ProspectingNodeReferences : Component
{
    public ParticleSystem hitVfx = null!;
}
