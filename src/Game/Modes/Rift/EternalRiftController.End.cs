using System.Collections;
using System.Numerics;
using static Game.GameProgressConfig;

namespace Game;

// A completed run: records, rewards, chests, and the gate that leads to the result.
public partial class EternalRiftController
{
    private const string ExitGateTag = "EternalRiftExitGate";

    public const int DailyEntries = 20;

    private bool endUiInitiated;
    private OwedLoot? heroicRewards;

    /// <summary>
    /// Number of entries left today. While a quest requires a normal run, there is always at least one, so that the story doesn't have to wait until midnight.
    /// </summary>
    public static int EntriesLeft => Math.Max(
        DailyEntries - ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.EternalRift),
        !EternalRiftInterfaceRework.IsInHeroicMode()
            && ST.QuestManager.IsAskedFor(static task => task.type == QuestObjectiveType.CompleteEternalRift) ? 1 : 0);

    /// <summary>Completes the run. Called when the boss and all other enemies are defeated.</summary>
    public void ActiveRiftEnded()
    {
        if (activeRiftEnded)
            return;
        endUiInitiated = false;
        bool heroic = heroicModeOn;
        int level = activeLevel, rewardLevel = level + (heroic ? HeroicLevels : 0);
        eternalRiftHeader.HideSpeedButton();
        Time.Scale = 1;
        bool isRecord = Progress.Complete(level, heroic);
        SummonChests(!isRecord ? 1 : level % EternalRiftSettings.everyHardLevel == 0 ? 3 : level % EternalRiftSettings.everyMediumLevel == 0 ? 2 : 1, heroic);
        ST.GameServerManager.OrNull()?.SendUpdateLeaderboardScore(
            (heroic ? LeaderboardId.PlayerHeroicEternalRiftLevel : LeaderboardId.PlayerEternalRiftLevel).ToString(), level,
            activeRiftData!.didMasteryChangeDuringActiveRift ? null : ST.MasteryManager.GetMasterySpecForType());
        GainXp(GetEternalRiftXpReward(rewardLevel, Hub.playerLevelController.playerLevel, heroic));
        ST.SaveManager.SavePlayerProgressData();
        ST.SaveManager.playerAccountData.shopData.heroPass.GainXp(GameProgressConfig.ShopSettings.HeroPass.heroPassXpPerRiftCompletion);

        ClearCrates();
        activeFloorEnded = activeRiftEnded = true;
        waitForWaveToFinishToSpawnStairs = false;
        EndUpgrades();
        KeepHeroSafe();
        Celebrate();
        OnEternalRiftComplete.Raise(heroic);
        Progress.lastSavedSession = null;
        ST.SaveManager.ForcedRemoteAndLocalSave();

        var position = Hero.Transform.Position;
        if (rewardLevel >= EternalRiftSettings.powerCoreDropAfterLevel)
            Hub.SpawnCurrency(CurrencyType.PowerCore, GetEternalRiftPowerCoreDropAmountForLevel(rewardLevel, heroic), position);
        if (EternalRiftSettings.GetForgingDustRewardForLevel(rewardLevel, heroic) is > 0 and var dust)
            Hub.SpawnCurrency(CurrencyType.ForgingDust, dust, position);
        ST.SaveManager.playerProgressData.ProgressStatistics(heroic ? Statistics.HeroicRiftsCompleted : Statistics.RiftsCompleted, 1);
        heroicRewards = heroic ? Hub.Owe(Reason(heroic), DropHeroicRewards) : null;
        Hub.OnTreasureChestOpened += OnChestOpen;
        OnEternalRiftEnd += RemoveEventListeners;
    }

    private static string Reason(bool heroic) => heroic ? "heroic_rift" : "eternal_rift";

    private static void SummonChests(int count, bool heroic)
    {
        for (int i = 0; i < count; i++)
        {
            var position = new Vector3(i switch { 0 => 0, 1 => -4, _ => 4 }, 0, 0);
            var content = Hub.Owe(Reason(heroic), () =>
                Hub.RewardChest(heroic ? WorldTreasureType.Epic : WorldTreasureType.Common, isSummoned: true, position));
            Hub.SummonTreasureChestOnGround(position, heroic, content: content);
        }
    }

    private static void GainXp(float amount)
    {
        if (Hub.playerLevelController.GainXp(amount))
            ST.FloatingTextManager.ShowFloatingText(
                Hero.Transform.Position, $"+ {ST.FormatNumber(amount)} xp", 3.5f, 10, color: new(1, 0.675f, 0), type: FloatingTextType.Notification);
    }

    private void Celebrate()
    {
        ST.AudioManager.PlaySound("BossDefeated", isForced: true);
        Run(NameVictory());
        ST.ContentManager.InstantiatePrefabNonAsync("Firecracker", Vector3.Zero)?.Destroy(15);
    }

    /// <summary>Announces that the level is completed, once the title for the defeated boss has disappeared.</summary>
    private IEnumerator NameVictory()
    {
        UI.banner.Set(this, true);
        while (Hub.specialBossEffectIsActive)
            yield return null;
        UI.banner.Set(this, false);
        if (!eternalRiftActive || endUiInitiated)
            yield break;
        string text = ST.Text("level_completed");
        ShowTitle("IncomingWaveTitle", text, text, 0.8f, 4);
    }

    /// <summary>Called when the first chest is opened. Drops the rewards of a heroic run, and makes the gate appear.</summary>
    private void OnChestOpen(TreasureChestGroundPickUpController chest)
    {
        Hub.OnTreasureChestOpened -= OnChestOpen;
        if (heroicRewards is not null)
            Hub.Pay(heroicRewards, chest.Transform.Position);
        Hub.LootAllItemsOnGround(3);
        var gate = ST.ContentManager.InstantiatePrefabNonAsync("EternalRiftGate", new Vector3(0, -8, 9))!;
        gate.Transform.TweenY(0, 1.75);
        Hero.OnTriggerEnterEvent += OnPlayerEnterGate;
    }

    private void DropHeroicRewards()
    {
        const float pagesChance = 0.125f;
        const int levelsPerPage = 200, maxPages = 5;
        if (activeLevel % EternalRiftSettings.everyHardLevel == 0 && Rng.Value <= EternalRiftSettings.GetUniqueDropChanceFor(activeLevel)
            && ST.ContentManager.GetItemIdsWithSpecificEnemyDrop(GetBossTypeForLevel(activeLevel)) is { Count: > 0 } ids)
            Hub.Drop(Rng.Pick(ids), EternalRiftSettings.heroicUniqueDropItemRank, EternalRiftSettings.heroicUniqueDropRefinement, Hero.Transform.Position);
        if (Rng.Value <= pagesChance)
            Hub.Drop(CurrencyType.BlankPage, Rng.Whole(1, Math.Min((activeLevel - 1) / levelsPerPage + 1, maxPages)), Hero.Transform.Position);
    }

    private void OnPlayerEnterGate(Collider other)
    {
        if (other.Object.Tag != ExitGateTag || endUiInitiated)
            return;
        Hero.OnTriggerEnterEvent -= OnPlayerEnterGate;
        endUiInitiated = true;
        temporaryAbilityController.ResetTemporaryUpgradeRelatedStuff();
        Hero.HoldBody(this, true);
        // Open the remaining chests, so that the results include their loot.
        foreach (var chest in Scene.FindAll<TreasureChestGroundPickUpController>().Where(static chest => !chest.pickedUp).ToArray())
            chest.PickedUp();
        Hub.CollectAll();
        var result = Show<LabyrinthEndUiController>("LabyrinthEndUi");
        result.SetUpForRift(heroicModeOn, activeLevel, EntriesLeft, () => LeaveResult(null), next => LeaveResult(next));
        result.ShowCollectedLoot(Hub.collectionRecorder.EndRecording());
    }

    /// <summary>Starts the next level, or returns to the open world if there is none.</summary>
    private void LeaveResult(int? nextLevel)
    {
        RemoveEventListeners();
        if (nextLevel is { } level)
            RestartEternalRift(level);
        else
            Hub.EndEternalRift(null);
    }

    private void RemoveEventListeners()
    {
        OnEternalRiftEnd -= RemoveEventListeners;
        Hub.OnTreasureChestOpened -= OnChestOpen;
        Hero.OnTriggerEnterEvent -= OnPlayerEnterGate;
    }
}
