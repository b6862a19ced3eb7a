using System.Numerics;

namespace Game;

/// <summary>
/// A relic: grows with the bosses its owner kills. Each level has a perk, which also wants its rank; relics say in <see cref="OnRelicDataUpdate"/> what
/// their perks listen to.
/// </summary>
public abstract partial class QVRelic : QVItem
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

    private bool IsAtTop => relicLevel >= RelicSettings.maxRelicLevel || relicLevel >= RelicSettings.GetMaxLevelForItemRank(itemRank);

    public bool IsRelicLevelEnabled(int level) => level is > 0 and <= RelicSettings.maxRelicLevel && itemData is not null && enabledLevelPerks[level];

    /// <summary>The perks begin to listen anew: at the start, and whenever the relic has changed.</summary>
    protected abstract void OnRelicDataUpdate();

    /// <summary>The relic comes off: its perks stop to listen and take back what they have given.</summary>
    protected abstract void EndPerks();

    protected override void Started()
    {
        base.Started();
        if (!IsWorn)
            return;
        ready = true;
        Listen();
        OnRelicDataUpdate();
    }

    protected override void Activated()
    {
        if (ready)
            Listen();
    }

    protected override void Deactivated()
    {
        if (!ready || GameLoop.IsEnding)
            return;
        ST.EnemyManager.OnEnemyDeath -= OnEnemyDeath;
        SaveManager.options.OnOptionsChanged -= UpdateRelicVfx;
        itemData.OnUpdate -= OnItemUpdate;
        relicVfxInstance.OrNull()?.Object.Destroy();
        relicVfxInstance = null;
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        base.Destroyed();
        if (ready && owner.Alive())
            EndPerks();
    }

    private void Listen()
    {
        ST.EnemyManager.OnEnemyDeath += OnEnemyDeath;
        SaveManager.options.OnOptionsChanged += UpdateRelicVfx;
        itemData.OnUpdate += OnItemUpdate;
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
        if (deadEnemy.genericType == EnemyGenericType.BossMob)
            GainXp(GameProgressConfig.CalculateRelicXp(ST.GameplayManager.gameMode));
    }

    public void UpdateRelicLevelState()
    {
        if (relicLevel > RelicSettings.maxRelicLevel)
            relicLevel = RelicSettings.maxRelicLevel;
        for (int level = 1; level <= RelicSettings.maxRelicLevel; level++)
            enabledLevelPerks[level] = relicLevel >= level && itemRank >= RelicSettings.GetRequiredRank(level - 1);
    }

    /// <summary>At the top of its rank a relic learns nothing more.</summary>
    public void GainXp(int xp)
    {
        if (!IsWorn || xp < 1 || IsAtTop)
            return;
        itemData.itemXp = (itemData.itemXp ?? 0) + xp;
        ST.FloatingTextManager.ShowFloatingText(
            ST.GameplayManager.player.Transform.Position, ST.Text("relic_xp", xp), 2, 7.5f, color: new(0.5f, 1, 0.5f), type: FloatingTextType.Notification);
        while (!IsAtTop && itemData.itemXp >= RelicSettings.GetRequiredXp(relicLevel))
        {
            itemData.itemXp -= RelicSettings.GetRequiredXp(relicLevel);
            LevelUp();
            if (IsAtTop)
                itemData.itemXp = 0;
        }
        ST.SaveManager.SavePlayerProgressData();
    }

    public void LevelUp()
    {
        if (!IsWorn || relicLevel >= RelicSettings.maxRelicLevel)
            return;
        relicLevel++;
        ST.UIManager.ShowLevelUp(
            true, ContentDatabase.GetItemName(itemId), ST.Text("relic_reached_level", relicLevel),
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

    // What the perks of several relics do.

    protected void Explode(SceneObject? effect, Vector3 place)
    {
        if (effect is not null)
            ST.GameplayManager.ShowVfx(effect, place, Quaternion.Identity, 3);
    }
}
