using System.Numerics;

namespace Game;

/// <summary>
/// Something that runs away from the hero in a quest. It waits at the first place of the quest that he hasn't reached yet, and runs to the next one when he
/// comes.
/// <code>&lt;Runaway questId="19" home="-64 11 -49.5"/&gt;</code>
/// </summary>
public sealed class Runaway : Component
{
    private const float CheckInterval = 0.15f, HopHeight = 1.6f, Speed = 15;

    /// <summary>How many seconds the camera shows the runaway's home: before it runs there, and in total.</summary>
    private const float SecondsBeforeReturn = 1, HomeViewSeconds = 5.5f;

    /// <summary>Factor for the camera distance while the camera shows the home of the runaway.</summary>
    private const float HomeViewDistance = 1.6f;

    public int questId;

    /// <summary>The visible part of the runaway. Only shown while the hero has to find it.</summary>
    public SceneObject look = null!;

    /// <summary>Where the runaway goes from the last place, or null if it runs to the hero.</summary>
    public Vector3? home;

    private int place = -1;
    private float untilCheck;

    protected override void FirstFrame() => look.Active = false;

    protected override void Frame()
    {
        if ((untilCheck -= Time.Step) > 0 || ST.Hero is { IsDead: true })
            return;
        untilCheck = CheckInterval;
        var tasks = ST.QuestManager.OrNull()?.GetActiveQuestById(questId)?.objectives;
        int next = tasks?.FindIndex(static task => task.type == QuestObjectiveType.Locate && task.activeAmount < task.targetAmount) ?? -1;
        if (next == place)
            return;
        bool wasVisible = place >= 0;
        place = next;
        if (next < 0 && home is { } homePosition && ST.QuestManager.IsQuestObjectivesComplete(questId))
            ShowHome(homePosition);
        else if (next < 0)
            Hop(home ?? ST.GameplayManager.player.Transform.Position + Vector3.UnitY, () => look.Active = false);
        else if (tasks![next].targetPosition is var goal && wasVisible)
            Hop(goal.WithY(Terrain.HeightAt(goal)), then: null);
        else
        {
            Transform.Position = goal.WithY(Terrain.HeightAt(goal));
            look.Active = true;
        }
    }

    /// <summary>Makes the runaway run home while the camera shows its home. Otherwise the player wouldn't see that place, because it is too high.</summary>
    private void ShowHome(Vector3 position)
    {
        var cameraTarget = SceneObject.Create("Home", Transform.Parent);
        cameraTarget.Transform.Position = position;
        var camera = ST.CameraManager;
        camera.CinematicOn(cameraTarget.Transform, cameraTarget.Transform, withHighlight: false, pauseMusic: false, distance: HomeViewDistance);
        ST.GameplayManager.CallAfter(() => camera.CinematicOff(continueMusic: false), HomeViewSeconds);
        cameraTarget.Destroy(HomeViewSeconds + 1);
        this.CallAfter(() => Hop(position, () =>
        {
            look.Active = false;
            ST.AudioManager.PlaySound("FireMagicCast");
        }), SecondsBeforeReturn);
    }

    private void Hop(Vector3 goal, Action? then)
    {
        float distance = Vector3.Distance(Transform.Position, goal);
        if ((goal - Transform.Position).Flat() is var direction && direction != Vector3.Zero)
            Transform.Rotation = Rotations.Look(direction);
        Tweens.Stop(Transform);
        Transform.TweenJump(goal, HopHeight, Math.Max(distance / Speed, 0.4), Math.Max((int)(distance / 5), 1)).OnEnd(() => then?.Invoke());
    }
}
