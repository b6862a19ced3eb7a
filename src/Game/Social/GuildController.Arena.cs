using System.Collections;
using System.Numerics;

namespace Game;

// The fight in the raid's arena. Every game fights its own copy of the boss, whose health is the server's.
public partial class GuildController
{
    private const float guildBossTick = GuildRaidStatus.ReportSeconds;
    private const float NoticeSeconds = 2.5f;
    private const float EndScreenDelay = 2;

    /// <summary>A blow is heavy from this share of the hero's health on.</summary>
    private const float HeavyBlow = 0.25f;

    /// <summary>Seconds for which an enemy called by the boss withstands the raider, whose whole fight takes a minute.</summary>
    private const float CalledSeconds = 1;

    private static readonly Color urgent = new(1, 0.5f, 0);

    private readonly List<GuildRaidMemberPresentation> guildRaidMemberVisuals = [];

    /// <summary>Their light is still loading.</summary>
    private readonly HashSet<string> arriving = [];

    /// <summary>The arena stands, and the fight runs.</summary>
    private bool isInRaid;

    /// <summary>How it ended; perhaps before the arena stands.</summary>
    private GuildRaidRemoveReason? removal;

    private EnemyBoss? activeClanBoss;
    private InRaidPanel? activeInRaidPanel;
    private DateTime guildRaidStartTime;
    private float timeAccumulator;
    private float guildBossTickTimer;

    /// <summary>Since the last report.</summary>
    private float accumulatedDamageDone;

    /// <summary>A member who takes part: the light that marks his place, none for the player himself, and his row.</summary>
    private sealed record GuildRaidMemberPresentation(string playerId, PlayerWispController? wisp, RaidMemberContainer? memberUI);

    /// <summary>Whole seconds; everybody's own time begins when his arena stands.</summary>
    public int GetTimeLeftInRaid() => RaidDuration - (int)(ZavikTimeManager.ServerTime - guildRaidStartTime).TotalSeconds;

    /// <summary>The arena has loaded.</summary>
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

    /// <summary>Leaves the arena.</summary>
    /// <param name="onEnd">Hears whether the world was reached.</param>
    public void EndClanRaid(Action<bool>? onEnd)
    {
        OnGuildControllerUpdate -= GuildBossUpdate;
        Hub.player.OnDeath -= OnPlayerDeath;
        ST.EnemyManager.OnEnemySpawn -= SoftenCalled;
        foreach (var shown in guildRaidMemberVisuals)
        {
            shown.wisp.OrNull()?.Object.Destroy();
            shown.memberUI.OrNull()?.Object.Destroy();
        }
        guildRaidMemberVisuals.Clear();
        arriving.Clear();
        activeInRaidPanel.OrNull()?.Object.Destroy();
        activeClanBoss.OrNull()?.Object.Destroy();
        (activeInRaidPanel, activeClanBoss) = (null, null);
        isInRaid = startingGuildRaid = attemptingToJoinRaid = false;
        Hub.EndClanRaid(exited => onEnd?.Invoke(exited));
    }

    private async Task SetUpArena(GuildRaidStatus raid, int level)
    {
        var place = GameProgressConfig.GuildSettings.BossCalculator.GetBossSpawnPos;
        var turn = Rotations.Look(GameProgressConfig.GuildSettings.BossCalculator.GetPlayerSpawnPos - place);
        var boss = (EnemyBoss)ST.EnemyManager.InstantiateEnemy(
            GameProgressConfig.GuildSettings.BossCalculator.GetClanBossType(level), place, turn, null,
            GameProgressConfig.GuildSettings.BossCalculator.GetBossLevel(level), chanceToSpawnGoblin: false);
        activeClanBoss = boss;
        ST.EnemyManager.OnEnemySpawn += SoftenCalled;

        // The last hits of an earlier raid were never reported.
        accumulatedDamageDone = guildBossTickTimer = timeAccumulator = 0;
        boss.bossDisabledForRaid = boss.actualDamageTakenPrevented = true;
        boss.SetImmune(true);
        boss.OnGetHitProvidesDamage += OnActiveClanBossGetHit;
        Run(GiveHealth(boss, raid.Boss));

        var panel = await ST.UIManager.ShowInRaidPanel();
        if (!this.Alive() || activeClanBoss != boss)
        {
            panel.OrNull()?.Object.Destroy();
            return;
        }
        activeInRaidPanel = panel;
        // Who has dropped out has less left.
        guildRaidStartTime = ZavikTimeManager.ServerTime.AddSeconds(-(OwnRecord?.SecondsSpentInside ?? 0));
        panel?.SetRaidInfo(level);
        panel?.SetRaidTimeLeft(GetTimeLeftInRaid());
        foreach (string id in raid.ActivePlayers.ToList())
            if (id != OwnId && IsMemberExists(id) && raid.PlayerStats.TryGetValue(id, out var record))
                AddRaidMember(id, record).Forget();
        isInRaid = true;
        Hub.player.OnDeath += OnPlayerDeath;
        OnGuildControllerUpdate += GuildBossUpdate;
        if (removal is { } reason)
            OnRemovedFromGuildRaid(new() { Reason = reason });
    }

    /// <summary>The boss gives himself the health of his level first.</summary>
    private static IEnumerator GiveHealth(EnemyBoss boss, GuildRaidBoss health)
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
        // The same place has told where he is.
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
            hero.isImmune = false;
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
            SoftenBlows(activeClanBoss, hero);
            activeClanBoss.InCombat(hero, false);
        }, 3.2f);
    }

    /// <summary>
    /// The strongest members choose the raid's level, and the others fight along: a blow that costs a thousand times too much costs only twice too much.
    /// </summary>
    internal static void SoftenBlows(EnemyBoss boss, QVActor hero)
    {
        boss.localBlows = 1;
        float cost = hero.ProcessArmor(boss.GetDamage(), 0) / (HeavyBlow * hero.stats.GetActualStatCapped(Stat.MaxHp));
        if (cost > 1)
            boss.localBlows = MathF.Pow(cost, 0.1f) / cost;
    }

    /// <summary>
    /// Those whom the boss calls have his level. As strong as that they would kill at one blow, and he would hide behind them until the time is up.
    /// </summary>
    private void SoftenCalled(Enemy called)
    {
        if (!called.isSummon || !activeClanBoss.Alive())
            return;
        float dealtInSecond = (OwnRecord?.TotalDamage ?? 0) / Math.Max(1f, RaidDuration - GetTimeLeftInRaid());
        float health = GameProgressConfig.CalculateMobHp(called.genericType, called.level);
        called.localHealth = Math.Min(1, Math.Max(1, CalledSeconds * dealtInSecond) / health);
        called.localBlows = activeClanBoss.localBlows;
    }

    private void GuildBossUpdate()
    {
        if (!isInRaid || !activeClanBoss.Alive() || GetActiveRaidStatus() is not { } raid)
            return;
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
            Position = Sent(Hub.player.Transform.Position),
        });
        accumulatedDamageDone = 0;
    }

    /// <summary>Hits on a shield cost the boss nothing.</summary>
    private void OnActiveClanBossGetHit(float amount)
    {
        if (activeClanBoss is { IsShieldUp: false })
            accumulatedDamageDone += amount;
    }

    // Those who take part.

    private void Show(string id, GuildRaidPlayer record)
    {
        if (ShownMember(id) is not { } member)
        {
            if (!arriving.Contains(id))
                AddRaidMember(id, record).Forget();
            return;
        }
        if (member.wisp.Alive())
            member.wisp.Transform.Position = Glide(member.wisp.Transform.Position, PlayerPosToVector3(record.Position));
        member.memberUI.OrNull()?.UpdateSelf(record.Hp, record.TotalDamage);
    }

    private GuildRaidMemberPresentation? ShownMember(string id)
    {
        foreach (var member in guildRaidMemberVisuals)
            if (member.playerId == id)
                return member;
        return null;
    }

    /// <summary>A tenth of the way at most, and faster the farther it is.</summary>
    private static Vector3 Glide(Vector3 from, Vector3 to)
    {
        float distance = Vector3.Distance(from, to);
        float longest = Math.Clamp(4 * distance, 6, 50) * Time.Step;
        return distance == 0 ? to : Vector3.Lerp(from, to, Math.Min(0.1f, longest / distance));
    }

    private async Task AddRaidMember(string playerId, GuildRaidPlayer record)
    {
        if (GetGuildMemberData(playerId) is not { } member || activeInRaidPanel is not { } panel || !panel.Alive()
            || ShownMember(playerId) is not null || !arriving.Add(playerId))
            return;
        PlayerWispController? wisp = null;
        int avatar = (int)member.PlayerAvatarIndex;
        if (playerId != OwnId)
            wisp = await Hub.SpawnWisp(playerId, PlayerPosToVector3(record.Position), member.PlayerName, avatar);

        // He may have left meanwhile, or the raid has ended.
        if (arriving.Remove(playerId) && panel.Alive() && panel == activeInRaidPanel)
            guildRaidMemberVisuals.Add(new(playerId, wisp, panel.AddMember(playerId, member.PlayerName, avatar, record.MaxHp, record.Hp)));
        else
            wisp.OrNull()?.Object.Destroy();
    }

    private void RemoveRaidMember(string playerId)
    {
        arriving.Remove(playerId);
        if (ShownMember(playerId) is not { } member)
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

    // The end.

    private void DecreaseTimeLeft()
    {
        timeAccumulator += Time.Step;
        if (timeAccumulator < 1 || !activeInRaidPanel.Alive())
            return;
        timeAccumulator--;
        int left = GetTimeLeftInRaid();
        activeInRaidPanel.SetRaidTimeLeft(left);
        if (left == 60)
            ST.UIManager.ShowAnimatedNotification(ST.Text("you_have_x_time", ST.FormatSeconds(left)), Color.Green, NoticeSeconds);
        else if (left == 10)
            ST.UIManager.ShowAnimatedNotification(ST.Text("ends_in", ST.FormatSeconds(left)), urgent, NoticeSeconds);
        else if (left is >= 1 and <= 5)
            ST.UIManager.ShowCountdownNumber(left);
        else if (left <= 0)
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
        // No tick tells of the last blows any more, but the end screen counts them.
        foreach (var (id, record) in data.RaidStatus.PlayerStats)
            ShownMember(id)?.memberUI.OrNull()?.UpdateSelf(record.Hp, record.TotalDamage);
        ClanNotification(Clan("raid_defeated_notification", data.RaidStatus.Level), ClanNotificationType.Info);
        if (!activeClanBoss.IsDead)
            activeClanBoss.DieInstantly();
    }

    private void OnRemovedFromGuildRaid(RemovedFromGuildRaidData data)
    {
        removal = data.Reason;
        if (!isInRaid)
        {
            // He was let in, but had gone elsewhere meanwhile.
            if (Hub.gameMode != GameMode.ClanRaid)
                attemptingToJoinRaid = false;
            return;
        }
        activeClanBoss.OrNull()?.DisableBossBySystem();
        var (state, text, color) = data.Reason switch
        {
            GuildRaidRemoveReason.Exit => (RaidEndState.Defeat, "defeat", Color.Red),
            GuildRaidRemoveReason.RaidCompleted => (RaidEndState.Win, "victory", Color.Green),
            GuildRaidRemoveReason.Timeout => (RaidEndState.TimeOut, "time_is_up", urgent),
            GuildRaidRemoveReason.GuildDisbanded or GuildRaidRemoveReason.PlayerLeftGuild or GuildRaidRemoveReason.PeriodExpired =>
                (RaidEndState.Kicked, "time_is_up", Color.Red),
            _ => throw new ArgumentOutOfRangeException(nameof(data), data.Reason, null),
        };
        ST.UIManager.ShowAnimatedNotification(ST.Text(text), color, NoticeSeconds);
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
        screen?.SetUp(state, damage, level, () => EndClanRaid(Hub.player.RiseAfterExit), Hub.player.IsDead ? Hub.player.TakeAdviceAfterDeath() ?? "" : "");
    }
}
