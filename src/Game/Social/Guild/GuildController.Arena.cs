using System.Collections;
using System.Numerics;

namespace Game;

// The fight in the raid's arena. Every player fights a separate copy of the boss, but the server keeps one health value for all of them.
public partial class GuildController
{
    private const float guildBossTick = GuildRaidStatus.ReportSeconds;
    private const float NotificationSeconds = 2.5f;
    private const float EndScreenDelay = 2;

    /// <summary>Fraction (0 to 1) of the hero's maximum health above which a hit is weakened.</summary>
    private const float HeavyHitShare = 0.25f;

    /// <summary>How long the player should need to kill an enemy summoned by the boss, in seconds. The whole fight only lasts a minute.</summary>
    private const float SummonSeconds = 1;

    private static readonly Color urgentColor = new(1, 0.5f, 0);

    private readonly List<GuildRaidMemberPresentation> guildRaidMemberVisuals = [];

    /// <summary>IDs of the members whose wisps are still loading.</summary>
    private readonly HashSet<string> loadingWisps = [];

    /// <summary>Whether the arena is ready and the fight hasn't ended.</summary>
    private bool isInRaid;

    /// <summary>Why the player was removed from the raid, or null. This can happen before the arena is ready.</summary>
    private GuildRaidRemoveReason? removal;

    private EnemyBoss? activeClanBoss;
    private InRaidPanel? activeInRaidPanel;
    private DateTime guildRaidStartTime;

    /// <summary>Server time at which the connection was lost during the fight, or null.</summary>
    private DateTime? disconnectedAt;

    /// <summary>Remaining seconds that the panel shows.</summary>
    private int shownTimeLeft;

    private float guildBossTickTimer;

    /// <summary>Damage dealt since the last report to the server.</summary>
    private float accumulatedDamageDone;

    /// <summary>A member who takes part in the raid. The wisp marks the member's position, and is null for the player.</summary>
    private sealed record GuildRaidMemberPresentation(string playerId, PlayerWispController? wisp, RaidMemberContainer? memberUI);

    /// <summary>Returns the remaining time in whole seconds. Each player's time starts when their own arena is ready.</summary>
    public int GetTimeLeftInRaid() => RaidDuration - (int)(ZavikTimeManager.ServerTime - guildRaidStartTime).TotalSeconds;

    /// <summary>Prepares the hero and the arena once the scene has loaded.</summary>
    public void JoinGuildRaidClient()
    {
        if (RaidToEnter() is not { } raid)
            return;
        int level = (int)raid.Level;
        foreach (var affix in GameProgressConfig.GuildSettings.BossCalculator.GetAffixesForLevel(level))
            Hub.affixController.StartAffix(affix);
        Hub.player.Disable(true);
        Hub.player.HolsterWeapons(true);
        this.CallAfter(() => SetUpArena(raid, level).Forget(), 0.75f);
    }

    /// <param name="onEnd">Called with whether the hero has returned to the open world.</param>
    public void EndClanRaid(Action<bool>? onEnd)
    {
        OnGuildControllerUpdate -= GuildBossUpdate;
        Hub.player.OnDeath -= OnPlayerDeath;
        ST.EnemyManager.OnEnemySpawn -= WeakenSummon;
        foreach (var member in guildRaidMemberVisuals)
        {
            member.wisp.OrNull()?.Object.Destroy();
            member.memberUI.OrNull()?.Object.Destroy();
        }
        guildRaidMemberVisuals.Clear();
        loadingWisps.Clear();
        activeInRaidPanel.OrNull()?.Object.Destroy();
        activeClanBoss.OrNull()?.Object.Destroy();
        activeInRaidPanel = null;
        activeClanBoss = null;
        isInRaid = startingGuildRaid = attemptingToJoinRaid = false;
        Hub.EndClanRaid(exited => onEnd?.Invoke(exited));
    }

    private async Task SetUpArena(GuildRaidStatus raid, int level)
    {
        var position = GameProgressConfig.GuildSettings.BossCalculator.GetBossSpawnPos;
        var rotation = Rotations.Look(GameProgressConfig.GuildSettings.BossCalculator.GetPlayerSpawnPos - position);
        var boss = (EnemyBoss)ST.EnemyManager.InstantiateEnemy(
            GameProgressConfig.GuildSettings.BossCalculator.GetClanBossType(level), position, rotation, parent: null,
            GameProgressConfig.GuildSettings.BossCalculator.GetBossLevel(level), chanceToSpawnGoblin: false);
        activeClanBoss = boss;
        ST.EnemyManager.OnEnemySpawn += WeakenSummon;

        // Discard hits from the end of an earlier raid that were never reported.
        accumulatedDamageDone = guildBossTickTimer = 0;
        boss.bossDisabledForRaid = boss.actualDamageTakenPrevented = true;
        boss.SetImmune(true);
        boss.OnGetHitProvidesDamage += OnActiveClanBossGetHit;
        Run(SetBossHealth(boss, raid.Boss));

        var panel = await ST.UIManager.ShowInRaidPanel();
        if (!this.Alive() || activeClanBoss != boss)
        {
            panel.OrNull()?.Object.Destroy();
            return;
        }
        activeInRaidPanel = panel;
        // A player who returns after losing the connection only has the remaining time.
        guildRaidStartTime = ZavikTimeManager.ServerTime.AddSeconds(-(OwnRecord?.SecondsSpentInside ?? 0));
        disconnectedAt = null;
        panel?.SetRaidInfo(level);
        panel?.SetRaidTimeLeft(shownTimeLeft = GetTimeLeftInRaid());
        foreach (string id in raid.ActivePlayers.ToList())
            if (id != OwnId && IsMemberExists(id) && raid.PlayerStats.TryGetValue(id, out var record))
                AddRaidMember(id, record).Forget();
        isInRaid = true;
        Hub.player.OnDeath += OnPlayerDeath;
        OnGuildControllerUpdate += GuildBossUpdate;
        if (removal is { } reason)
            OnRemovedFromGuildRaid(new() { Reason = reason });
    }

    /// <summary>Sets the boss's health to the server's values. Waits first, because the boss initially gets the health of its level.</summary>
    private static IEnumerator SetBossHealth(EnemyBoss boss, GuildRaidBoss health)
    {
        yield return Wait.EndOfFrame;
        yield return Wait.EndOfFrame;
        if (!boss.Alive())
            yield break;
        boss.stats.SetStat(Stat.MaxHp, health.MaxHp);
        boss.stats.SetStat(Stat.CurrentHp, health.Hp);
    }

    private void OnReady()
    {
        var hero = Hub.player;
        hero.cantMoveByInput = true;
        ST.UIManager.headerController.OrNull()?.SwitchToGameView();
        // The name of the region would overlap the text below.
        Hub.regionController.HideRegionNotification();
        ST.UIManager.ShowAnimatedNotification(ST.Text("get_ready"), Color.Green, 2);
        this.CallAfter(() => ST.UIManager.ShowCountdownNumber(3), 0.1f);
        this.CallAfter(() => ST.UIManager.ShowCountdownNumber(2), 1.05f);
        this.CallAfter(() =>
        {
            ST.UIManager.ShowCountdownNumber(1);
            hero.EnableResImmunity();
        }, 2);
        this.CallAfter(() =>
        {
            hero.cantMoveByInput = removal is not null;
            hero.Disable(false);
            hero.HoldBody(hero, false);
            hero.HolsterWeapons(false);
            if (removal is null)
                activeClanBoss.OrNull()?.SetImmune(false);
        }, 3.1f);
        this.CallAfter(() =>
        {
            if (removal is not null || !activeClanBoss.Alive())
                return;
            activeClanBoss.bossDisabledForRaid = false;
            WeakenBoss(activeClanBoss, hero);
            activeClanBoss.InCombat(hero, alsopullCloseEnemies: false);
        }, 3.2f);
    }

    /// <summary>
    /// Weakens the boss's attacks for heroes who couldn't survive them. The strongest members choose the raid's level, but the others should be able to
    /// take part. An attack that would be 1,000 times too strong is then only twice as strong as it should be.
    /// </summary>
    internal static void WeakenBoss(EnemyBoss boss, QVActor hero)
    {
        boss.localDamage = 1;
        float cost = hero.ProcessArmor(boss.GetDamage(), 0) / (HeavyHitShare * hero.stats.GetActualStatCapped(Stat.MaxHp));
        if (cost > 1)
            boss.localDamage = MathF.Pow(cost, 0.1f) / cost;
    }

    /// <summary>
    /// Adapts an enemy summoned by the boss to the hero's strength. It has the boss's level, so it would otherwise kill weak heroes with one hit, and
    /// protect the boss until the time is up.
    /// </summary>
    private void WeakenSummon(Enemy summon)
    {
        if (!summon.isSummon || !activeClanBoss.Alive())
            return;
        float dealtInSecond = (OwnRecord?.TotalDamage ?? 0) / Math.Max(1f, RaidDuration - GetTimeLeftInRaid());
        float health = GameProgressConfig.CalculateMobHp(summon.genericType, summon.level);
        summon.localHealth = Math.Min(1, Math.Max(1, SummonSeconds * dealtInSecond) / health);
        summon.localDamage = activeClanBoss.localDamage;
    }

    private void GuildBossUpdate()
    {
        if (!isInRaid || !activeClanBoss.Alive() || GetActiveRaidStatus() is not { } raid)
            return;
        SkipInterruption();
        DecreaseTimeLeft();
        foreach (string id in raid.ActivePlayers)
            if (raid.PlayerStats.TryGetValue(id, out var record))
                Show(id, record);
        guildBossTickTimer += Time.Step;
        if (guildBossTickTimer < guildBossTick)
            return;
        guildBossTickTimer = 0;
        SendGuildBossUpdate();
    }

    private void SendGuildBossUpdate()
    {
        Server.SendUpdatePlayerGuildRaidStatus(new()
        {
            DamageDone = (long)accumulatedDamageDone,
            Hp = (uint)Math.Max(0, Hub.player.stats.GetActualStatCapped(Stat.CurrentHp)),
            Position = ToPlayerPosition(Hub.player.Transform.Position),
        });
        accumulatedDamageDone = 0;
    }

    /// <summary>Counts the damage dealt to the boss. Hits on its shield don't count.</summary>
    private void OnActiveClanBossGetHit(float amount)
    {
        if (activeClanBoss is { IsShieldUp: false })
            accumulatedDamageDone += amount;
    }

    private void Show(string id, GuildRaidPlayer record)
    {
        if (FindMember(id) is not { } member)
        {
            if (!loadingWisps.Contains(id))
                AddRaidMember(id, record).Forget();
            return;
        }
        if (member.wisp.Alive())
            member.wisp.Transform.Position = Glide(member.wisp.Transform.Position, PlayerPosToVector3(record.Position));
        member.memberUI.OrNull()?.UpdateSelf(record.Hp, record.TotalDamage);
    }

    private GuildRaidMemberPresentation? FindMember(string id)
    {
        foreach (var member in guildRaidMemberVisuals)
            if (member.playerId == id)
                return member;
        return null;
    }

    /// <summary>
    /// Returns the next position on the way to a target. The speed increases with the distance, but each frame covers at most a tenth of it.
    /// </summary>
    private static Vector3 Glide(Vector3 from, Vector3 to)
    {
        float distance = Vector3.Distance(from, to);
        float maxDistance = Math.Clamp(4 * distance, 6, 50) * Time.Step;
        return distance == 0 ? to : Vector3.Lerp(from, to, Math.Min(0.1f, maxDistance / distance));
    }

    private async Task AddRaidMember(string playerId, GuildRaidPlayer record)
    {
        if (GetGuildMemberData(playerId) is not { } member || activeInRaidPanel is not { } panel || !panel.Alive()
            || FindMember(playerId) is not null || !loadingWisps.Add(playerId))
            return;
        PlayerWispController? wisp = null;
        int avatar = (int)member.PlayerAvatarIndex;
        if (playerId != OwnId)
            wisp = await Hub.SpawnWisp(playerId, PlayerPosToVector3(record.Position), member.PlayerName, avatar);

        // The member may have left in the meantime, or the raid may have ended.
        if (loadingWisps.Remove(playerId) && panel.Alive() && panel == activeInRaidPanel)
            guildRaidMemberVisuals.Add(new(playerId, wisp, panel.AddMember(playerId, member.PlayerName, avatar, record.MaxHp, record.Hp)));
        else
            wisp.OrNull()?.Object.Destroy();
    }

    private void RemoveRaidMember(string playerId)
    {
        loadingWisps.Remove(playerId);
        if (FindMember(playerId) is not { } member)
            return;
        member.wisp.OrNull()?.Object.Destroy();
        activeInRaidPanel.OrNull()?.RemoveMember(playerId);
        guildRaidMemberVisuals.Remove(member);
    }

    private void OnGuildRaidTick(GuildRaidTickData data)
    {
        if (!isInRaid || !activeClanBoss.Alive() || GetActiveRaidStatus() is not { } raid || Hub.gameMode != GameMode.ClanRaid)
            return;
        if (activeClanBoss.CanTakeDamage)
            activeClanBoss.stats.SetStat(Stat.CurrentHp, data.BossHp);
        foreach (var record in data.ActivePlayers)
            if (raid.PlayerStats.ContainsKey(record.Id))
                raid.PlayerStats[record.Id] = record;
    }

    /// <summary>Gives the player the time back in which the game was disconnected and therefore paused. The server does the same.</summary>
    private void SkipInterruption()
    {
        if (!Server.ConnectedAndLoggedIn)
            disconnectedAt ??= ZavikTimeManager.ServerTime;
        else if (disconnectedAt is { } time)
        {
            guildRaidStartTime += ZavikTimeManager.ServerTime - time;
            disconnectedAt = null;
        }
    }

    private void DecreaseTimeLeft()
    {
        // Check this every frame. The server regularly corrects the game's clock, so checking once per second would skip some numbers and repeat others.
        int remaining = GetTimeLeftInRaid();
        if (remaining >= shownTimeLeft || Time.Scale == 0 || !activeInRaidPanel.Alive())
            return;
        shownTimeLeft = remaining;
        activeInRaidPanel.SetRaidTimeLeft(remaining);
        if (remaining == 60)
            ST.UIManager.ShowAnimatedNotification(ST.Text("you_have_x_time", ST.FormatSeconds(remaining)), Color.Green, NotificationSeconds);
        else if (remaining == 10)
            ST.UIManager.ShowAnimatedNotification(ST.Text("ends_in", ST.FormatSeconds(remaining)), urgentColor, NotificationSeconds);
        else if (remaining is >= 1 and <= 5)
            ST.UIManager.ShowCountdownNumber(remaining);
        else if (remaining <= 0)
            OnRemovedFromGuildRaid(new() { Reason = GuildRaidRemoveReason.Timeout });
    }

    private void OnPlayerDeath()
    {
        Server.SendExitGuildRaid();
        if (OwnRecord is { } own)
            own.Hp = 0;
    }

    private GuildRaidPlayer? OwnRecord => GetActiveRaidStatus()?.PlayerStats.GetValueOrDefault(OwnId ?? "");

    private void OnGuildRaidCompleted(GuildRaidCompletedData data)
    {
        if (!activeClanBoss.Alive() || GetActiveRaidStatus() is null)
            return;
        activeGuildRaidInfo.RaidStatus = data.RaidStatus;
        // Show the final values. They include the last hits, which the server doesn't report separately.
        foreach (var (id, record) in data.RaidStatus.PlayerStats)
            FindMember(id)?.memberUI.OrNull()?.UpdateSelf(record.Hp, record.TotalDamage);
        ClanNotification(Clan("raid_defeated_notification", data.RaidStatus.Level), ClanNotificationType.Info);
        if (!activeClanBoss.IsDead)
            activeClanBoss.DieInstantly();
    }

    private void OnRemovedFromGuildRaid(RemovedFromGuildRaidData data)
    {
        removal = data.Reason;
        if (!isInRaid)
        {
            // If the hero has gone elsewhere since the server let the player in, allow the player to join again.
            if (Hub.gameMode != GameMode.ClanRaid)
                attemptingToJoinRaid = false;
            return;
        }
        activeClanBoss.OrNull()?.DisableBossBySystem();
        var (state, text, color) = data.Reason switch
        {
            GuildRaidRemoveReason.Exit => (RaidEndState.Defeat, "defeat", Color.Red),
            GuildRaidRemoveReason.RaidCompleted => (RaidEndState.Win, "victory", Color.Green),
            GuildRaidRemoveReason.Timeout => (RaidEndState.TimeOut, "time_is_up", urgentColor),
            GuildRaidRemoveReason.GuildDisbanded or GuildRaidRemoveReason.PlayerLeftGuild or GuildRaidRemoveReason.PeriodExpired =>
                (RaidEndState.Kicked, "time_is_up", Color.Red),
            _ => throw new ArgumentOutOfRangeException(nameof(data), data.Reason, null),
        };
        ST.UIManager.ShowAnimatedNotification(ST.Text(text), color, NotificationSeconds);
        long damage = OwnRecord?.TotalDamage ?? 0;
        int level = (int)(GetActiveRaidStatus()?.Level ?? 0);
        Hub.affixController.ResetAffixes();
        Hub.player.cantMoveByInput = true;
        Hub.player.StopMoving();
        isInRaid = false;
        activeInRaidPanel.OrNull()?.SetRaidTimeLeft(0);
        this.CallAfter(() => ShowEnd(data.Reason, state, damage, level).Forget(), EndScreenDelay);
    }

    private async Task ShowEnd(GuildRaidRemoveReason reason, RaidEndState state, long damage, int level)
    {
        var screen = await ST.UIManager.ShowRaidEndPanel();
        if (reason == GuildRaidRemoveReason.Exit && !Hub.player.IsDead)
            ClanNotification(Clan("leaving_the_raid"), ClanNotificationType.Info);
        else if (reason == GuildRaidRemoveReason.RaidCompleted)
            ClanNotification(ST.Text("victory"), ClanNotificationType.Info);
        screen?.SetUp(state, damage, level, () => EndClanRaid(Hub.player.ReviveAfterExit), Hub.player.IsDead ? Hub.player.TakeAdviceAfterDeath() ?? "" : "");
    }
}
