using System.Numerics;

namespace Game;

public partial class QVActor
{
    private const double PuffLife = 2;
    private const float PuffHeight = 2;

    /// <summary>Moves the actor to a place, in another world if asked. One that has just been moved stays where it is.</summary>
    /// <param name="worldIndex">None: the present world.</param>
    /// <param name="justTeleportDelay">Seconds for which portals leave the actor alone.</param>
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
        isDisabled = true;
        if (this is not PlayerController { team: CharacterTeam.Player } hero)
        {
            Move(portalDestinationPosition);
            isDisabled = false;
            return;
        }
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
        string scene = ST.GameplayManager.GetWorldSceneName(world);
        var loading = ST.UIManager.Loading(null, ST.GetLocalizedString(
            LocalizationTable.Generic, "loading_world", "Discover <color=green>a vast world</color> as you embark on your adventure!"));
        ST.SaveManager.SetPlayerLastCheckpoint(destination);
        ST.GameplayManager.SetWorldLevel(world);
        loading.invokeOnComplete = () => _ = ST.LoadSceneAsync(scene, () =>
        {
            loading.LoadingFinish();
            Move(destination);
            ST.SaveManager.UpdatePlayerLastPositionKnown();
            End(hero, destination, true);
        });
        loading.isIndefinite = true;
        Run(loading.Started());
        ST.AudioManager.PlaySound("Portal");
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
            isDisabled = false;
        OnTeleport?.Invoke(destination);
    }

    /// <summary>With a puff at either end.</summary>
    private void Move(Vector3 destination)
    {
        Puff(Transform.Position);
        if (rb.Alive())
            rb.Position = destination;
        Transform.Position = destination;
        Puff(destination);
    }

    private static void Puff(Vector3 place) =>
        ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", place + Vector3.UnitY * PuffHeight, Quaternion.Identity)?.Destroy(PuffLife);
}
