namespace Engine;

/// <summary>The named layers. What meets what stands in the physics module's table.</summary>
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

    /// <summary>Hazards that harm the hero's side.</summary>
    EnemyHazard,

    /// <summary>Hazards that harm enemies.</summary>
    PlayerHazard,

    /// <summary>Trigger zones that only the hero meets.</summary>
    HeroZone,

    /// <summary>Zones in water through which only the hero wades: whoever finds his way by the grid stays on the shore.</summary>
    Shallows,
}

/// <summary>A set of layers, for casts and cameras.</summary>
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

    /// <summary>The mask of layers given by name; an unknown name is left out with a warning.</summary>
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
