using System.Numerics;

namespace Game;

/// <summary>
/// What a quest looks for: it waits at the first of the quest's places that the hero has not reached, and makes off to the next when he comes.
/// <code>&lt;Runaway questId="19" home="-64 11 -49.5"/&gt;</code>
/// </summary>
public sealed class Runaway : Component
{
    private const float LooksEvery = 0.15f, HopHeight = 1.6f, UnitsASecond = 15;

    /// <summary>Seconds for a look at its home: before it comes there, and in all.</summary>
    private const float HomeIsSeen = 1, HomeIsShown = 5.5f;

    /// <summary>Times the usual distance of such a look.</summary>
    private const float HomeDistance = 1.6f;

    public int questId;

    /// <summary>Shown while it is out.</summary>
    public SceneObject look = null!;

    /// <summary>Where it goes from the last place; otherwise the hero has it.</summary>
    public Vector3? home;

    private int place = -1;
    private float untilLook;

    protected override void Started() => look.Active = false;

    protected override void Frame()
    {
        if ((untilLook -= Time.Step) > 0)
            return;
        untilLook = LooksEvery;
        var tasks = ST.QuestManager.OrNull()?.GetActiveQuestById(questId)?.objectives;
        int next = tasks?.FindIndex(static task => task.type == QuestObjectiveType.Locate && task.activeAmount < task.targetAmount) ?? -1;
        if (next == place)
            return;
        bool isOut = place >= 0;
        place = next;
        if (next < 0 && home is { } lamp && ST.QuestManager.IsQuestObjectivesComplete(questId))
            ShowHome(lamp);
        else if (next < 0)
            Hop(home ?? ST.GameplayManager.player.Transform.Position + Vector3.UnitY, () => look.Active = false);
        else if (tasks![next].targetPosition is var goal && isOut)
            Hop(goal.WithY(Terrain.HeightAt(goal)), null);
        else
        {
            Transform.Position = goal.WithY(Terrain.HeightAt(goal));
            look.Active = true;
        }
    }

    /// <summary>It lies above what the hero's camera shows.</summary>
    private void ShowHome(Vector3 place)
    {
        var seen = SceneObject.Create("Home", Transform.Parent);
        seen.Transform.Position = place;
        var camera = ST.CameraManager;
        camera.CinematicOn(seen.Transform, seen.Transform, withHighlight: false, pauseMusic: false, distance: HomeDistance);
        ST.GameplayManager.CallAfter(() => camera.CinematicOff(false), HomeIsShown);
        seen.Destroy(HomeIsShown + 1);
        this.CallAfter(() => Hop(place, () =>
        {
            look.Active = false;
            ST.AudioManager.PlaySound("FireMagicCast");
        }), HomeIsSeen);
    }

    private void Hop(Vector3 goal, Action? then)
    {
        float way = Vector3.Distance(Transform.Position, goal);
        if ((goal - Transform.Position).Flat() is var direction && direction != Vector3.Zero)
            Transform.Rotation = Rotations.Look(direction);
        Tweens.Stop(Transform);
        Transform.TweenJump(goal, HopHeight, Math.Max(way / UnitsASecond, 0.4), Math.Max((int)(way / 5), 1)).OnEnd(() => then?.Invoke());
    }
}
