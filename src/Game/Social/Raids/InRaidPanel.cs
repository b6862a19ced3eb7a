using System.Numerics;

namespace Game;

/// <summary>Shown during a guild raid: the raid's level, the remaining time and the participants.</summary>
public class InRaidPanel : Component
{
    public RaidMemberContainer memberPrefab = null!;
    public RectTransform membersContainer = null!;
    public Label raidInfo = null!;
    public Label raidTimeLeft = null!;

    /// <summary>One row for each participant.</summary>
    [NotAuthored] public List<RaidMemberContainer> members = [];

    private VerticalGroup rows = null!;
    private (Vector2 Window, int Members, float Top) fittedFor;

    protected override void Created() => rows = membersContainer.Get<VerticalGroup>()!;

    public void SetRaidInfo(int raidLevel) => raidInfo.Text = ST.GetLocalizedString(LocalizationTable.Clan, "raid_level_x", raidLevel);

    public void SetRaidTimeLeft(int seconds) => raidTimeLeft.Text = $"{ST.Text("time_left")}: {ST.FormatSecondsNoZero(seconds)}";

    /// <summary>Adds a row for a participant, or returns null if there already is one.</summary>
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

    /// <summary>
    /// Fits the rows into the window. If there are many, they are split into several columns and scaled down. The aura trackers need the space above
    /// them.
    /// </summary>
    private void Fit()
    {
        const float minScale = 0.75f, margin = 24, maxWidthShare = 0.5f;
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
        var space = new Vector2(window.X * maxWidthShare, window.Y + corner.Y - margin);
        var row = ((RectTransform)members[0].Transform).Size + new Vector2(rows.Spacing);
        int columns = 1;
        while (ScaleFor(columns) is < minScale and var scale && ScaleFor(columns + 1) > scale)
            columns++;
        rows.Columns = columns;
        membersContainer.Size = membersContainer.Size with { X = columns * row.X - rows.Spacing };
        membersContainer.LocalScale = new(ScaleFor(columns));

        float ScaleFor(int columns) => MathF.Min(1, MathF.Min(space.X / (columns * row.X), space.Y / ((members.Count + columns - 1) / columns * row.Y)));
    }
}
