using System.Numerics;

namespace Game;

/// <summary>
/// Shows effects that are nothing but a burst: one copy of each is kept, moved to where it is needed, and emits there. A fight makes hundreds of them.
/// </summary>
public sealed class InstantVfx
{
    private readonly Dictionary<SceneObject, Kept?> known = [];

    private sealed record Kept(SceneObject Object, Vector3 Scale, ParticleSystem[] Systems);

    /// <summary>False for effects that live on: they need a copy of their own.</summary>
    public bool Show(SceneObject template, Vector3 place, Quaternion turn, float size)
    {
        if (!known.TryGetValue(template, out var kept) || kept is not null && !kept.Object.Alive())
            known[template] = kept = Keep(template);
        if (kept is null)
            return false;
        var at = kept.Object.Transform;
        at.SetPose(place, turn);
        at.LocalScale = kept.Scale * size;
        foreach (var system in kept.Systems)
            system.EmitBursts();
        return true;
    }

    private static Kept? Keep(SceneObject template)
    {
        if (!template.GetAllInChildren<Component>().TrueForAll(IsInstant))
            return null;
        var copy = template.Instantiate();
        var systems = copy.GetAllInChildren<ParticleSystem>();
        foreach (var system in systems)
            system.StopAndClear(withChildren: false);
        return new(copy, copy.Transform.LocalScale, [.. systems]);
    }

    private static bool IsInstant(Component part) => part switch
    {
        ParticleSystem system => system is { Rate: { IsConstant: true, Min: 0 }, RateOverDistance: { IsConstant: true, Min: 0 }, Delay: 0, IsLocal: false }
            && system.Bursts.TrueForAll(static burst => burst is { time: 0, cycles: 1 }),
        _ => part is ParticleSystemSettingApplier,
    };
}
