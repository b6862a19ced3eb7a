namespace Game;

// Talent modifiers are values from equipped items that change talents. Their meaning depends on the talent.
public partial class TalentAbilities
{
    private readonly Dictionary<string, float[]> talentModifiers = [];

    /// <summary>Sets the values of a modifier. They replace existing ones instead of being added to them.</summary>
    public void AddTalentModifier(string key, float[] values) => talentModifiers[key] = values;

    public void RemoveTalentModifier(string key) => talentModifiers.Remove(key);

    public bool IsTalentModifierExists(string key) => talentModifiers.ContainsKey(key);

    /// <summary>Returns a value of a modifier, or 0 if no equipped item grants this modifier.</summary>
    public float GetTalentModifierValue(string key, int index) => talentModifiers.TryGetValue(key, out var values) ? values[index] : 0;
}
