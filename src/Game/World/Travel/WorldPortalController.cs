using System.Numerics;

namespace Game;

/// <summary>A portal to another place in this world, or to another world.</summary>
public class WorldPortalController : Component, IMapPoi
{
    /// <summary>All open portals in the current world.</summary>
    public static readonly List<WorldPortalController> open = [];

    /// <summary>Destination in this world. If it is null, <see cref="portalDestinationPosition"/> is used.</summary>
    public Transform? portalDestination;
    public bool isPortalBetweenWorlds;

    /// <summary>World number, from 1.</summary>
    public int portalDestinationWorldId;

    /// <summary>Destination in another world, or in this world if there is no <see cref="portalDestination"/>.</summary>
    public Vector3 portalDestinationPosition;

    /// <summary>Where the ride to the portal starts, or null if the hero can walk there.</summary>
    public Vector3? ride;
    public bool ignoreLoading;
    public bool shorterDelayAfterTp;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override List<WorldPortalController> ActiveList => open;

    protected override void FirstFrame()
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

    /// <summary>Returns the start of the ride to the portal, or null if there is none or the portal is closer.</summary>
    internal Vector3? RideFrom(Vector3 hero) =>
        ride is { } start && Vector3.Distance(hero, start) < Vector3.Distance(hero, Transform.Position) ? start : null;

    public string GetPoiUid() => "";

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Portal);

    public PoiStatus? GetPoiStatus() =>
        isPortalBetweenWorlds ? new(isDepleted: false, 0, ST.GameplayManager.regionController.GetLocalizedWorldName(portalDestinationWorldId)) : null;
}
