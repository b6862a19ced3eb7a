using static Protocol.CurrencyType;

namespace Game;

/// <summary>Base class for tracks of daily login rewards. There are also bonuses for the number of days claimed.</summary>
public abstract class SigninPanel : RewardTrackPage
{
    public RewardSliderBar rewardSliderBar = null!;
    public Label resetTimer = null!;

    protected static PlayerShopData.SigninTrackers Trackers => ST.SaveManager.playerAccountData.shopData.signinTrackers;

    protected abstract PlayerShopData.SigninTrackers.SigninTrackerData Tracker { get; }

    protected abstract GenericRewardTrackType TrackType { get; }

    /// <summary>Rewards by day. Each day has a free and a premium reward.</summary>
    protected abstract List<List<GenericTrackReward>> Rewards { get; }

    /// <summary>Bonuses by the number of claimed days they require.</summary>
    protected abstract OrderedDictionary<int, GenericTrackReward> Bonuses { get; }

    private GenericRewardTrackDefinition Definition => GenericRewardTracksFactory.GetDefinition(TrackType)!;

    protected override void Created()
    {
        base.Created();
        genericRewardTrack.OnRewardClaimClickedIndex += OnAnyRewardClaimClicked;
        Tracker.ShouldResetPeriod();
        rewardSliderBar.Object.Active = false;
        this.WhenDayBegins(BeginDay, Tracker.AnyRewardAvailable);
    }

    private void BeginDay()
    {
        Tracker.ShouldResetPeriod();
        UpdateCall(updateRewardTrack: true);
    }

    protected override void FirstFrame()
    {
        UpdateResetTimer();
        base.FirstFrame();
    }

    public override void InitializeRewardTrack(bool isUpdate)
    {
        var track = new RewardTrackSignIn { rewards = Rewards, claimedDaysFree = Tracker.claimedDaysFree, claimedDaysPremium = Tracker.claimedDaysPremium };
        if (isUpdate)
            genericRewardTrack.UpdateStates(Definition, track, Tracker.periodStartDate);
        else
            genericRewardTrack.SetUp(Definition, track, Tracker.periodStartDate);
    }

    protected override void Refresh()
    {
        rewardSliderBar.Object.Active = true;
        UpdateRewardBarSlider();
        UpdateResetTimer();
    }

    public void UpdateRewardBarSlider() => rewardSliderBar.SetUp(Bonuses, Tracker.claimedDaysFree.Count, Tracker.claimedBonus, OnAnyBonusClaim);

    public void UpdateResetTimer() => resetTimer.Text = TimeLeft(Tracker.GetTimeRemaining());

    /// <summary>Claims a day's rewards. A player who bought the premium column later also gets its rewards for all days claimed before.</summary>
    public void OnAnyRewardClaimClicked(int rewardIndex, int columnIndex, DateTime rewardDate)
    {
        var rewards = new List<GenericTrackReward>();
        if (!Tracker.claimedDaysFree.Contains(rewardDate))
        {
            rewards.Add(Rewards[rewardIndex][0]);
            Tracker.ClaimDay(rewardDate, premium: false);
        }
        if (PassPerks.Owns(Definition.columns[1].product))
            foreach (var day in Tracker.claimedDaysFree.Except(Tracker.claimedDaysPremium).ToList())
            {
                if (Rewards.ElementAtOrDefault((day - Tracker.periodStartDate).Days) is { } row)
                    rewards.Add(row[1]);
                Tracker.ClaimDay(day, premium: true);
            }
        Grant(rewards);
    }

    /// <summary>Claims all bonuses that have been reached.</summary>
    public void OnAnyBonusClaim()
    {
        var due = Bonuses.Where(bonus => Tracker.IsBonusDue(bonus.Key)).ToList();
        if (due.Count == 0)
            return;
        Tracker.claimedBonus.AddRange(due.Select(static bonus => bonus.Key));
        Grant([.. due.Select(static bonus => bonus.Value)]);
    }

    protected static List<GenericTrackReward> Gems(int free, int premium) => [new(Gem, free), new(Gem, premium)];
}

public partial class WeeklyLoginPanel : SigninPanel
{
    protected override PlayerShopData.SigninTrackers.SigninTrackerData Tracker => Trackers.weekly;

    protected override GenericRewardTrackType TrackType => GenericRewardTrackType.WeeklySignIn;

    protected override List<List<GenericTrackReward>> Rewards => WeeklyLoginSettings.LoginRewards;

    protected override OrderedDictionary<int, GenericTrackReward> Bonuses => WeeklyLoginSettings.BonusRewards;
}

public partial class MonthlyLoginPanel : SigninPanel
{
    protected override PlayerShopData.SigninTrackers.SigninTrackerData Tracker => Trackers.monthly;

    protected override GenericRewardTrackType TrackType => GenericRewardTrackType.MonthlySignIn;

    protected override List<List<GenericTrackReward>> Rewards => MonthlyLoginSettings.LoginRewards;

    protected override OrderedDictionary<int, GenericTrackReward> Bonuses => MonthlyLoginSettings.BonusRewards;
}
