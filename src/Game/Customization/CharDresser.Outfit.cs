namespace Game;

public partial class CharDresser
{
    /// <summary>Applies the body type, hair, beard, costume and colors of an outfit.</summary>
    public async Task WearOutfit(Outfit outfit, bool ignoreCostume)
    {
        wearingOutfit = true;
        try
        {
            currentBodyType = outfit.bodyType;
            undressed.OrNull()?.DestroyNow();
            await WearDressItem(DressType.Body, db.body.prefabs);
            if (!this.Alive())
                return;
            var body = GetBodyRenderer();
            if (body is { Skeleton: { } bones, Data: { } build })
                bones.BuildAs(build);
            if (actor.Alive())
                actor.rendererComponent = body;
            bool hasBeard = currentBodyType == BodyType.Male;
            var costume = outfit.costume;
            await WearHair(outfit.hairId);
            await WearBeard(hasBeard ? outfit.beardId : -1);
            await WearMoustache(hasBeard ? outfit.moustaceId : -1);
            if (!ignoreCostume)
                await WearCostume(costume, wearLastEquipmentSet: false);
            if (this.Alive())
                ApplyColor(outfit);
        }
        finally
        {
            wearingOutfit = false;
        }
    }

    private Task WearHair(int hairIndex) => WearModel(DressType.Hair, db.hairs, hairIndex);

    private Task WearBeard(int beardIndex) => WearModel(DressType.Beard, db.beards, beardIndex);

    private Task WearMoustache(int moustacheIndex) => WearModel(DressType.Moustache, db.moustaches, moustacheIndex);

    /// <summary>Shows a model, or none if the index is negative. Does nothing if this body type doesn't have the model.</summary>
    private async Task WearModel(DressType type, OrderedDictionary<int, CharDresserDatabase.DressOption> models, int index)
    {
        if (index < 0)
            RemovePart(type);
        else if (models.TryGetValue(index, out var option))
        {
            await WearDressItem(type, option.prefabs);
            ApplyBlendShapes(type);
        }
    }

    /// <summary>Shows a costume, or removes it if it is <see cref="Costumes.None"/>.</summary>
    /// <param name="wearLastEquipmentSet">Whether to show the armor again if the costume is removed.</param>
    public async Task WearCostume(Costumes costume, bool wearLastEquipmentSet)
    {
        // An unknown costume must not hide the armor.
        costumeActive = db.costumes.TryGetValue(costume, out var option);
        if (option is null)
        {
            RemovePart(DressType.Costume);
            if (wearLastEquipmentSet)
                WearLastEquipmentSet();
            return;
        }
        foreach (var type in armor)
            RemovePart(type);
        await WearDressItem(DressType.Costume, option.prefabs);
        ApplyBlendShapes(DressType.Costume);
    }

    public void RemoveAllArmorAndCostume()
    {
        foreach (var type in armor)
            RemovePart(type);
        RemovePart(DressType.Costume);
    }

    /// <summary>Randomizes the hero's hair, beard and colors. Only works in the character editor.</summary>
    /// <param name="onDecide">Called when the outfit has its new values, before the character shows them.</param>
    public async Task RandomizeOutfit(Action? onDecide)
    {
        if (!dummy.Alive() || dummy.dummyType != UIDummyCharacter.DummyType.Customization)
            return;
        bool isMale = currentBodyType == BodyType.Male;
        int hairColors = Count(ColorOptionType.Hair);
        int hair = Rng.Whole(-1, db.hairs.Count - 1);
        int beard = isMale ? Rng.Whole(-1, db.beards.Count - 1) : -1;
        int moustache = isMale ? Rng.Whole(-1, db.moustaches.Count - 1) : -1;

        var outfit = ST.SaveManager.playerAccountData.outfitData;
        outfit.hairId = hair;
        outfit.hairColorIndex = Rng.Index(hairColors);
        if (beard >= 0)
            (outfit.beardId, outfit.beardColorIndex) = (beard, Rng.Index(hairColors));
        if (moustache >= 0)
            (outfit.moustaceId, outfit.mustacheColorIndex) = (moustache, Rng.Index(hairColors));
        outfit.skinColorIndex = Rng.Index(Count(ColorOptionType.Skin));
        outfit.lipColorIndex = Rng.Index(Count(ColorOptionType.Lip));
        outfit.eyeColorIndex = Rng.Index(Count(ColorOptionType.Eye));
        if (!isMale)
            outfit.blushColorIndex = Rng.Index(Count(ColorOptionType.Blush));
        outfit.clothesColorIndex = Rng.Index(Count(ColorOptionType.Underwear));
        onDecide?.Invoke();
        await WearOutfit(outfit, ignoreCostume: true);

        int Count(ColorOptionType option) => db.colorOptions[option].Count;
    }
}
