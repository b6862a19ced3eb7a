using System.Numerics;

namespace Game;

/// <summary>A gate to another place of this world, or to another world.</summary>
public partial class WorldPortalController : Component, IMapPoi
{
    /// <summary>In this world.</summary>
    public Transform? portalDestination;
    public bool isPortalBetweenWorlds;

    /// <summary>From 1.</summary>
    public int portalDestinationWorldId;

    /// <summary>Where no <see cref="portalDestination"/> says it.</summary>
    public Vector3 portalDestinationPosition;

    /// <summary>Where the ride to it begins, if nobody can walk there.</summary>
    public Vector3? ride;
    public bool ignoreLoading;
    public bool shorterDelayAfterTp;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void Started()
    {
        if (isPortalBetweenWorlds)
            RegisterPoi();
    }

    protected override void TriggerEntered(Collider other)
    {
        if (!other.Object.IsHero() || other.Get<QVActor>() is not { } actor || actor is PlayerController hero && hero.currentState == hero.Climbing)
            return;
        if (isPortalBetweenWorlds)
            actor.Teleport(portalDestinationPosition, worldIndex: portalDestinationWorldId);
        else if (portalDestination.Alive())
            actor.Teleport(portalDestination.Position);
        else if (shorterDelayAfterTp)
            actor.Teleport(portalDestinationPosition, !ignoreLoading, justTeleportDelay: 1.5f, teleportOnCooldownDuration: 0.5f);
        else
            actor.Teleport(portalDestinationPosition, !ignoreLoading);
    }

    /// <summary>Where to go first; none if he stands before it.</summary>
    internal Vector3? WayFrom(Vector3 hero) =>
        ride is { } start && Vector3.Distance(hero, start) < Vector3.Distance(hero, Transform.Position) ? start : null;

    public string GetPoiUid() => "";

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Portal);

    public PoiStatus? GetPoiStatus() =>
        isPortalBetweenWorlds ? new(false, 0, ST.GameplayManager.regionController.GetLocalizedWorldName(portalDestinationWorldId)) : null;
}
