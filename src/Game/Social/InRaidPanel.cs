namespace Game;

/// <summary>What a guild raid shows during the fight: its level, the time left, and everybody who takes part.</summary>
public partial class InRaidPanel : Component
{
    public RaidMemberContainer memberPrefab = null!;
    public RectTransform membersContainer = null!;
    public Label raidInfo = null!;
    public Label raidTimeLeft = null!;

    /// <summary>At most one a player.</summary>
    [NotAuthored] public List<RaidMemberContainer> members = [];

    public void SetRaidInfo(int raidLevel) => raidInfo.Text = ST.GetLocalizedString(LocalizationTable.Clan, "raid_level_x", raidLevel);

    public void SetRaidTimeLeft(int seconds) => raidTimeLeft.Text = $"{ST.Text("time_left")}: {ST.FormatSecondsNoZero(seconds)}";

    /// <summary>Null when the player has a row already.</summary>
    public RaidMemberContainer? AddMember(string pId, string pName, int avatarIndex, float maxHp, float currentHp)
    {
        if (members.Exists(member => member.playerId == pId))
            return null;
        var row = memberPrefab.Instantiate(membersContainer);
        row.SetUp(pId, pName, avatarIndex, maxHp, currentHp);
        members.Add(row);
        return row;
    }

    public void RemoveMember(string pId)
    {
        if (members.Find(member => member.playerId == pId) is not { } row)
            return;
        members.Remove(row);
        row.Object.Destroy();
    }
}
