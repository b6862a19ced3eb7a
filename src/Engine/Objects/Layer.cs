namespace Engine;

/// <summary>Layers of scene objects. <see cref="LayerPairs"/> defines which of them collide.</summary>
public enum Layer : byte
{
    Default,
    Player,
    Enemy,
    Ground,
    Climbable,
    Obstacle,
    WorldWallLikeGate,
    Water,
    FallToDeath,
    OnlySelfAndPlayer,
    UI,
    RenderFront0,

    /// <summary>Hazards that harm the hero but not enemies.</summary>
    EnemyHazard,

    /// <summary>Hazards that harm enemies but not the hero.</summary>
    PlayerHazard,

    /// <summary>Trigger zones that only react to the hero.</summary>
    HeroZone,

    /// <summary>Shallow water that the hero can wade through. Actors that use the navigation grid stay out of it.</summary>
    Shallows,
}

/// <summary>A set of layers, used by physics queries and cameras.</summary>
public readonly record struct LayerMask(int Bits)
{
    public static readonly LayerMask All = new(-1);
    public static readonly LayerMask None = new(0);

    public static LayerMask Of(params ReadOnlySpan<Layer> layers)
    {
        int bits = 0;
        foreach (var layer in layers)
            bits |= 1 << (int)layer;
        return new(bits);
    }

    /// <summary>Returns the mask of the named layers. Logs a warning for unknown names and ignores them.</summary>
    public static LayerMask Named(params ReadOnlySpan<string> names)
    {
        int bits = 0;
        foreach (var name in names)
            if (Enum.TryParse<Layer>(name, out var layer))
                bits |= 1 << (int)layer;
            else
                Log.Warning($"There is no layer \"{name}\".");
        return new(bits);
    }

    public bool Has(Layer layer) => (Bits & 1 << (int)layer) != 0;

    public static LayerMask operator |(LayerMask a, LayerMask b) => new(a.Bits | b.Bits);

    public static LayerMask operator ~(LayerMask a) => new(~a.Bits);
}
