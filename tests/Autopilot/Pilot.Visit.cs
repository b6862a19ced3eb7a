using System.Diagnostics;
using System.Numerics;

namespace Autopilot;

// Playing a single run of a game mode, to measure it.
internal sealed partial class Pilot
{
    /// <summary>Plays a run of a game mode. In the labyrinth, the hero goes straight to the boss and leaves after defeating it.</summary>
    /// <param name="level">The level that the game shows to the player. In the rift, 0 means the suggested level.</param>
    /// <param name="time">Maximum real time.</param>
    public void Visit(GameMode mode, int level, TimeSpan time)
    {
        var watch = Stopwatch.StartNew();
        TestInput.Wait(4);
        Hero.coreAbilities.HealPercentage(100, shouldVfx: false, shouldSfx: false);
        Upkeep.ImproveHero();
        if (mode == GameMode.ClanRaid)
            StartRaid((uint)level);
        else
        {
            Unlock(mode, level);
            EnterFromMenu(mode, level);
        }
        Console.WriteLine($"{mode} {level}, the hero {Hub.playerLevelController.playerLevel}, {Hero.GetDamage():N0} damage per hit, "
            + $"power {ST.SaveManager.playerAccountData.lastHeroPower:N0}");
        string? result = null;
        while (watch.Elapsed < time && Hub.gameMode != GameMode.OpenWorld)
        {
            PlayFrame();
            result ??= DescribeResult();
        }
        Hold(default);
        Console.WriteLine(Hub.gameMode == GameMode.OpenWorld
            ? $"Back in the world: {string.Join(", ", notes.Append(result).OfType<string>())}"
            : $"Still there: {Describe()}");
    }

    /// <summary>Describes the result of a raid or of a run in the proving grounds. Returns null before its end, and in other game modes.</summary>
    private static string? DescribeResult() => Hub.provingGroundsController is { isActive: true, provingGroundsEnded: true } grounds
        ? $"wave {grounds.GetCurrentWave()}, {grounds.activeTotalKillCount} kills, {grounds.rewardGained} soul gems, "
            + $"{Hero.CurrentHealthPercent:N0} % of his health left"
        : Scene.FindFirst<RaidEndUIController>()?.mainTitle.Text;

    /// <summary>Marks the levels below this one as completed, so that the hero can enter it.</summary>
    private static void Unlock(GameMode mode, int level)
    {
        var progress = ST.SaveManager.playerProgressData;
        if (mode == GameMode.EternalRift)
            progress.eternalRiftData.highestCompletedLevel = Math.Max(progress.eternalRiftData.highestCompletedLevel, level - 1);
        else if (mode == GameMode.BossTower)
            progress.bossTowerData.highestCompletedLevel = Math.Max(progress.bossTowerData.highestCompletedLevel, level - 2);
        else if (mode == GameMode.Labyrinth)
            progress.labyrinthData.SetHighestLevel(level);
    }

    /// <summary>Starts a raid and waits until the hero is in the arena. If the player isn't in a guild, founds one.</summary>
    /// <param name="level">If this is 0, the player joins the strongest guild that accepts them, and the raid that its leader has started.</param>
    private static void StartRaid(uint level)
    {
        const double timeout = 100;
        var guild = Hub.guildController;
        if (!IsMember() && level > 0)
            ST.GameServerManager!.SendCreateGuild("Autopilots", "AUTO", "", 0, 0, IngameLanguage.English);
        else if (!IsMember())
        {
            long power = ST.SaveManager.playerAccountData.maxHeroPower;
            ST.GameServerManager!.OnSearchGuildResult += found => ST.GameServerManager.SendGuildApplication(
                found.Guilds.First(other => other.GuildMinimumAttackPowerToApply <= power).GuildId);
            ST.GameServerManager.SendSearchGuild(guildName: null, language: null, onlyGuildsWithEmptySlots: true, onlyGuildsWithCloseAttackPower: false);
        }
        Hand.WaitFor(IsMember, timeout);
        if (level == 0)
            TestInput.Wait(70);
        ST.GameServerManager!.SendViewGuildRaidInfo();
        Hand.WaitFor(() => guild.GetActiveRaidInfo().CurrentDailyPeriod > 0, timeout);
        Console.WriteLine($"{guild.GetPlayerGuildData()?.GuildName}: {guild.GetActiveRaidStatus()?.Level}, {guild.GetActiveRaidStatus()?.Boss.Hp:N0}");
        if (guild.GetActiveRaidInfo().IsRaidExistOrExpired)
            guild.StartGuildRaid(level);
        Hand.WaitFor(() => !guild.GetActiveRaidInfo().IsRaidExistOrExpired, timeout);
        guild.JoinGuildRaidServer();
        Hand.WaitFor(() => Hub.gameMode == GameMode.ClanRaid, timeout);

        bool IsMember() => guild.GetPlayerGuildData() is not null;
    }
}
