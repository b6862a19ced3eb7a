using System.Numerics;

namespace Game;

/// <summary>Something that can be gathered: it stands there until somebody has worked on it long enough.</summary>
public partial class ProfessionInteractable : Component, IMapPoi
{
    /// <summary>The tag of colliders at which the hero begins to gather.</summary>
    public const string Tag = "ProfessionInteractable";

    protected const float Remains = 5;

    /// <summary>Seen while it is there.</summary>
    public List<SceneObject> hidingParts = [];

    public List<Collider> colliders = [];

    [NotAuthored] public bool isUsed;

    /// <summary>From its first frame on.</summary>
    [NotAuthored] public bool isReady;

    /// <summary>Has told the hero why he cannot work on it.</summary>
    internal bool hasRefused;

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
