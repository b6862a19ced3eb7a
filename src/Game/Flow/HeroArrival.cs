namespace Game;

/// <summary>The order in which those who wait for the hero join him.</summary>
public enum HeroStep
{
    /// <summary>What makes him strong: levels, buildings, perks.</summary>
    Strength,

    /// <summary>Things of the world that look for him.</summary>
    World,

    /// <summary>What shows him and all of this.</summary>
    Screens,
}

/// <summary>
/// The one moment in which the hero is here: in the hub's first frame with him and all that he wears.
/// Hub, save and masteries are there by then, so whoever joins needs to check nothing.
/// </summary>
public static class HeroArrival
{
    private static readonly List<(Component Owner, HeroStep Step, Action Join)> waiting = [];

    /// <summary>
    /// Joins the hero in that moment, by step and then in the order of asking, or at once if it has passed.
    /// Who is inactive just then is left out; he may ask again when he becomes active.
    /// </summary>
    public static void WhenHeroIsHere(this Component owner, HeroStep step, Action join)
    {
        if (ST.GameplayManager.OrNull()?.IsHeroHere == true)
        {
            join();
            return;
        }
        waiting.RemoveAll(w => w.Owner.IsDestroyed || w.Owner == owner && w.Join == join);
        waiting.Add((owner, step, join));
    }

    internal static void Tell()
    {
        var all = waiting.OrderBy(static w => w.Step).ToList();
        waiting.Clear();
        foreach (var (owner, _, join) in all)
        {
            if (!owner.IsActiveAndEnabled)
                continue;
            try
            {
                join();
            }
            catch (Exception e)
            {
                Log.Exception(e, owner);
            }
        }
    }
}
