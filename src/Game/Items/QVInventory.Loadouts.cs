using System.Collections;

namespace Game;

// Loadouts, which change the equipment, the talents and the skill tree at once.
public partial class QVInventory
{
    /// <summary>Seconds after a change before another loadout can be equipped.</summary>
    private const float LoadoutCooldown = 0.1f;

    /// <summary>Saves the current equipment, and optionally the talents, as a loadout.</summary>
    public void SaveCurrentEquipmentToLoadOut(int loadOutId, string loadOutName, bool includeMastery)
    {
        var loadouts = ST.SaveManager.playerProgressData.loadouts;
        var loadout = loadouts.GetValueOrDefault(loadOutId) ?? new Loadout();
        foreach (var (slot, equipped) in activeEquipment)
            loadout.equipmentUniqueIds[slot] = equipped?.uniqueId;
        loadout.name = loadOutName;
        loadout.includeMastery = includeMastery;
        loadout.activeMasteryIndex = includeMastery ? (int)ST.MasteryManager.activeMasteryCache : -1;
        loadout.talents = includeMastery ? new(ST.MasteryManager.GetTalentPoints()) : [];
        loadouts[loadOutId] = loadout;
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>Equips a loadout. -1 unequips everything. Does nothing while another loadout is being equipped.</summary>
    public void LoadEquipmentFromLoadOut(int loadOutId)
    {
        var progress = ST.SaveManager.playerProgressData;
        if (loadOutId != -1 && !progress.loadouts.ContainsKey(loadOutId) || loadEquipmentCoroutine is { IsOver: false })
            return;
        progress.activeLoadoutIndex = loadOutId;
        loadEquipmentCoroutine = Run(EquipLoadout(progress.loadouts.GetValueOrDefault(loadOutId)));
    }

    private IEnumerator EquipLoadout(Loadout? loadout)
    {
        UnequipAllItems();
        if (loadout is null)
            yield break;
        if (loadout is { includeMastery: true, activeMasteryIndex: not -1, talents: { Count: > 0 } talents })
            ST.MasteryManager.UpdateTalentPoints((WeaponMasteryType)loadout.activeMasteryIndex, talents);
        foreach (string? id in loadout.equipmentUniqueIds.Values.ToList())
            if (!string.IsNullOrEmpty(id) && GetItemDataByUniqueId(id) is { } item)
                EquipItem(item);
        if (ST.GameplayManager.pathOfAscensionController.IsPoaUnlockedForLoadout())
        {
            yield return Wait.EndOfFrame;
            ActivateSkillTreePreset(loadout.selectedPoaPresetIndex);
        }
        yield return Wait.Seconds(LoadoutCooldown);
    }

    /// <summary>Activates a preset of the skill tree, if it exists.</summary>
    public static void ActivateSkillTreePreset(int presetId)
    {
        if (presetId == -1 || ST.SaveManager.playerProgressData.playerSkillTreeData is not { } tree || !tree.PresetIdExists(presetId))
            return;
        tree.activePresetId = presetId;
        tree.OnPresetChangedTrigger();
    }
}
