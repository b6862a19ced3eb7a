using System.Collections;

namespace Game;

// Equipment, talents and skill tree that are put on together.
public partial class QVInventory
{
    /// <summary>Between the last piece and the next change.</summary>
    private const float LoadoutPause = 0.1f;

    /// <summary>Keeps what is worn, and if wished the talents, under a loadout's id.</summary>
    public void SaveCurrentEquipmentToLoadOut(int loadOutId, string loadOutName, bool includeMastery)
    {
        var loadouts = ST.SaveManager.playerProgressData.loadouts;
        var loadout = loadouts.GetValueOrDefault(loadOutId) ?? new Loadout();
        foreach (var (slot, worn) in activeEquipment)
            loadout.equipmentUniqueIds[slot] = worn?.uniqueId;
        loadout.name = loadOutName;
        loadout.includeMastery = includeMastery;
        loadout.activeMasteryIndex = includeMastery ? (int)ST.MasteryManager.activeMasteryCache : -1;
        loadout.talents = includeMastery ? new(ST.MasteryManager.GetTalentPoints()) : [];
        loadouts[loadOutId] = loadout;
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>Puts a loadout on; −1 takes everything off. One change at a time.</summary>
    public void LoadEquipmentFromLoadOut(int loadOutId)
    {
        var progress = ST.SaveManager.playerProgressData;
        if (loadOutId != -1 && !progress.loadouts.ContainsKey(loadOutId) || loadEquipmentCoroutine is { IsOver: false })
            return;
        progress.activeLoadoutIndex = loadOutId;
        loadEquipmentCoroutine = Run(WearLoadout(progress.loadouts.GetValueOrDefault(loadOutId)));
    }

    private IEnumerator WearLoadout(Loadout? loadout)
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
            TakeUpTree(loadout.selectedPoaPresetIndex);
        }
        yield return Wait.Seconds(LoadoutPause);
    }

    /// <summary>Another saved form of the skill tree, if there is one of that id.</summary>
    public static void TakeUpTree(int presetId)
    {
        if (presetId == -1 || ST.SaveManager.playerProgressData.playerSkillTreeData is not { } tree || !tree.PresetIdExists(presetId))
            return;
        tree.activePresetId = presetId;
        tree.OnPresetChangedTrigger();
    }
}
