namespace Game;

/// <summary>What a member has given today.</summary>
public partial class ContributerListItem : Component
{
    public Label playerNameText = null!;
    public Image playerAvatarImage = null!;
    public Image raidStatusImage = null!;
    public Sprite? joinedRaid;
    public Sprite? notJoinedRaid;
    public Button inspectButton = null!;
    public Label pointsText = null!;

    /// <summary>What the row has room for.</summary>
    public OrderedDictionary<CurrencyType, ContributionTypeData> contributionTypes = [];

    /// <summary>Guild experience of the day.</summary>
    [NotAuthored] public uint contributionPoints;

    public void SetData(DailyGuildMemberContributions data, Dictionary<CurrencyType, GuildDailyContributionLimits> limits)
    {
        var guild = ST.GameplayManager.guildController;
        if (guild.GetGuildMemberData(data.PlayerId) is not { } member)
            return;
        playerNameText.Text = RichText.Literal(member.PlayerName);
        playerAvatarImage.Sprite = ST.UIManager.GetAvatarSprite((int)member.PlayerAvatarIndex);
        raidStatusImage.Sprite = guild.GetActiveRaidStatus()?.PlayerStats.ContainsKey(data.PlayerId) == true ? joinedRaid : notJoinedRaid;
        contributionPoints = 0;
        foreach (var (currency, shown) in contributionTypes)
        {
            if (!limits.TryGetValue(currency, out var limit))
                continue;
            uint count = data.Contributions?.GetValueOrDefault(currency)?.ContributionCount ?? 0;
            shown.progressBar.Max = limit.PlayerLimit;
            shown.progressBar.Value = count;
            shown.progressText.Text = $"{count}/{limit.PlayerLimit}";
            shown.completedIcon.Active = count >= limit.PlayerLimit;
            contributionPoints += count * limit.GuildXpReward;
        }
        pointsText.Text = $"{contributionPoints}";
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() => ST.UIManager.OpenPlayerInspect(data.PlayerId));
    }
}
