namespace Game;

/// <summary>The talents that are active on an actor.</summary>
public partial class QVTalents : Component
{
    [NotAuthored] public QVActor actor = null!;

    /// <summary>In the order in which they came.</summary>
    public readonly List<Talent> activeTalents = [];

    protected override void Created() => actor = Get<QVActor>()!;

    public void AddTalent(Talent talent, int level)
    {
        if (activeTalents.Contains(talent))
            return;
        activeTalents.Add(talent);
        talent.ApplyEffect(actor, level);
    }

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

    /// <summary>How abilities ask whether a talent that changes them is learned.</summary>
    public bool IsTalentExists(int talentId)
    {
        foreach (var talent in activeTalents)
            if (talent.data.id == talentId)
                return true;
        return false;
    }
}
