using System.Numerics;

namespace Game;

// What is worn: loading, replacing, removing.
public partial class CharDresser
{
    /// <summary>Particles of costumes are smaller in the menus.</summary>
    private const float MenuParticleSize = 0.7f;

    /// <summary>The key of the template that shows a plain model on the wearer's bones.</summary>
    private const string PlainPart = "DressPart";

    /// <summary>Something worn, and the option's own list that it was made from.</summary>
    public readonly record struct Dressing(List<(SceneObject instance, Loading<SceneObject> handle)> instances, List<TemplateReference> prefabs);

    [NotAuthored] public OrderedDictionary<DressType, Dressing> activeDressings = [];

    /// <summary>The load that is under way for each place. A newer one ends it, and so does taking off.</summary>
    [NotAuthored] public Dictionary<DressType, CancellationTokenSource> dressCancellations = [];

    /// <summary>Something is being loaded.</summary>
    public bool isBusy => dressCancellations.Count > 0;

    /// <summary>The renderer with the face; none before the first outfit.</summary>
    public SkinnedRenderer? GetBodyRenderer() =>
        activeDressings.TryGetValue(DressType.Body, out var body) && body.instances is [var (first, _), ..]
            ? first.OrNull()?.GetInChildren<SkinnedRenderer>()
            : null;

    /// <summary>Loads what an option consists of and wears it instead of what was worn there. What is worn already costs nothing.</summary>
    private async Task WearDressItem(DressType slot, List<TemplateReference> prefabs, Transform? instanceParent = null)
    {
        // Whoever has gone while he dressed leaves no clothes behind.
        if (!this.Alive() || costumeActive && IsArmor(slot))
            return;
        var parent = instanceParent.OrNull() ?? baseTransform.OrNull() ?? Transform;
        if (activeDressings.TryGetValue(slot, out var worn) && ReferenceEquals(worn.prefabs, prefabs))
            return;
        RemovePart(slot);
        var request = dressCancellations[slot] = new();
        var dressing = new Dressing([], prefabs);
        try
        {
            foreach (var reference in prefabs)
            {
                var handle = Load(reference, parent);
                var instance = await handle;
                if (request.IsCancellationRequested)
                {
                    handle.Release();
                    break;
                }
                if (instance is null)
                {
                    handle.Release();
                    Log.Error($"{slot}: \"{reference.Key}\" could not be loaded.");
                    continue;
                }
                dressing.instances.Add((instance, handle));
                FitIn(instance, reference, slot);
            }
        }
        finally
        {
            if (request.IsCancellationRequested)
                Release(dressing);
            else
            {
                dressCancellations.Remove(slot);
                activeDressings[slot] = dressing;
            }
            request.Dispose();
        }
    }

    private static Loading<SceneObject> Load(TemplateReference reference, Transform parent) =>
        Loader.Instance(Models.Exists(reference.Key) ? PlainPart : reference.Key, parent);

    private void FitIn(SceneObject instance, TemplateReference reference, DressType slot)
    {
        if (Models.Exists(reference.Key))
            instance.Get<SkinnedRenderer>()!.Model = reference.Key;
        if (uiDummy && !ignoreSetUiLayer)
        {
            instance.SetLayer(Layer.UI);
            foreach (var particles in instance.GetAllInChildren<ParticleSystem>())
            {
                particles.IsLocal = true;
                particles.Size = new(particles.Size.Min * MenuParticleSize, particles.Size.Max * MenuParticleSize);
            }
        }
        (instance.Transform.LocalPosition, instance.Transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        if (slot == DressType.Costume && instance.GetInChildren<CostumePartAssigner>() is { } loose)
            foreach (var (bone, part) in loose.objectToAttach)
                if (part.Alive())
                    part.SetParent(boneParents.GetValueOrDefault(bone) ?? SocketOr(Transform, bone.ToString()), keepWorldPose: false);
    }

    private void RemovePart(DressType part)
    {
        if (dressCancellations.Remove(part, out var request))
            request.Cancel();
        if (activeDressings.Remove(part, out var worn))
        {
            // Shapes are kept by the wearer's bones and would otherwise stay.
            foreach (var renderer in RenderersOf(worn))
                for (int i = 0; i < renderer.ShapeCount; i++)
                    renderer.SetShape(i, 0);
            Release(worn);
        }
        ClearBlendShapesOf(part);
    }

    private static void Release(Dressing dressing)
    {
        foreach (var (instance, handle) in dressing.instances)
        {
            handle.Release();
            instance.OrNull()?.DestroyNow();
        }
    }

    /// <summary>Ends all loads and takes everything off.</summary>
    public void ClearAll()
    {
        foreach (var request in dressCancellations.Values)
            request.Cancel();
        foreach (var worn in activeDressings.Values)
            Release(worn);
        dressCancellations.Clear();
        activeDressings.Clear();
        this.StopCall(updateUniqueTag);
    }

    private static IEnumerable<SkinnedRenderer> RenderersOf(Dressing dressing) =>
        dressing.instances.Select(static part => part.instance.OrNull()?.GetInChildren<SkinnedRenderer>()).OfType<SkinnedRenderer>();
}
