using System.Numerics;

namespace Game;

/// <summary>Labyrinth runs.</summary>
[NotBuilt]
public partial class LabyrinthController : Component
{
    /// <summary>The level being played, from 1.</summary>
    [NotAuthored] public int activeLabyrinthLevel;

    /// <summary>Where the hero enters the level.</summary>
    [NotAuthored, NotBuilt] public Vector3 playerStartPos;

    /// <summary>Revives used in this run.</summary>
    [NotAuthored] public int reviveCount;

    /// <summary>Leaves a run early.</summary>
    /// <param name="exitedCallback">Hears whether it was left.</param>
    [NotBuilt]
    public void ExitLabyrinth(Action<bool>? exitedCallback, bool exitingBecauseOfFailedLevel) => NotBuilt.Report();

    /// <summary>The portals of the loaded world.</summary>
    [NotAuthored] public readonly List<LabyrinthPortalController> activePortalsOnMap = [];

    /// <summary>A run was won, or swept.</summary>
    public event Action? OnLabyrinthCompleted;

    /// <summary>Counts a run that was swept.</summary>
    public void ExternalLabCompleteInvoke() => OnLabyrinthCompleted?.Invoke();

    /// <summary>More time for the run.</summary>
    [NotBuilt]
    public void AddToTime(float seconds) => NotBuilt.Report();

    /// <summary>The run may be left now.</summary>
    [NotAuthored] public bool canExit;
}

/// <summary>The way into the labyrinth.</summary>
[NotBuilt]
public partial class LabyrinthPortalController : Component;
