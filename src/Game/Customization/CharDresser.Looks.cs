namespace Game;

// Colors, and how worn parts change the shape of the hair and body.
public partial class CharDresser
{
    /// <summary>Colors for the material slots of the body model. Some apply only to one body type.</summary>
    private static readonly (int slot, ColorOptionType option, Func<Outfit, int> index, BodyType? only)[] bodyColors =
    [
        (1, ColorOptionType.Skin, static o => o.skinColorIndex, null),
        (0, ColorOptionType.Skin, static o => o.skinColorIndex, BodyType.Male),
        (8, ColorOptionType.Skin, static o => o.skinColorIndex, BodyType.Male),
        (2, ColorOptionType.Lip, static o => o.lipColorIndex, null),
        (4, ColorOptionType.Eye, static o => o.eyeColorIndex, null),
        (7, ColorOptionType.Underwear, static o => o.clothesColorIndex, null),
        (8, ColorOptionType.Underwear, static o => o.clothesColorIndex, BodyType.Female),
        (0, ColorOptionType.Blush, static o => o.blushColorIndex, BodyType.Female),
        (3, ColorOptionType.Hair, static o => o.hairColorIndex, null),
    ];

    /// <summary>Blend shapes of the hair and body that each part has changed. Stored so that they can be reset when the part is removed.</summary>
    [NotAuthored] public Dictionary<DressType, List<(BlendShapeAlterer target, int index)>> blendshapeKeysByPart = [];

    /// <summary>Applies the outfit's colors to the worn parts. Calls within the same frame are combined.</summary>
    private void ApplyColor(Outfit outfit)
    {
        this.OnceSoon(Apply);

        void Apply()
        {
            foreach (var (type, dressing) in activeDressings)
                foreach (var renderer in RenderersOf(dressing))
                    switch (type)
                    {
                        case DressType.Hair:
                            SetColor(renderer, ColorOptionType.Hair, outfit.hairColorIndex);
                            break;
                        case DressType.Beard:
                            SetColor(renderer, ColorOptionType.Beard, outfit.beardColorIndex);
                            break;
                        case DressType.Moustache:
                            SetColor(renderer, ColorOptionType.Moustache, outfit.mustacheColorIndex);
                            break;
                        case DressType.Body:
                            foreach (var (slot, option, index, only) in bodyColors)
                                if ((only is null || only == currentBodyType) && slot < renderer.SlotCount)
                                    renderer.SetMaterial(slot, db.GetColorMaterial(option, index(outfit)));
                            break;
                    }
        }
    }

    /// <summary>Applies a color to a part. White surfaces, such as ribbons and clasps, keep the colors that are stored in the mesh.</summary>
    private void SetColor(SkinnedRenderer renderer, ColorOptionType option, int index)
    {
        foreach (var surface in renderer.Surfaces)
            if (surface.Color != Color.White)
                renderer.SetMaterial(surface.Slot, db.GetColorMaterial(option, index));
    }

    /// <summary>
    /// Adjusts the hair and body to a worn part, for example to a helmet. For new hair, applies the changes of all worn parts again. Calls within the same
    /// frame are combined.
    /// </summary>
    public void ApplyBlendShapes(DressType target)
    {
        if (target == DressType.Hair)
        {
            foreach (var wornPart in blendshapeKeysByPart.Keys.ToArray())
                ApplyBlendShapes(wornPart);
            return;
        }
        if (costumeActive && IsArmor(target))
            return;
        this.OnceSoon(Apply, name: target.ToString());

        void Apply()
        {
            if (!activeDressings.TryGetValue(target, out var dressing))
                return;
            var changes = target switch
            {
                DressType.Head or DressType.Chest or DressType.Pants => db.armors.Values
                    .Select(set => set.GetValueOrDefault(DressTypeToSlot(target)))
                    .FirstOrDefault(option => ReferenceEquals(option?.prefabs, dressing.prefabs))?.blendShapeAlterers,
                DressType.Costume => db.costumes.Values.FirstOrDefault(option => ReferenceEquals(option.prefabs, dressing.prefabs))?.blendShapeAlterers,
                _ => null,
            };
            if (changes is not null)
                ApplyBlendShapeData(target, changes);
        }
    }

    private void ApplyBlendShapeData(
        DressType sourcePart, OrderedDictionary<BlendShapeAlterer, CharDresserDatabase.BlendShapeAltererDetails> blendShapeAlterers)
    {
        var changed = blendshapeKeysByPart[sourcePart] = [];
        foreach (var (target, details) in blendShapeAlterers)
            foreach (var renderer in TargetsOf(target))
                foreach (var (index, weight) in details.blendShapeKeyAndWeight)
                    if (index >= 0 && index < renderer.ShapeCount)
                    {
                        renderer.SetShape(index, weight);
                        changed.Add((target, index));
                    }
                    else
                        Log.Warning($"Invalid blendshape key {index} on {renderer.Name}");
    }

    private void ClearBlendShapesOf(DressType part)
    {
        if (!blendshapeKeysByPart.Remove(part, out var changed))
            return;
        foreach (var (target, index) in changed)
            foreach (var renderer in TargetsOf(target))
                renderer.SetShape(index, 0);
    }

    private IEnumerable<SkinnedRenderer> TargetsOf(BlendShapeAlterer target) =>
        activeDressings.TryGetValue(target == BlendShapeAlterer.Hair ? DressType.Hair : DressType.Body, out var dressing) ? RenderersOf(dressing) : [];
}
