using System.Numerics;

namespace Game;

/// <summary>
/// Short effects of the fight: blows, shots, deaths. A fight shows hundreds of them, so none is made twice. What is nothing but a burst has one copy, which is
/// moved to where it is needed and emits there; of others those that have ended are shown again.
/// </summary>
public sealed class VfxPool : Component
{
    /// <summary>Where more than this many are shown within `CrowdSeconds`, each of them ends after that time: they would hide the fight.</summary>
    private const int Crowd = 10;

    private const float CrowdSeconds = 0.33f;

    private readonly Queue<double> shownAt = new();
    private readonly Dictionary<SceneObject, Kind> kinds = [];
    private readonly List<(Kind Kind, Copy Copy, float End)> shown = [];

    private sealed class Kind(SceneObject template)
    {
        public readonly SceneObject Template = template;
        public readonly Stack<Copy> Free = [];

        /// <summary>Only bursts that come at once.</summary>
        public readonly bool IsBurst = template.GetAllInChildren<Component>().TrueForAll(IsPartOfBurst);

        /// <summary>All parts begin anew when they are shown.</summary>
        public readonly bool IsRepeatable = template.GetAllInChildren<Component>().TrueForAll(BeginsAnew);
    }

    private sealed record Copy(SceneObject Object, Vector3 Scale, List<ParticleSystem> Systems);

    /// <summary>What is shown; it belongs to the pool.</summary>
    public Transform Show(SceneObject template, Vector3 place, Quaternion turn, float duration, float size)
    {
        if (!kinds.TryGetValue(template, out var kind))
        {
            // Templates of a mode go with it.
            foreach (var gone in kinds.Keys.Where(static known => !known.Alive()).ToList())
                kinds.Remove(gone);
            kinds[template] = kind = new(template);
        }
        var copy = Take(kind);
        var at = copy.Object.Transform;
        at.SetPose(place, turn);
        at.LocalScale = copy.Scale * size;
        float mostLife = IsCrowded() ? CrowdSeconds : float.PositiveInfinity;
        foreach (var system in copy.Systems)
            system.MostLife = system.Loop ? float.PositiveInfinity : mostLife;
        if (kind.IsBurst)
        {
            foreach (var system in copy.Systems)
                system.EmitBursts();
            kind.Free.Push(copy);
        }
        else if (kind.IsRepeatable)
        {
            copy.Object.Active = true;
            shown.Add((kind, copy, (float)Time.Now + duration));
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
        for (int i = shown.Count - 1; i >= 0; i--)
        {
            var (kind, copy, end) = shown[i];
            if (end > Time.Now && copy.Object.Alive())
                continue;
            shown[i] = shown[^1];
            shown.RemoveAt(shown.Count - 1);
            if (!copy.Object.Alive())
                continue;
            copy.Object.Active = false;
            kind.Free.Push(copy);
        }
    }

    private static Copy Take(Kind kind)
    {
        // A change of scenes takes them along.
        while (kind.Free.TryPop(out var free))
            if (free.Object.Alive())
                return free;
        var made = kind.Template.Instantiate();
        var systems = made.GetAllInChildren<ParticleSystem>();
        if (kind.IsBurst)
            foreach (var system in systems)
                system.StopAndClear(withChildren: false);
        else if (kind.IsRepeatable)
            made.Active = false;
        return new(made, made.Transform.LocalScale, systems);
    }

    private static bool IsPartOfBurst(Component part) => part switch
    {
        ParticleSystem system => system is { Rate: { IsConstant: true, Min: 0 }, RateOverDistance: { IsConstant: true, Min: 0 }, Delay: 0, IsLocal: false }
            && system.Bursts.TrueForAll(static burst => burst is { time: 0, cycles: 1 }),
        _ => part is Engine.Transform or ParticleSystemSettingApplier,
    };

    private static bool BeginsAnew(Component part) => part is Engine.Transform or ParticleSystem or ParticleSystemSettingApplier or GroundShape
        or LineRenderer or MeshRenderer or TrailRenderer or PointLight
        or TimedEffect or ShowAfterTime or Spinning or DrawnLines or SlashArc or Crown or WarningMark or ElementStrike or ElementField;
}
