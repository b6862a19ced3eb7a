namespace Game;

// Armor, and the weapons of characters other than the player's own hero.
public partial class CharDresser
{
    /// <summary>Shows the equipped items. Calls within the same frame are combined.</summary>
    public void WearEquipmentSet(OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?> equipmentSet)
    {
        lastEquipmentSet = equipmentSet;
        this.StopCall(updateUniqueTag);
        this.CallAfterStringTag(() => Dress().Forget(), 0, updateUniqueTag);

        // A task, because a routine would stop if the character is hidden in the meantime. It would then appear without armor.
        async Task Dress()
        {
            while (wearingOutfit)
                await Later.Frame();
            if (!this.Alive())
                return;
            foreach (var (slot, item) in lastEquipmentSet!.ToArray())
                Wear(slot, item);
            hasEquipment = true;
        }
    }

    public void WearLastEquipmentSet()
    {
        if (lastEquipmentSet is not null)
            WearEquipmentSet(lastEquipmentSet);
    }

    private void Wear(EquipmentSlot slot, QVInventory.QVItemData? item)
    {
        switch (slot)
        {
            case EquipmentSlot.Weapon:
                // The weapons of the player's own hero are created together with his items.
                if (!ignoreWeapon && actor.Alive() && actor.team != CharacterTeam.Player)
                    WearWeapon(item is null ? null : ST.ContentManager.GetWeaponTypeByItemId(item.itemId), actor);
                return;
            case EquipmentSlot.Head or EquipmentSlot.Shoulder or EquipmentSlot.Chest or EquipmentSlot.Gloves
                or EquipmentSlot.Pants or EquipmentSlot.Boots or EquipmentSlot.Back:
                if (item is null)
                    RemovePart(SlotToDressType(slot));
                else if (ST.ContentManager.GetItemPrefab(item.itemId)?.Get<QVArmor>() is { } piece)
                    WearArmorSlot(piece.data.setType, slot).Forget();
                return;
        }
    }

    private async Task WearArmorSlot(SetType set, EquipmentSlot slot)
    {
        if (costumeActive || !db.armors.TryGetValue(set, out var pieces) || !pieces.TryGetValue(slot, out var option))
            return;
        if (slot == EquipmentSlot.Head && (isBareHeaded || !SaveManager.options.isHelmetOn && HelmetListener()))
        {
            RemovePart(DressType.Head);
            return;
        }
        var type = SlotToDressType(slot);
        await WearDressItem(type, option.prefabs, type == DressType.Back ? cloakParent : null);
        ApplyBlendShapes(type);
    }

    public void BareHead(bool isBare)
    {
        if (isBareHeaded == isBare)
            return;
        isBareHeaded = isBare;
        OnHelmetValueChange(isBare);
    }

    private void OnHelmetValueChange(bool isHidden)
    {
        if (isHidden)
            RemovePart(DressType.Head);
        else
            WearLastEquipmentSet();
    }

    private void WearWeapon(QVWeaponType? type, QVHumanoidActor holder)
    {
        if (type is not null && type == currentWeaponType)
            return;
        RemovePreviousWeapons();
        if (type is { } newType)
            EquipWeapon(newType, holder);
    }

    private void EquipWeapon(QVWeaponType type, QVHumanoidActor holder)
    {
        var weapons = ST.GameplayManager.EquipWeaponVisual(type, holder);
        if (weapons.Count == 0)
        {
            holder.animator.ResetLayerWeights();
            holder.animator.PlayAnim("Idle", isUnInterruptable: false);
            return;
        }
        foreach (var weapon in weapons)
        {
            weapon.owner = holder;
            weapon.dummyItem = true;
            weapon.PlayIdleAnimation();
            foreach (var particles in weapon.GetAllInChildren<ParticleSystem>())
                particles.SortingOrder = 1;
        }
        foreach (var hand in Enum.GetValues<Hand>())
            GetHandTransform(hand).Object.SetLayer(Layer.UI);
        currentWeaponType = type;
    }

    private void RemovePreviousWeapons()
    {
        foreach (var hand in Enum.GetValues<Hand>())
            foreach (var item in GetHandTransform(hand).Object.GetAllInChildren<QVItem>())
                item.Object.Destroy();
        currentWeaponType = null;
    }
}
