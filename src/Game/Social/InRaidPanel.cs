using System.Numerics;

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

    private VerticalGroup rows = null!;
    private (Vector2 Window, int Members, float Top) fittedFor;

    protected override void Created() => rows = membersContainer.Get<VerticalGroup>()!;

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

    protected override void Frame() => Fit();

    /// <summary>A large party stands in several columns, and smaller: all of it stays in the window. What works on the hero has its place above it.</summary>
    private void Fit()
    {
        const float readable = 0.75f, margin = 24, widestShare = 0.5f;
        var window = ((RectTransform)Transform).Size;
        var raiders = (RectTransform)membersContainer.Parent!;
        float top = !SaveManager.options.auraTrackersOn ? -380 : Canvas.IsWide ? -490 : -780;
        if (fittedFor == (window, members.Count, top))
            return;
        fittedFor = (window, members.Count, top);
        raiders.AnchoredPosition = raiders.AnchoredPosition with { Y = top };
        if (members.Count == 0)
            return;
        var corner = raiders.AnchoredPosition + membersContainer.AnchoredPosition;
        var room = new Vector2(window.X * widestShare, window.Y + corner.Y - margin);
        var row = ((RectTransform)members[0].Transform).Size + new Vector2(rows.Spacing);
        int columns = 1;
        while (SizeWith(columns) is < readable and var size && SizeWith(columns + 1) > size)
            columns++;
        rows.Columns = columns;
        membersContainer.Size = membersContainer.Size with { X = columns * row.X - rows.Spacing };
        membersContainer.LocalScale = new(SizeWith(columns));

        float SizeWith(int columns) => MathF.Min(1, MathF.Min(room.X / (columns * row.X), room.Y / ((members.Count + columns - 1) / columns * row.Y)));
    }
}
