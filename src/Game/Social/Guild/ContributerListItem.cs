namespace Game;

/// <summary>Shows what a member has contributed to the guild today.</summary>
public class ContributerListItem : Component
{
    public Label playerNameText = null!;
    public Image playerAvatarImage = null!;
    public Image raidStatusImage = null!;
    public Sprite? joinedRaid;
    public Sprite? notJoinedRaid;
    public Button inspectButton = null!;
    public Label pointsText = null!;

    /// <summary>Displays for the member's contributions, by currency.</summary>
    public OrderedDictionary<CurrencyType, ContributionTypeData> contributionTypes = [];

    /// <summary>Guild experience from today's contributions.</summary>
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
        foreach (var (currency, display) in contributionTypes)
        {
            if (!limits.TryGetValue(currency, out var limit))
                continue;
            uint count = data.Contributions?.GetValueOrDefault(currency)?.ContributionCount ?? 0;
            display.progressBar.Max = limit.PlayerLimit;
            display.progressBar.Value = count;
            display.progressText.Text = $"{count}/{limit.PlayerLimit}";
            display.completedIcon.Active = count >= limit.PlayerLimit;
            contributionPoints += count * limit.GuildXpReward;
        }
        pointsText.Text = $"{contributionPoints}";
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() => ST.UIManager.OpenPlayerInspect(data.PlayerId));
    }
}
