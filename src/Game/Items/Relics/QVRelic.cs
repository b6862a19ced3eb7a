using System.Numerics;

namespace Game;

/// <summary>
/// Base class of relics. They gain experience when bosses die, and each new level unlocks a perk if the relic's rank is high enough.
/// </summary>
public abstract class QVRelic : QVItem
{
    private const float CelebrationSeconds = 2;

    public RelicVfxController? relicVfxPrefab;
    public RelicData data = null!;

    private readonly bool[] enabledLevelPerks = new bool[RelicSettings.maxRelicLevel + 1];
    private RelicVfxController? relicVfxInstance;
    private bool ready;

    protected override ItemDefinition? Definition => data;

    public int relicLevel
    {
        get => upgradeLevel;
        set => itemData.upgradeLevel = value;
    }

    private bool IsAtMaxLevel => relicLevel >= RelicSettings.maxRelicLevel || relicLevel >= RelicSettings.GetMaxLevelForItemRank(itemRank);

    public bool IsRelicLevelEnabled(int level) => level is > 0 and <= RelicSettings.maxRelicLevel && itemData is not null && enabledLevelPerks[level];

    /// <summary>Subscribes the unlocked perks to the events they need. Called when the relic is equipped and whenever it has changed.</summary>
    protected abstract void OnRelicDataUpdate();

    /// <summary>Unsubscribes the perks and hides their bonuses, which end by themselves. Called when the relic is unequipped.</summary>
    protected abstract void EndPerks();

    protected override void Equipped()
    {
        ready = true;
        Subscribe();
        OnRelicDataUpdate();
    }

    protected override void Activated()
    {
        if (ready)
            Subscribe();
    }

    protected override void Deactivated()
    {
        if (!ready || GameLoop.IsEnding)
            return;
        relicVfxInstance.OrNull()?.Object.Destroy();
        relicVfxInstance = null;
    }

    protected override void Unequipped()
    {
        if (owner.Alive())
            EndPerks();
    }

    private void Subscribe()
    {
        ST.EnemyManager.OnEnemyDeath.While(this, OnEnemyDeath);
        SaveManager.options.OnOptionsChanged.While(this, UpdateRelicVfx);
        itemData.OnUpdate.While(this, OnItemUpdate);
        UpdateRelicVfx();
        UpdateRelicLevelState();
    }

    private void OnItemUpdate()
    {
        UpdateRelicVfx();
        UpdateRelicLevelState();
        OnRelicDataUpdate();
    }

    private void OnEnemyDeath(Enemy deadEnemy)
    {
        if (deadEnemy.IsBoss)
            GainXp(GameProgressConfig.CalculateRelicXp(ST.GameplayManager.gameMode));
    }

    public void UpdateRelicLevelState()
    {
        if (relicLevel > RelicSettings.maxRelicLevel)
            relicLevel = RelicSettings.maxRelicLevel;
        for (int level = 1; level <= RelicSettings.maxRelicLevel; level++)
            enabledLevelPerks[level] = relicLevel >= level && itemRank >= RelicSettings.GetRequiredRank(level - 1);
    }

    /// <summary>Adds experience, which can raise the relic's level. Does nothing if the relic has reached the highest level for its rank.</summary>
    public void GainXp(int xp)
    {
        if (!IsEquipped || xp < 1 || IsAtMaxLevel)
            return;
        itemData.itemXp = (itemData.itemXp ?? 0) + xp;
        ST.FloatingTextManager.ShowFloatingText(
            ST.GameplayManager.player.Transform.Position, ST.Text("relic_xp", xp), 2, 7.5f, color: new(0.5f, 1, 0.5f), type: FloatingTextType.Notification);
        while (!IsAtMaxLevel && itemData.itemXp >= RelicSettings.GetRequiredXp(relicLevel))
        {
            itemData.itemXp -= RelicSettings.GetRequiredXp(relicLevel);
            LevelUp();
            if (IsAtMaxLevel)
                itemData.itemXp = 0;
        }
        ST.SaveManager.SavePlayerProgressData();
    }

    public void LevelUp()
    {
        if (!IsEquipped || relicLevel >= RelicSettings.maxRelicLevel)
            return;
        relicLevel++;
        ST.UIManager.ShowLevelUp(
            isMastery: true, ContentDatabase.GetItemName(itemId), ST.Text("relic_reached_level", relicLevel),
            [new() { resultIcon = ST.UIManager.levelUpSprite, resultLine1 = ST.Text("new_relic_bonus"), resultLine2 = ST.Text("unlocked") }]);
        ST.ContentManager.InstantiatePrefabNonAsync("PlayerLevelUp", ST.GameplayManager.player.Transform.Position)?.Destroy(CelebrationSeconds);
        PlaySound("RelicLevelUp");
        itemData.ItemDataUpdated();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    public void UpdateRelicVfx()
    {
        bool isOn = SaveManager.options.relicVfxOn;
        if (relicVfxInstance.Alive())
        {
            if (!isOn)
                relicVfxInstance.DisableAllEffects();
            relicVfxInstance.Object.Active = isOn;
        }
        if (!isOn)
            return;
        if (!relicVfxInstance.Alive())
            relicVfxInstance = relicVfxPrefab?.Instantiate(owner.Transform.Position + Vector3.UnitY * 0.15f, Quaternion.Identity, owner.Transform);
        relicVfxInstance?.SetForLevel(relicLevel);
    }

    protected void ShowExplosion(SceneObject? effect, Vector3 position)
    {
        if (effect is not null)
            ST.GameplayManager.ShowVfx(effect, position, Quaternion.Identity, 3);
    }
}
