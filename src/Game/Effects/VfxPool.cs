using System.Numerics;

namespace Game;

/// <summary>
/// Shows the short effects of a fight, such as hits, shots and deaths. Their objects are reused, because a fight needs hundreds of them. An effect that only
/// consists of particle bursts needs a single object, which emits at each position. Other effects are shown again after they have ended, if all of their parts
/// can restart.
/// </summary>
public sealed class VfxPool : Component
{
    /// <summary>
    /// If this many effects start within <see cref="CrowdSeconds"/>, their particles last no longer than that. Otherwise they would hide the fight.
    /// </summary>
    private const int Crowd = 10;

    private const float CrowdSeconds = 0.33f;

    private readonly Queue<double> shownAt = new();
    private readonly Dictionary<SceneObject, Kind> kinds = [];
    private readonly List<(Kind Kind, Copy Copy, float End)> active = [];

    private sealed class Kind(SceneObject template)
    {
        public readonly SceneObject Template = template;
        public readonly Stack<Copy> Free = [];

        /// <summary>Whether the effect only consists of particles that are emitted immediately.</summary>
        public readonly bool IsBurst = template.GetAllInChildren<Component>().TrueForAll(IsPartOfBurst);

        /// <summary>Whether all parts of the effect start again each time they are shown.</summary>
        public readonly bool IsRepeatable = template.GetAllInChildren<Component>().TrueForAll(CanRestart);
    }

    private sealed record Copy(SceneObject Object, Vector3 Scale, List<ParticleSystem> Systems);

    /// <summary>Shows an effect and returns its transform. Don't store it, because the pool reuses it.</summary>
    public Transform Show(SceneObject template, Vector3 position, Quaternion rotation, float duration, float size)
    {
        if (!kinds.TryGetValue(template, out var kind))
        {
            // Templates of a game mode are destroyed together with it.
            foreach (var oldTemplate in kinds.Keys.Where(static key => !key.Alive()).ToList())
                kinds.Remove(oldTemplate);
            kinds[template] = kind = new(template);
        }
        var copy = Take(kind);
        var at = copy.Object.Transform;
        at.SetPose(position, rotation);
        at.LocalScale = copy.Scale * size;
        float maxLife = IsCrowded() ? CrowdSeconds : float.PositiveInfinity;
        foreach (var system in copy.Systems)
            system.MaxLife = system.Loop ? float.PositiveInfinity : maxLife;
        if (kind.IsBurst)
        {
            foreach (var system in copy.Systems)
                system.EmitBursts();
            kind.Free.Push(copy);
        }
        else if (kind.IsRepeatable)
        {
            copy.Object.Active = true;
            active.Add((kind, copy, (float)Time.Now + duration));
        }
        else
            copy.Object.Destroy(duration);
        return at;
    }

    private bool IsCrowded()
    {
        shownAt.Enqueue(Time.Now);
        while (Time.Now - shownAt.Peek() > CrowdSeconds)
            shownAt.Dequeue();
        return shownAt.Count >= Crowd;
    }

    protected override void Frame()
    {
        for (int i = active.Count - 1; i >= 0; i--)
        {
            var (kind, copy, end) = active[i];
            if (end > Time.Now && copy.Object.Alive())
                continue;
            active[i] = active[^1];
            active.RemoveAt(active.Count - 1);
            if (!copy.Object.Alive())
                continue;
            copy.Object.Active = false;
            kind.Free.Push(copy);
        }
    }

    private static Copy Take(Kind kind)
    {
        // Objects in the pool may have been destroyed by a change of scenes.
        while (kind.Free.TryPop(out var free))
            if (free.Object.Alive())
                return free;
        var created = kind.Template.Instantiate();
        var systems = created.GetAllInChildren<ParticleSystem>();
        if (kind.IsBurst)
            foreach (var system in systems)
                system.StopAndClear(withChildren: false);
        else if (kind.IsRepeatable)
            created.Active = false;
        return new(created, created.Transform.LocalScale, systems);
    }

    private static bool IsPartOfBurst(Component part) => part switch
    {
        ParticleSystem system => system is { Rate: { IsConstant: true, Min: 0 }, RateOverDistance: { IsConstant: true, Min: 0 }, Delay: 0, IsLocal: false }
            && system.Bursts.TrueForAll(static burst => burst is { time: 0, cycles: 1 }),
        _ => part is Engine.Transform or ParticleSystemSettingApplier,
    };

    private static bool CanRestart(Component part) => part is Engine.Transform or ParticleSystem or ParticleSystemSettingApplier or GroundShape
        or LineRenderer or MeshRenderer or TrailRenderer or PointLight
        or TimedEffect or StepsBack or ShowAfterTime or Spinning or DrawnLines or SlashArc or Crown or WarningMark or ElementStrike or ElementField;
}
