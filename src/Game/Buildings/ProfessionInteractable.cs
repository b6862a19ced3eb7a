using System.Numerics;

namespace Game;

/// <summary>A resource node, such as a tree or a rock. It disappears once the hero has finished gathering from it.</summary>
public class ProfessionInteractable : Component, IMapPoi
{
    /// <summary>Tag of the colliders that make the hero start gathering.</summary>
    public const string Tag = "ProfessionInteractable";

    /// <summary>Seconds between the use of a node and its removal.</summary>
    protected const float RemovalDelay = 5;

    /// <summary>Parts that are visible only until the node is used up.</summary>
    public List<SceneObject> hidingParts = [];

    public List<Collider> colliders = [];

    [NotAuthored] public bool isUsed;

    /// <summary>Whether the node's first frame has begun. Before that, the hero can't gather from it.</summary>
    [NotAuthored] public bool isReady;

    /// <summary>Whether the game has already shown why the hero can't gather from the node.</summary>
    internal bool hasRefused;

    [NotAuthored] public ResourceNodeType nodeType;
    [NotAuthored] public ProfessionInteractSpawnPoint spawnPoint = null!;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    public ProfessionType Profession => spawnPoint.professionType;

    protected override void FirstFrame() => isReady = true;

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

    /// <summary>Called at each stroke of the hero's tool.</summary>
    public virtual void OnHit() { }

    public virtual void Used()
    {
        SetAvailable(false);
        ST.MapManager.OrNull()?.UnregisterPoi(this);
        Object.Destroy(RemovalDelay);
    }

    public virtual void Spawned()
    {
        SetAvailable(true);
        RegisterPoi();
    }

    private void SetAvailable(bool isAvailable)
    {
        isUsed = !isAvailable;
        foreach (var part in hidingParts)
            part.Active = isAvailable;
        foreach (var collider in colliders)
            collider.Enabled = isAvailable;
    }

    protected SceneObject? PlaceDesign() => GetDesignPrefab()?.Instantiate(Transform);

    /// <summary>Shows that the node was hit: it drops by <paramref name="depth"/> and moves back up.</summary>
    protected void Sink(Vector3 position, float depth, double seconds, Ease ease)
    {
        Tweens.Stop(Transform);
        Transform.Position = position - Vector3.UnitY * depth;
        Transform.TweenY(position.Y, seconds).Ease(ease);
    }

    protected static void RotateRandomly(Transform? design) => design?.LocalRotation = Rotations.FromEuler(0, Rng.Looks.NextSingle() * 360, 0);
}
