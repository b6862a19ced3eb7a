using System.Numerics;

namespace Game;

// Loading, replacing and removing parts.
public partial class CharDresser
{
    /// <summary>Factor for the size of particles in the UI.</summary>
    private const float MenuParticleSize = 0.7f;

    /// <summary>Key of the template for parts that consist only of a model.</summary>
    private const string ModelPartTemplate = "DressPart";

    /// <summary>A part that is currently shown. Its list of templates is the same object as in the database, which identifies the chosen option.</summary>
    public readonly record struct Dressing(List<(SceneObject instance, Loading<SceneObject> handle)> instances, List<TemplateReference> prefabs);

    [NotAuthored] public OrderedDictionary<DressType, Dressing> activeDressings = [];

    /// <summary>For each part that is being loaded, cancels loading if the part is replaced or removed in the meantime.</summary>
    [NotAuthored] public Dictionary<DressType, CancellationTokenSource> dressCancellations = [];

    /// <summary>Whether parts are being loaded.</summary>
    public bool isBusy => dressCancellations.Count > 0;

    /// <summary>Returns the renderer of the body, which includes the face, or null if no body has been loaded.</summary>
    public SkinnedRenderer? GetBodyRenderer() =>
        activeDressings.TryGetValue(DressType.Body, out var body) && body.instances is [var (first, _), ..]
            ? first.OrNull()?.GetInChildren<SkinnedRenderer>()
            : null;

    /// <summary>Loads a part and replaces the current one. Does nothing if it is already shown, or if it is armor and a costume hides it.</summary>
    private async Task WearDressItem(DressType slot, List<TemplateReference> prefabs, Transform? instanceParent = null)
    {
        // The character may have been destroyed while it was being dressed.
        if (!this.Alive() || costumeActive && IsArmor(slot))
            return;
        var parent = instanceParent.OrNull() ?? baseTransform.OrNull() ?? Transform;
        if (activeDressings.TryGetValue(slot, out var current) && ReferenceEquals(current.prefabs, prefabs))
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
                    Log.Error($"{slot}: The template \"{reference.Key}\" couldn't be loaded.");
                    continue;
                }
                dressing.instances.Add((instance, handle));
                Attach(instance, reference, slot);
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
        Loader.Instance(Models.Exists(reference.Key) ? ModelPartTemplate : reference.Key, parent);

    private void Attach(SceneObject instance, TemplateReference reference, DressType slot)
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
        instance.Transform.LocalPosition = Vector3.Zero;
        instance.Transform.LocalRotation = Quaternion.Identity;
        if (slot == DressType.Costume && instance.GetInChildren<CostumePartAssigner>() is { } assigner)
            foreach (var (bone, part) in assigner.objectToAttach)
                if (part.Alive())
                    part.SetParent(boneParents.GetValueOrDefault(bone) ?? SocketOr(Transform, bone.ToString()), keepWorldPose: false);
    }

    private void RemovePart(DressType part)
    {
        if (dressCancellations.Remove(part, out var request))
            request.Cancel();
        if (activeDressings.Remove(part, out var dressing))
        {
            // Reset the blend shapes. The skeleton stores their weights, so they would still apply after the part has been removed.
            foreach (var renderer in RenderersOf(dressing))
                for (int i = 0; i < renderer.ShapeCount; i++)
                    renderer.SetShape(i, 0);
            Release(dressing);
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

    /// <summary>Cancels all loading and removes all parts.</summary>
    public void ClearAll()
    {
        foreach (var request in dressCancellations.Values)
            request.Cancel();
        foreach (var dressing in activeDressings.Values)
            Release(dressing);
        dressCancellations.Clear();
        activeDressings.Clear();
        this.StopCall(updateUniqueTag);
    }

    private static IEnumerable<SkinnedRenderer> RenderersOf(Dressing dressing) =>
        dressing.instances.Select(static part => part.instance.OrNull()?.GetInChildren<SkinnedRenderer>()).OfType<SkinnedRenderer>();
}
