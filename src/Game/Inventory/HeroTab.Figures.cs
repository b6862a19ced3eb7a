namespace Game;

// The 3D models of the pets, and the costumes.
public partial class HeroTab
{
    public void UpdatePets()
    {
        ShowPet(EquipmentSlot.Follower1, charContainers.follower1Container, ref activeLeftPet, ref activeLeftPetName);
        ShowPet(EquipmentSlot.Follower2, charContainers.follower2Container, ref activeRightPet, ref activeRightPetName);
    }

    private void ShowPet(EquipmentSlot slot, Transform stand, ref SceneObject? pet, ref string name)
    {
        if (equipmentSlotsOnUi[slot].itemData is not { } item)
            RemovePet(ref pet, ref name);
        else if (item.itemInstance?.FirstOrDefault() is QVPet { data: { petPrefab: { } template } look } && template.Name != name)
        {
            RemovePet(ref pet, ref name);
            pet = PetFigure.Create(look, stand);
            name = pet.Name;
        }
        // Hide the stand if there is no pet on it. The stand's own model is always one of its children.
        stand.Object.Active = stand.Children.Count(static child => !child.Object.IsBeingDestroyed) > 1;
    }

    private static void RemovePet(ref SceneObject? pet, ref string name)
    {
        pet.OrNull()?.Destroy();
        pet = null;
        name = "";
    }

    public void UpdateCostumesGrid()
    {
        costumesGrid.Transform.DestroyAllChildren();
        var account = ST.SaveManager.playerAccountData;
        foreach (var (costume, _) in ST.ContentManager.costumesDatabase.costumes
            .OrderByDescending(entry => account.IsCostumeOwned(entry.Key)).ThenByDescending(static entry => entry.Value.rank))
            costumeDisplayPrefab.Instantiate(costumesGrid.Transform).SetFor(costume);
    }

    /// <summary>Shows a costume on the 3D model of the hero, without equipping it.</summary>
    public void PreviewCostume(Costumes bindCostume)
    {
        dummyChar.charDresser.WearCostume(bindCostume, wearLastEquipmentSet: true).Forget();
        AnimateFigure();
    }

    public void EquipCostume(Costumes bindCostume)
    {
        ST.SaveManager.playerAccountData.outfitData.costume = bindCostume;
        dummyChar.charDresser.WearCostume(bindCostume, wearLastEquipmentSet: true).Forget();
        Player.charTypeReferences.OrNull()?.charDresser.WearCostume(bindCostume, wearLastEquipmentSet: true).Forget();
        ST.SaveManager.SavePlayerAccountData();
        AnimateFigure();
        UpdateCostumesGrid();
    }

    private void AnimateFigure()
    {
        var figure = charContainers.dummyCharContainer;
        Tweens.Stop(figure);
        figure.TweenScale(1.1f, 0.15).Ease(Ease.OutBack).OnEnd(() => figure.TweenScale(1, 0.15).Ease(Ease.OutBack));
        costumeParticles.Burst(24);
    }
}
