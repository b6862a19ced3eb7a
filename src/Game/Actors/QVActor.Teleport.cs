using System.Numerics;

namespace Game;

public partial class QVActor
{
    private const double PuffSeconds = 2;
    private const float PuffHeight = 2;

    /// <summary>Teleports the actor to a position, which can be in another world. Does nothing if the actor was teleported a moment ago.</summary>
    /// <param name="worldIndex">World number, or null for the current world.</param>
    /// <param name="justTeleportDelay">How long portals ignore the actor, in seconds.</param>
    public void Teleport(
        Vector3 portalDestinationPosition, bool isWithLoading = true, bool isWithHeroicLanding = false, int? worldIndex = null, float justTeleportDelay = 3,
        float teleportOnCooldownDuration = 1.25f)
    {
        if (teleportOnCooldown)
            return;
        teleportOnCooldown = JustTeleported = true;
        this.CallAfter(() => teleportOnCooldown = false, teleportOnCooldownDuration);
        this.CallAfter(() => JustTeleported = false, justTeleportDelay);
        if (rb.Alive())
            rb.Velocity = Vector3.Zero;
        outOfPlay.Set(this, true);
        if (this is not PlayerController { team: CharacterTeam.Player } hero)
        {
            Move(portalDestinationPosition);
            outOfPlay.Set(this, false);
            return;
        }
        hero.SwitchState(hero.Standing);
        hero.cantMoveByInput = true;
        ST.UIManager.joyStick?.OnPointerUp();
        if (worldIndex is { } world && world != ST.GameplayManager.GetWorldLevel())
            TravelToWorld(hero, world, portalDestinationPosition);
        else if (isWithLoading)
        {
            ST.UIManager.Loading(() => Arrive(hero, portalDestinationPosition, isWithHeroicLanding));
            ST.AudioManager.PlaySound("Portal");
        }
        else
            Arrive(hero, portalDestinationPosition, isWithHeroicLanding);
    }

    private void TravelToWorld(PlayerController hero, int world, Vector3 destination)
    {
        var loading = ST.UIManager.Loading(
            invokeOnComplete: null, ST.Text("loading_world", "Discover <color=green>a vast world</color> as you embark on your adventure!"),
            ST.GameplayManager.GetWorldSceneName(world));
        loading.invokeOnComplete = () => CrossOver(hero, world, destination, loading).Forget();
        loading.isIndefinite = true;
        Run(loading.Started());
        ST.AudioManager.PlaySound("Portal");
    }

    /// <summary>
    /// Loads another world and moves the hero there. The change is only saved after his arrival. If the world can't be loaded, he returns to his old position,
    /// and the player gets a notification.
    /// </summary>
    private async Task CrossOver(PlayerController hero, int world, Vector3 destination, LoadingController loading)
    {
        var hub = ST.GameplayManager;
        int previousWorld = hub.GetWorldLevel();
        var previousPosition = Transform.Position;
        hub.SetWorldLevel(world);
        try
        {
            await ST.LoadSceneAsync(hub.GetWorldSceneName(), () => Step(destination));
            ST.SaveManager.SetPlayerLastCheckpoint(destination);
            ST.SaveManager.UpdatePlayerLastPositionKnown();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"World {world} can't be loaded");
            hub.SetWorldLevel(previousWorld);
            if (Scene.ActiveKey != hub.GetWorldSceneName())
                await ST.LoadSceneAsync(hub.GetWorldSceneName(), onLoaded: null);
            Step(previousPosition);
            ST.UIManager.AddNotification(ST.Text("world_closed"), NotificationType.System);
        }
        // The NPC who advertises special offers has disappeared with the previous scene.
        hub.UpdateShopBundleEligibility();

        void Step(Vector3 position)
        {
            loading.LoadingFinish();
            Move(position);
            End(hero, position, withLanding: true);
        }
    }

    private void Arrive(PlayerController hero, Vector3 destination, bool withLanding)
    {
        Move(destination);
        End(hero, destination, withLanding);
    }

    private void End(PlayerController hero, Vector3 destination, bool withLanding)
    {
        hero.cantMoveByInput = false;
        if (withLanding)
            Run(hero.HeroicLanding());
        else
            outOfPlay.Set(this, false);
        OnTeleport.Raise(destination);
    }

    /// <summary>Moves the actor and shows a puff of smoke at both positions.</summary>
    private void Move(Vector3 destination)
    {
        Puff(Transform.Position);
        if (rb.Alive())
            rb.Position = destination;
        Transform.Position = destination;
        Puff(destination);
    }

    private static void Puff(Vector3 position) =>
        ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", position + Vector3.UnitY * PuffHeight, Quaternion.Identity)?.Destroy(PuffSeconds);
}
