namespace Game;

/// <summary>The active talents of an actor.</summary>
public class QVTalents : Component
{
    [NotAuthored] public QVActor actor = null!;

    /// <summary>The active talents, in the order they were added.</summary>
    public readonly List<Talent> activeTalents = [];

    protected override void Created() => actor = Get<QVActor>()!;

    public void AddTalent(Talent talent, int level)
    {
        if (activeTalents.Contains(talent))
            return;
        activeTalents.Add(talent);
        talent.ApplyEffect(actor, level);
    }

    /// <summary>Not used by the game.</summary>
    public void RemoveTalent(Talent talent)
    {
        if (activeTalents.Remove(talent))
            talent.RemoveEffect();
    }

    public void ClearAllTalents()
    {
        foreach (var talent in activeTalents)
            talent.RemoveEffect();
        activeTalents.Clear();
    }

    /// <summary>Returns whether a talent is active. Abilities use this to check for talents that change them.</summary>
    public bool IsTalentExists(int talentId)
    {
        foreach (var talent in activeTalents)
            if (talent.data.id == talentId)
                return true;
        return false;
    }
}
