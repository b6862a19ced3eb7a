namespace Game;

/// <summary>An arena of the boss tower, with its positions, walls and platforms.</summary>
public class BossArenaReferences : Component
{
    /// <summary>Heights of lowered walls and platforms.</summary>
    private const float Below = -20, FarBelow = -30;

    public Transform playerStartPoint = null!;
    public Transform bossSpawnPoint = null!;
    public Transform defaultRewardPosition = null!;
    public Transform firstTimeRewardPosition = null!;
    public SceneObject anvilNpc = null!;
    public SceneObject endPortal = null!;
    public SceneObject victoryVfx = null!;
    public Transform entranceWall = null!;

    /// <summary>The platform on which the hero arrives.</summary>
    public Transform entrancePlatform = null!;
    public Transform exitPlatform = null!;
    public Transform bossCage = null!;

    /// <summary>An invisible wall. It keeps the hero out until the gate opens, and in once the fight has started.</summary>
    public SceneObject hiddenEntranceWall = null!;
    public TouchTriggerer openTheGateTrigger = null!;
    public TouchTriggerer closeTheEntranceTrigger = null!;

    /// <summary>Spikes in the arena, or null if it has none.</summary>
    public TrapController? trapController;

    private float wallHeight, exitHeight;

    protected override void Created() => (wallHeight, exitHeight) = (entranceWall.Position.Y, exitPlatform.Position.Y);

    public void SetStartingState()
    {
        hiddenEntranceWall.Active = openTheGateTrigger.Object.Active = true;
        closeTheEntranceTrigger.Object.Active = anvilNpc.Active = endPortal.Active = victoryVfx.Active = false;
        exitPlatform.Position = exitPlatform.Position with { Y = FarBelow };
    }

    public void OnPlayerOpenTheGate()
    {
        openTheGateTrigger.Object.Active = hiddenEntranceWall.Active = false;
        closeTheEntranceTrigger.Object.Active = true;
        Move(entranceWall, Below);
    }

    public void OnPlayerCloseTheEntrance()
    {
        closeTheEntranceTrigger.Object.Active = false;
        hiddenEntranceWall.Active = true;
        Move(entrancePlatform, Below);
        Move(entranceWall, wallHeight);
    }

    public void OpenTheCage()
    {
        Move(bossCage, Below);
        trapController.OrNull()?.StartTrap();
    }

    public void OnPlayerWin()
    {
        victoryVfx.Active = true;
        StopTraps();
    }

    public void StopTraps()
    {
        if (!trapController.Alive())
            return;
        trapController.StopTrap();
        trapController.Object.Active = false;
    }

    public void ShowAnvilNpc() => anvilNpc.Active = true;

    public void BringExit() => Move(exitPlatform, exitHeight).OnEnd(() => endPortal.Active = true);

    private static Tween Move(Transform part, float height) => part.TweenPosition(part.Position with { Y = height }, 1);
}
