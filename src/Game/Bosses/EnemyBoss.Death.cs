using System.Numerics;

namespace Game;

// A boss dies at the end of the frame in which it loses its last health, and only if the hero is still alive then.
public partial class EnemyBoss
{
    private const float PetCharmChance = 0.005f;
    private const float TomeChance = 0.001f;
    private const int RezizozuQuest = 73;
    private const float RespawnNoticeDelay = 1;
    private const float PeaceSeconds = 6;

    public override void Die(bool ignoreEvent = false)
    {
        if (SurvivesHero())
            return;
        this.OnceSoon(() => DieOperation(ignoreEvent));
    }

    /// <summary>
    /// If the hero is already dead, keeps the boss alive and returns true. Otherwise both would die. In a guild raid, other members can still defeat the boss.
    /// </summary>
    private bool SurvivesHero()
    {
        if (ST.GameplayManager.player is not { isDead: true } || ActiveGameMode == GameMode.ClanRaid)
            return false;
        coreAbilities.Heal(1);
        return true;
    }

    private void DieOperation(bool ignoreEvent)
    {
        if (isDead || SurvivesHero())
            return;
        CheckIfDiedInValidPosition();
        sleepMark.OrNull()?.Destroy();
        // The camera stays with a dead hero.
        if (ST.GameplayManager.player is not { isDead: true })
            ST.GameplayManager.BossDefeated(this).Forget();
        var progress = ST.SaveManager.playerProgressData;
        progress.ProgressStatistics(Statistics.BossesKilled, 1);
        if (ActiveGameMode == GameMode.OpenWorld)
            progress.ProgressWorldBossKillCount(type, 1);
        ResetBoss(dead: true);
        base.Die(ignoreEvent);
        CheckForSpecificDrops();
        CheckForCatalystDrop();
        CheckForQuestTriggers();
        if (isWorldBoss)
        {
            ST.SaveManager.playerAccountData.shopData.heroPass.GainXp(GameProgressConfig.ShopSettings.HeroPass.heroPassXpPerWorldBoss);
            // Delayed because the spawner hasn't set the time of the respawn yet.
            this.CallAfter(
                () => BossNotification((int)(DateTime.FromBinary(spawner!.GetBossRespawnDate(type)) - ZavikTimeManager.ServerTime).TotalSeconds),
                RespawnNoticeDelay);
        }
        if (peaceVfx is not null)
            ST.GameplayManager.ShowVfx(peaceVfx, Transform.Position, Quaternion.Identity, PeaceSeconds);
        OnDeath();
    }

    /// <summary>Moves the boss to its birth position if its loot couldn't be picked up where it died.</summary>
    private void CheckIfDiedInValidPosition()
    {
        var position = Transform.Position;
        bool isFree = !Physics.CheckSphere(position + Vector3.UnitY, 0.25f, ST.notValidSpawnPosMask);
        if (isFree && Physics.RayCast(position + 2 * Vector3.UnitY, -Vector3.UnitY, out var hit, 60, ST.sightBlockMask)
            && hit.Layer is Layer.Ground or Layer.Climbable)
            return;
        Transform.Position = birthPosition;
        if (rb.Alive())
            rb.Position = birthPosition;
    }

    public void CheckForSpecificDrops()
    {
        CheckForPetCharmDrop();
        CheckForTomeDrop();
    }

    public void CheckForPetCharmDrop() => RollForOne(CurrencyType.PetCharm, PetCharmChance);

    public void CheckForTomeDrop() => RollForOne(CurrencyType.TomeOfKnowledge, TomeChance);

    private void RollForOne(CurrencyType currency, float chance)
    {
        if (type != EnemyType.BossWargoth || !ST.GameplayManager.Rules.hasRareDrops)
            return;
        if (Rng.Value <= chance + chance * playerLuck / 100)
            ST.GameplayManager.SpawnCurrency(currency, 1, Transform.Position);
    }

    /// <summary>Drops the special reward of the current game mode, for example the catalyst of a labyrinth level.</summary>
    public void CheckForCatalystDrop()
    {
        if (ST.GameplayManager.ActiveMode?.BossTrophy is { } trophy)
            ST.GameplayManager.SpawnCurrency(trophy.Kind, trophy.Amount, Transform.Position);
    }

    public void CheckForQuestTriggers() => this.OnceSoon(CheckRezizozuQuestTrigger);

    private void CheckRezizozuQuestTrigger()
    {
        if (type == EnemyType.BossRezizozu && ActiveGameMode == GameMode.OpenWorld && !ST.QuestManager.IsQuestActiveOrCompleted(RezizozuQuest))
            ST.QuestManager.StartQuestById(RezizozuQuest);
    }

    /// <summary>Schedules a device notification for the time at which the boss respawns.</summary>
    public void BossNotification(int seconds) =>
        GameplayManager.Remind("5", ST.Text("world_boss_notif_title"), ST.Text("world_boss_notif_desc"), Device.LocalTime.AddSeconds(seconds), repeats: false);
}
