using static Game.GameProgressConfig.GuildSettings;

namespace Game;

/// <summary>Shows one of the player's own bounties, or one of the guild's.</summary>
public class GuildBountyTracker : Component
{
    public Slider progressBar = null!;
    public Label bountyText = null!;
    public Label progressText = null!;
    public Label rewardText = null!;
    public SceneObject completedIcon = null!;
    public SceneObject completedIconReward = null!;
    public Button rewardButton = null!;

    /// <summary>Claims the reward. Null for the guild's bounties, whose rewards are granted automatically.</summary>
    public Button? claimButton;
    public UiSparks? rewardParticles;

    private GuildController.GuildPersonalBountyQuestData? _personalBountyData;

    private static GuildController Guild => ST.GameplayManager.guildController;

    /// <summary>Returns the reward, including the guild boost.</summary>
    private static uint Reward(GuildController.GuildPersonalBountyQuestData bounty) =>
        Guild.IsGuildBoostActive() ? (uint)(bounty.BountyQuestReward * guildBoostMultiplier) : bounty.BountyQuestReward;

    public void SetBountyData(GuildController.GuildPersonalBountyQuestData personalBounty)
    {
        _personalBountyData = personalBounty;
        bool isReached = personalBounty.BountyQuestProgress >= personalBounty.BountyQuestTarget, isClaimed = personalBounty.IsRewardClaimed;
        Show(personalBounty.BountyQuestProgress, personalBounty.BountyQuestTarget, Reward(personalBounty), GuildController.GetBountyDescription(
            personalBounty.BountyQuestType, personalBounty.BountyQuestTarget, personalBounty.SpecificRegionId,
            personalBounty.SpecificEnemyType, personalBounty.SpecificProfessionType));
        completedIconReward.Active = isClaimed;
        claimButton!.Object.Active = !isClaimed;
        claimButton.Interactable = !isClaimed && isReached;
        claimButton.Click.Clear();
        if (claimButton.Interactable)
            claimButton.Click.Add(OnClaimPersonalBountyButtonClick);
        rewardButton.Click.Clear();
        rewardButton.Click.Add(() => ContributionContainerController.ExplainBonds(rewardButton));
        personalBounty.OnProgressUpdate.While(this, OnProgressUpdate);
    }

    public void SetBountyData(GuildBountyQuestData guildBounty)
    {
        string? region = guildBounty.RegionId is { } id ? ST.GameplayManager.regionController.GetRegionDataByEnumId(id)?.id : null;
        Show(guildBounty.QuestProgress, guildBounty.QuestTarget, guildBounty.QuestReward, GuildController.GetBountyDescription(
            guildBounty.QuestType, guildBounty.QuestTarget, region, guildBounty.EnemyType, guildBounty.ProfessionType));
        completedIconReward.Active = completedIcon.Active;
        rewardButton.Click.Clear();
        rewardButton.Click.Add(() => ContributionContainerController.ExplainXp(rewardButton));
    }

    private void Show(uint progress, uint target, uint reward, string description)
    {
        progressBar.Max = target;
        progressBar.Value = progress;
        bountyText.Text = description;
        progressText.Text = $"{progress}/{target}";
        completedIcon.Active = progress >= target;
        rewardText.Text = $"{reward}";
    }

    public void OnProgressUpdate()
    {
        if (_personalBountyData is { } bounty)
            SetBountyData(bounty);
    }

    public void OnClaimPersonalBountyButtonClick()
    {
        if (_personalBountyData is not { IsRewardClaimed: false } bounty)
            return;
        bounty.IsRewardClaimed = true;
        completedIcon.Active = completedIconReward.Active = true;
        claimButton!.Object.Active = false;
        rewardParticles?.Burst(16);
        ST.UIManager.CurrencyAnimation(
            CurrencyType.ClanBond, UIManager.CenterOf(rewardButton.Rect), bounty.BountyQuestReward / 4,
            speedUp: 1.5f, overrideTargetPos: ST.UIManager.AvatarPosition);
        ST.CurrencyManager.AddAmount(CurrencyType.ClanBond, Reward(bounty));
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }
}
