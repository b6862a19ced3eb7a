namespace Game;

/// <summary>What worn items change about the talents: numbers by key. Each talent knows what its own mean.</summary>
public partial class TalentAbilities
{
    private readonly Dictionary<string, float[]> talentModifiers = [];

    /// <summary>The last array counts; they do not add up.</summary>
    public void AddTalentModifier(string key, float[] values) => talentModifiers[key] = values;

    public void RemoveTalentModifier(string key) => talentModifiers.Remove(key);

    public bool IsTalentModifierExists(string key) => talentModifiers.ContainsKey(key);

    /// <summary>0 without such a change.</summary>
    public float GetTalentModifierValue(string key, int index) => talentModifiers.TryGetValue(key, out var values) ? values[index] : 0;
}
