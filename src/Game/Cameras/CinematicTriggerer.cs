using System.Collections;

namespace Game;

/// <summary>
/// Starts a cinematic when the hero enters the trigger, if something is waiting for it (<see cref="CameraManager.IsCinematicAwaited"/>). Each cinematic is
/// shown only once.
/// </summary>
public class CinematicTriggerer : Component
{
    public string cinematicKey = "";
    [NotAuthored] public bool ready;

    protected override void FirstFrame() => Run(Begin());

    private IEnumerator Begin()
    {
        while (!ST.GameplayManager.Alive() || !ST.CameraManager.Alive() || ST.SaveManager.OrNull()?.playerWorldData?.cinematicsPlayed is null)
            yield return null;
        if (ST.SaveManager.playerWorldData.cinematicsPlayed.ContainsKey(cinematicKey))
            Object.Destroy();
        else
            ready = true;
    }

    protected override void TriggerEntered(Collider other)
    {
        if (!ready || !other.Object.IsHero() || !ST.GameplayManager.IsInGame() || !ST.CameraManager.IsCinematicAwaited)
            return;
        ready = false;
        if (ST.SaveManager.playerWorldData.cinematicsPlayed.TryAdd(cinematicKey, true))
            ST.CameraManager.TriggerCinematicEvent(cinematicKey);
        Object.Destroy();
    }
}
