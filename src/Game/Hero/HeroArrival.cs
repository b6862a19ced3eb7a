namespace Game;

/// <summary>Order in which callbacks run when the hero has spawned.</summary>
public enum HeroSpawnOrder
{
    /// <summary>Everything that makes the hero stronger, such as levels, buildings and perks.</summary>
    Strength,

    /// <summary>Objects in the world that react to the hero.</summary>
    World,

    /// <summary>Windows and other UI that show the hero and the results of the earlier steps.</summary>
    Screens,
}

/// <summary>
/// Runs callbacks when the hero has spawned with all his equipment. GameplayManager, the save and the masteries exist by then, so callbacks don't have to check
/// this.
/// </summary>
public static class HeroArrival
{
    private static readonly List<(Component Owner, HeroSpawnOrder Step, Action Callback)> waiting = [];

    /// <summary>
    /// Runs a callback when the hero has spawned, or immediately if he already has. The steps run in order, and the callbacks of a step in the order in which
    /// they were added. If the owner is inactive when the hero spawns, its callback is dropped. The owner can call this again when it becomes active.
    /// </summary>
    public static void WhenHeroIsHere(this Component owner, HeroSpawnOrder order, Action callback)
    {
        if (ST.GameplayManager.OrNull()?.IsHeroHere == true)
        {
            callback();
            return;
        }
        waiting.RemoveAll(w => w.Owner.IsDestroyed || w.Owner == owner && w.Callback == callback);
        waiting.Add((owner, order, callback));
    }

    internal static void NotifyAll()
    {
        var all = waiting.OrderBy(static w => w.Step).ToList();
        waiting.Clear();
        foreach (var (owner, _, callback) in all)
        {
            if (!owner.IsActiveAndEnabled)
                continue;
            try
            {
                callback();
            }
            catch (Exception e)
            {
                Log.Exception(e, owner);
            }
        }
    }
}
