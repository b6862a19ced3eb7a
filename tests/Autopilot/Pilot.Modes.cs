using System.Diagnostics;
using System.Numerics;

namespace Autopilot;

// Playing a single run of a game mode.
internal sealed partial class Pilot
{
    /// <summary>Plays a run of a game mode. In the labyrinth, the hero goes straight to the boss and leaves after defeating it.</summary>
    /// <param name="level">The level that the game shows to the player. In the rift, 0 means the suggested level.</param>
    /// <param name="time">Maximum real time.</param>
    public void Visit(GameMode mode, int level, TimeSpan time)
    {
        var watch = Stopwatch.StartNew();
        for (double arrived = Time.Now; Time.Now - arrived < 4;)
            session.Step();
        Hero.coreAbilities.HealPercentage(100, false, false);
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
        // In the labyrinth: whether the hero has been moved to the boss. In other modes: whether the results have been recorded.
        bool isThere = false;
        while (watch.Elapsed < time && Hub.gameMode != GameMode.OpenWorld)
        {
            if (Time.Frame % FramesPerDecision == 0)
            {
                Think();
                if (mode == GameMode.Labyrinth)
                    isThere = PlayLabyrinth(isThere);
                if (mode == GameMode.ProvingGrounds)
                    isThere = PlayProvingGrounds(isThere);
                if (Scene.FindFirst<RaidEndUIController>() is { } raid)
                {
                    if (!isThere)
                        notes.Add(raid.mainTitle.Text);
                    isThere = true;
                    Tap(raid.leaveButton.Object);
                }
            }
            if (Hero.CanOperate && Fight() is { } place)
                goalPosition = place;
            if (ReportInterval > 0 && Time.Frame % (30 * ReportInterval) == 0)
                Console.WriteLine(Describe());
            Steer();
            session.Step();
        }
        Hold(default);
        Console.WriteLine(Hub.gameMode == GameMode.OpenWorld ? $"Back in the world: {string.Join(", ", notes)}" : $"Still there: {Describe()}");
    }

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
    private void StartRaid(uint level)
    {
        var guild = Hub.guildController;
        if (!IsMember() && level > 0)
            ST.GameServerManager!.SendCreateGuild("Autopilots", "AUTO", "", 0, 0, IngameLanguage.English);
        else if (!IsMember())
        {
            long power = ST.SaveManager.playerAccountData.maxHeroPower;
            ST.GameServerManager!.OnSearchGuildResult += found => ST.GameServerManager.SendGuildApplication(
                found.Guilds.First(other => other.GuildMinimumAttackPowerToApply <= power).GuildId);
            ST.GameServerManager.SendSearchGuild(null, null, onlyGuildsWithEmptySlots: true, onlyGuildsWithCloseAttackPower: false);
        }
        Until(IsMember);
        if (level == 0)
            for (double joined = Time.Now; Time.Now - joined < 70;)
                session.Step();
        ST.GameServerManager!.SendViewGuildRaidInfo();
        Until(() => guild.GetActiveRaidInfo().CurrentDailyPeriod > 0);
        Console.WriteLine($"{guild.GetPlayerGuildData()?.GuildName}: {guild.GetActiveRaidStatus()?.Level}, {guild.GetActiveRaidStatus()?.Boss.Hp:N0}");
        if (guild.GetActiveRaidInfo().IsRaidExistOrExpired)
            guild.StartGuildRaid(level);
        Until(() => !guild.GetActiveRaidInfo().IsRaidExistOrExpired);
        guild.JoinGuildRaidServer();
        Until(() => Hub.gameMode == GameMode.ClanRaid);

        bool IsMember() => guild.GetPlayerGuildData() is not null;

        void Until(Func<bool> condition)
        {
            for (double began = Time.Now; !condition() && Time.Now - began < 100;)
                session.Step();
        }
    }

    /// <summary>Plays in the proving grounds. Records the results when the run has ended, and then returns true.</summary>
    private bool PlayProvingGrounds(bool isThere)
    {
        var grounds = Hub.provingGroundsController;
        if (!grounds.isActive)
            Tap("ReadyButton");
        else if (grounds.provingGroundsEnded && !isThere)
        {
            notes.Add($"wave {grounds.GetCurrentWave()}, {grounds.activeTotalKillCount} kills, {grounds.rewardGained} soul gems, "
                + $"{Hero.CurrentHealthPercent:N0} % of his health left");
            return true;
        }
        else if (Scene.FindFirst<ProvingGroundsEndUi>() is { continueButton.Object.Active: true } end)
            Tap(end.continueButton.Object);
        else if (Hero.targeter!.activeTargets.Count == 0)
            goalPosition = ST.EnemyManager.activeEnemies.Where(enemy => !enemy.isDead).MinBy(
                enemy => Vector3.DistanceSquared(enemy.Transform.Position, Hero.Transform.Position))?.Transform.Position;
        if (ReportInterval > 0 && grounds.waveActive && Time.Frame % 300 == 0)
            Console.WriteLine($"{grounds.activeWaveKillCount} kills, {ST.UIManager.headerController!.timeLeftController.GetTimeLeft():N0} s left, "
                + $"{Hero.CurrentHealthPercent:N0} %");
        return isThere;
    }

    /// <summary>Moves the hero to the boss of the labyrinth, and leaves it after the victory. Returns whether the hero has been moved to the boss.</summary>
    private bool PlayLabyrinth(bool isThere)
    {
        var labyrinth = Hub.labyrinthController;
        if (Scene.FindFirst<LabyrinthEndUiController>() is { } result)
            Tap(result.leaveButton.Object);
        else if (!labyrinth.labyrinthStarted)
            Tap("ReadyButton");
        else if (!isThere && Hero.CanOperate)
        {
            Hero.Teleport(labyrinth.GetActiveLabyrinth()!.bossPosition + new Vector3(0, 0.5f, -14), isWithLoading: false);
            return true;
        }
        else if (labyrinth.bossKilled > 0)
            goalPosition = Scene.FindFirst<WayHome>() is { } portal ? GoAndAccept(portal.Transform.Position) : null;
        else if (isThere && opponent is null)
            goalPosition = Scene.FindFirst<EnemyBoss>()?.Transform.Position;
        return isThere;
    }
}
