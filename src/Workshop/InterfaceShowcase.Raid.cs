namespace Workshop;

public partial class InterfaceShowcase
{
    private static readonly (string Name, float Health, float Damage)[] raiders =
    [
        ("Ann", 812, 18_400_000), ("Benedict the Bold", 240, 7_250_000), ("Zoë", 0, 960_000)
    ];

    /// <summary>Shows the panel with the members and the remaining time, which is visible during a raid.</summary>
    public void Raid() => ShowRaid(raiders.Length).Forget();

    public void RaidOf(int count) => ShowRaid(count).Forget();

    public void RaidWon() => ShowRaidEnd(RaidEndState.Win, 18_400_000).Forget();

    public void RaidLost() => ShowRaidEnd(RaidEndState.Defeat, 960_000).Forget();

    private static async Task ShowRaid(int count)
    {
        if (await UI.ShowInRaidPanel() is not { } panel)
            return;
        // In the game, the panel is behind all menus. Here it must be in front.
        panel.Transform.SetParent(UI.OverlayCanvasRect, keepWorldPose: false);
        panel.SetRaidInfo(7);
        panel.SetRaidTimeLeft(42);
        for (int i = 0; i < count; i++)
        {
            var (name, health, damage) = raiders[i % raiders.Length];
            panel.AddMember($"{i}", name, i, 1000, health)?.UpdateSelf(health, damage);
        }
    }

    private static async Task ShowRaidEnd(RaidEndState state, long damage) => (await UI.ShowRaidEndPanel())?.SetUp(
        state, damage, 7, onLeaveClick: null, state == RaidEndState.Defeat ? ST.Text("boss_advice_BossElderDragon") : "");
}
