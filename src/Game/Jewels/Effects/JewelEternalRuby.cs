namespace Game;

/// <summary>Summons a commander who fights for the hero and increases the hero's stats. With five stars the commander stays permanently.</summary>
public sealed class JewelEternalRuby : JewelEffect
{
    private const string commanderLoopKey = "JewelEternalRuby_CommanderCooldown", commanderLoopKey2 = "JewelEternalRuby_CommanderCooldown2";

    private float bfCommanderSpawnRate => Parameter();
    private float bfCommanderDamagePercent => Parameter();
    private float bfCommanderDuration => Parameter();
    private float bfCommanderAllyDamageBuffBase => Parameter();
    private float bfCommanderDamageBuff => Parameter();
    private float bfCommanderCritDamageBuff => Parameter();
    private float bfCommanderAllyDamageBuff => Parameter();
    private float bfCommanderSlayerBuff => Parameter();
    private float bfCommanderOverkillBuff => Parameter();

    private readonly OrderedDictionary<Stat, float> appliedBuffs = [];
    private QVFollowerController.Follower? activeCommander;

    protected override void OnInitialized() => CheckCommanderSpawn();

    protected override void Destroyed()
    {
        base.Destroyed();
        if (GameLoop.IsEnding)
            return;
        this.StopCall(commanderLoopKey);
        this.StopCall(commanderLoopKey2);
        RemoveCommander();
    }

    /// <summary>Summons the commander, and schedules his departure and his return. With five stars he never leaves.</summary>
    private void CheckCommanderSpawn()
    {
        if (activeCommander is not null)
            return;
        SpawnCommander();
        if (IsStarUnlocked(5))
            return;
        this.CallAfterStringTag(RemoveCommander, bfCommanderDuration, commanderLoopKey);
        this.CallAfterStringTag(CheckCommanderSpawn, bfCommanderSpawnRate, commanderLoopKey2);
    }

    private void SpawnCommander()
    {
        if (ST.ContentManager.GetPrefabNonAsync("EternalRuby_BattlefieldCommander") is not { } template)
            return;
        activeCommander = player.followerController.Spawnfollower(template);
        activeCommander.power = bfCommanderDamagePercent * 2;
        var body = activeCommander.followerComponent.Object;
        // The damage statistics list the commander's attacks under this name.
        body.Name = GetDamageSourceKey("Battlefield Commander");
        player.stats.AddBonus(Stat.AllyDamage, bfCommanderAllyDamageBuffBase, appliedBuffs);
        if (IsStarUnlocked(2))
        {
            player.stats.AddBonus(Stat.AllDamage, bfCommanderDamageBuff, appliedBuffs);
            player.stats.AddBonus(Stat.CriticalDamage, bfCommanderCritDamageBuff, appliedBuffs);
            player.stats.AddBonus(Stat.AllyDamage, bfCommanderAllyDamageBuff, appliedBuffs);
            body.FindDeep("VFXMARKED_1")?.Active = true;
        }
        if (IsStarUnlocked(3))
        {
            player.stats.AddBonus(Stat.Slayer, bfCommanderSlayerBuff, appliedBuffs);
            player.stats.AddBonus(Stat.Overkill, bfCommanderOverkillBuff, appliedBuffs);
            body.FindDeep("VFXMARKED_2")?.Active = true;
        }
    }

    private void RemoveCommander()
    {
        if (activeCommander is not { } commander)
            return;
        activeCommander = null;
        player.stats.RemoveBonuses(appliedBuffs);
        player.followerController.DeleteFollower(commander);
    }
}
