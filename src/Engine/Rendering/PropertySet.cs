using System.Numerics;

namespace Engine;

/// <summary>Properties by name, as materials have them. An unknown name is kept and readable, without effect on the looks.</summary>
public class PropertySet
{
    private static readonly Dictionary<string, int> ids = [];
    private readonly Dictionary<int, Entry> entries = [];
    private HashSet<string>? keywords;

    private record struct Entry(Vector4 Value, Texture? Texture, Vector4 Tiling);

    /// <summary>Counts up with every change.</summary>
    public int Version { get; private protected set; }

    public bool IsEmpty => entries.Count == 0;

    /// <summary>A number for a name, the same for the whole run; every operation takes either.</summary>
    public static int IdOf(string name)
    {
        lock (ids)
            return ids.TryGetValue(name, out int id) ? id : ids[name] = ids.Count;
    }

    public bool HasProperty(int id) => entries.ContainsKey(id);

    public bool HasProperty(string name) => HasProperty(IdOf(name));

    public float GetFloat(int id) => Find(id).Value.X;

    public float GetFloat(string name) => GetFloat(IdOf(name));

    public void SetFloat(int id, float value) => Set(id, new(value, 0, 0, 0));

    public void SetFloat(string name, float value) => SetFloat(IdOf(name), value);

    public int GetInt(int id) => (int)Find(id).Value.X;

    public int GetInt(string name) => GetInt(IdOf(name));

    public void SetInt(int id, int value) => SetFloat(id, value);

    public void SetInt(string name, int value) => SetFloat(name, value);

    public Color GetColor(int id) => Find(id).Value is var v ? new(v.X, v.Y, v.Z, v.W) : default;

    public Color GetColor(string name) => GetColor(IdOf(name));

    public void SetColor(int id, Color value) => Set(id, new(value.R, value.G, value.B, value.A));

    public void SetColor(string name, Color value) => SetColor(IdOf(name), value);

    public Vector4 GetVector(int id) => Find(id).Value;

    public Vector4 GetVector(string name) => GetVector(IdOf(name));

    public void SetVector(int id, Vector4 value) => Set(id, value);

    public void SetVector(string name, Vector4 value) => SetVector(IdOf(name), value);

    public Texture? GetTexture(string name) => Find(IdOf(name)).Texture;

    public void SetTexture(string name, Texture? texture)
    {
        int id = IdOf(name);
        entries[id] = Find(id) with { Texture = texture };
        Version++;
    }

    /// <summary>How often a texture repeats on both axes, and by how much it is shifted.</summary>
    public (Vector2 Tiling, Vector2 Offset) GetTiling(string name) => Find(IdOf(name)).Tiling is var t ? (new(t.X, t.Y), new(t.Z, t.W)) : default;

    public void SetTiling(string name, Vector2 tiling, Vector2 offset)
    {
        int id = IdOf(name);
        entries[id] = Find(id) with { Tiling = new(tiling, offset.X, offset.Y) };
        Version++;
    }

    public bool IsKeywordEnabled(string keyword) => keywords?.Contains(keyword) == true;

    public void EnableKeyword(string keyword)
    {
        (keywords ??= []).Add(keyword);
        Version++;
    }

    public void DisableKeyword(string keyword)
    {
        keywords?.Remove(keyword);
        Version++;
    }

    public void Clear()
    {
        entries.Clear();
        keywords = null;
        Version++;
    }

    /// <summary>What a property has before it is set.</summary>
    private protected virtual Vector4 DefaultOf(int id) => default;

    internal bool TryGet(int id, out Vector4 value)
    {
        bool found = entries.TryGetValue(id, out var entry);
        value = entry.Value;
        return found;
    }

    private protected void CopyFrom(PropertySet other)
    {
        foreach (var (id, entry) in other.entries)
            entries[id] = entry;
        keywords = other.keywords is null ? null : [.. other.keywords];
        Version++;
    }

    private Entry Find(int id) => entries.TryGetValue(id, out var entry) ? entry : new(DefaultOf(id), null, new(1, 1, 0, 0));

    private void Set(int id, Vector4 value)
    {
        if (entries.TryGetValue(id, out var before))
        {
            if (before.Value == value)
                return;
            entries[id] = before with { Value = value };
        }
        else
            entries[id] = new(value, null, new(1, 1, 0, 0));
        Version++;
    }
}
