using System.Numerics;

namespace Engine;

/// <summary>Properties that are accessed by name, like those of a material. An unknown property is stored, but has no visible effect.</summary>
public class PropertySet
{
    private static readonly Dictionary<string, int> ids = [];
    private readonly Dictionary<int, Vector4> values = [];

    /// <summary>Incremented with every change.</summary>
    public int Version { get; private protected set; }

    /// <summary>Returns the ID of a property name, which stays the same until the program ends. Access by ID is faster than by name.</summary>
    public static int IdOf(string name)
    {
        lock (ids)
            return ids.TryGetValue(name, out int id) ? id : ids[name] = ids.Count;
    }

    public float GetFloat(int id) => GetVector(id).X;

    public float GetFloat(string name) => GetFloat(IdOf(name));

    public void SetFloat(int id, float value) => SetVector(id, new(value, 0, 0, 0));

    public void SetFloat(string name, float value) => SetFloat(IdOf(name), value);

    public void SetInt(int id, int value) => SetFloat(id, value);

    public void SetInt(string name, int value) => SetFloat(name, value);

    public Color GetColor(int id) => GetVector(id) is var v ? new(v.X, v.Y, v.Z, v.W) : default;

    public void SetColor(int id, Color value) => SetVector(id, new(value.R, value.G, value.B, value.A));

    public Vector4 GetVector(int id) => values.TryGetValue(id, out var value) ? value : DefaultOf(id);

    public void SetVector(int id, Vector4 value)
    {
        if (values.TryGetValue(id, out var before) && before == value)
            return;
        values[id] = value;
        Version++;
    }

    /// <summary>Returns the value of a property that hasn't been set.</summary>
    private protected virtual Vector4 DefaultOf(int id) => default;

    private protected void CopyFrom(PropertySet other)
    {
        foreach (var (id, value) in other.values)
            values[id] = value;
        Version++;
    }
}
