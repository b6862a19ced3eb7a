namespace Game;

public partial class GameplayManager
{
    /// <summary>
    /// Equips an actor with an item. Returns the item's components (weapons can have one for each hand), or null if the item can't be equipped.
    /// </summary>
    public List<QVItem>? EquipItemTo(QVActor actor, int itemId)
    {
        if (ST.ContentManager.GetItemPrefab(itemId) is not { } template)
        {
            Log.Error($"(Equip Item To) - Item ID: {itemId} has no template.");
            return null;
        }
        if (template.Get<QVWeapon>() is not null)
            return EquipWeaponTo(actor, itemId);
        var item = template.Instantiate(actor.Transform).Get<QVItem>()!;
        item.owner = actor;
        return [item];
    }

    public List<QVItem>? EquipWeaponTo(QVActor actor, int itemId)
    {
        if (ST.ContentManager.GetItemPrefab(itemId)?.Get<QVWeapon>() is not { } weapon)
        {
            Log.Error($"(Equip Weapon To Player) - Item ID: {itemId} does not have a weapon data.");
            return null;
        }
        if (actor is not QVHumanoidActor humanoid)
        {
            Log.Error("(Equip Weapon To Player) - Actor is not a humanoid actor.");
            return null;
        }
        var parts = EquipWeaponVisual(weapon.data.type, humanoid);
        ST.MasteryManager.SetActiveMasteryType(weapon.data.masteryType);
        humanoid.ActivateAimController(weapon.data.masteryType == WeaponMasteryType.DualPistol);
        return [.. parts];
    }

    /// <summary>Creates a weapon and gives it to the actor. It has one part for each hand that holds it.</summary>
    public List<QVWeapon> EquipWeaponVisual(QVWeaponType weaponType, QVHumanoidActor humanoidActor)
    {
        var parts = new List<QVWeapon>();
        if (ST.ContentManager.GetQVWeaponData(weaponType) is not { prefab: { } template } data)
            return parts;
        foreach (var _ in data.holdingHands)
        {
            var part = template.Instantiate(Transform).Get<QVWeapon>()!;
            (part.owner, part.isDualPart) = (humanoidActor, parts.Count > 0);
            parts.Add(part);
        }
        humanoidActor.PlaceEquippedWeapon(parts);
        return parts;
    }
}
