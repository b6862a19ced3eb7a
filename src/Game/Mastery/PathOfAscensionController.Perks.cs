using System.Numerics;

namespace Game;

// Effects of the perks.
public partial class PathOfAscensionController
{
    private const string JusticeSource = "Eternal Justice$$IconFrom++Talent_192";
    private const string ExplosionSource = "Eternal Justice Explosion$$IconFrom++Talent_106";
    private const string StompSource = "Stomp$$IconFrom++Talent_11";
    private const float StrikeDelay = 0.3f, ExplosionRadius = 6, StompRadius = 7;
    private const float GoblinCooldownSeconds = 3600;
    private const string DoubleGoblins = "DoubleLootGoblinClover";

    /// <summary>Red perk: damages the first target. Higher levels add an explosion and damage over time.</summary>
    private void StrikeWithJustice()
    {
        QVActor? target = null;
        foreach (var first in player.targeter.activeTargets)
        {
            target = first;
            break;
        }
        if (!target.Alive())
            return;
        float damage = player.GetDamage(), strike = ST.Percent(damage, RedPerkDetail.EternalJusticeBaseDamagePercent);
        bool addsMissingHealth = IsPerkActive(SkillTreeNodeType.Red, 3), hasLingeringDamage = IsPerkActive(SkillTreeNodeType.Red, 5);
        if (addsMissingHealth)
            strike *= 1 + MissingHealth(target);
        var position = target.Transform.Position;
        ShowEffect("RedPerkEternalJusticeVfx", position, 3);
        this.CallAfter(() =>
        {
            if (target.Alive() && !target.IsDead)
                player.DealDamage(target, strike, damageSource: JusticeSource);
            if (IsPerkActive(SkillTreeNodeType.Red, 2))
                Explode();
        }, StrikeDelay);

        void Explode()
        {
            ShowEffect("RedPerkEternalJusticeVfxExplode", position, 3);
            foreach (var victim in Hub.GetEnemiesInArea(position, ExplosionRadius))
            {
                if (victim.IsDead)
                    continue;
                float amount = ST.Percent(damage, RedPerkDetail.EternalJusticeExplosionDamagePercent);
                if (addsMissingHealth)
                    amount *= 1 + MissingHealth(victim);
                if (hasLingeringDamage)
                    victim.coreAbilities.DecayingDamage(
                        ST.Percent(victim == target ? strike : amount, RedPerkDetail.EternalJusticeDotDamagePercent), 2, 0.95f,
                        RedPerkDetail.GetEternalJusticeDotDamageType(), player, victim == target ? JusticeSource : ExplosionSource);
                player.DealDamage(victim, amount, damageSource: ExplosionSource);
            }
        }
    }

    /// <summary>Returns the missing health as a fraction (0 to 1) of the maximum.</summary>
    private static float MissingHealth(QVActor actor)
    {
        float max = actor.stats.GetActualStatCapped(Stat.MaxHp);
        return max > 0 ? (max - actor.stats.GetActualStatCapped(Stat.CurrentHp)) / max : 0;
    }

    /// <summary>Green perk: damages all enemies near the hero. Higher levels also grant him temporary bonuses.</summary>
    private void Stomp()
    {
        var position = player.Transform.Position;
        ShowEffect("GreenPerkStompVfx", position, 4);
        float damage = ST.Percent(player.GetDamage(), GreenPerkDetail.StompBaseDamagePercent);
        if (IsPerkActive(SkillTreeNodeType.Green, 4))
            damage += ST.Percent(damage, player.stats.GetActualStatCapped(Stat.Armor)
                / GreenPerkDetail.StompDamageIncreasePerXArmor * GreenPerkDetail.StompDamageIncreasePercentPerXArmor);
        var hitEnemies = Hub.GetEnemiesInArea(position, StompRadius);
        if (hitEnemies.Count == 1 && IsPerkActive(SkillTreeNodeType.Green, 5))
            damage += ST.Percent(damage, GreenPerkDetail.StompDamageIncreasePercentAgainstSingleTarget);
        foreach (var enemy in hitEnemies)
            if (!enemy.IsDead)
                player.DealDamage(enemy, damage, damageSource: StompSource);
        if (IsPerkActive(SkillTreeNodeType.Green, 3))
            AddTemporaryBonus("StompArmorBuff", Stat.Armor, GreenPerkDetail.StompArmorBuff,
                GreenPerkDetail.StompArmorBuffDuration, "Talent_12", ST.Text("aura_stomp_armor"));
        if (IsPerkActive(SkillTreeNodeType.Green, 2))
            AddTemporaryBonus("StompDamageReductionBuff", Stat.DamageReduction, GreenPerkDetail.StompDamageTakenReductionPercent,
                GreenPerkDetail.StompDamageTakenReductionDuration, "Talent_57", ST.Text("aura_stomp_damage_reduction"));
    }

    /// <summary>Increases a stat for a number of seconds. Another stomp during this time restarts the duration.</summary>
    private void AddTemporaryBonus(string aura, Stat stat, int amount, float seconds, string icon, string title)
    {
        if (!player.IsAuraExists(aura))
            player.stats.AddStat(stat, amount);
        player.AddAura(aura);
        Hub.auraTrackerController.AddAuraTracker(AuraType.Buff, icon, amount, seconds, titleOverride: title);
        this.OnceSoon(() =>
        {
            player.RemoveAura(aura);
            player.stats.RemoveStat(stat, amount);
        }, seconds, aura);
    }

    /// <summary>Yellow perk, level 4: loot goblins drop soul gems.</summary>
    private void OnEnemyKill(Enemy deadEnemy)
    {
        if (deadEnemy.genericType == EnemyGenericType.LootGoblin && IsPerkActive(SkillTreeNodeType.Yellow, 4))
            Hub.SpawnCurrency(CurrencyType.SoulGem, YellowPerkDetail.LootGoblinSoulGemDrop, deadEnemy.Transform.Position);
    }

    /// <summary>Yellow perk: from level 2, chests give their rewards twice. From level 3, they can also attract loot goblins.</summary>
    private void OnTreasureChestOpened(TreasureChestGroundPickUpController chest)
    {
        if (!IsPerkActive(SkillTreeNodeType.Yellow, 2))
            return;
        Hub.OnTreasureChestOpen(chest, invokeEvents: false, ignorePassXP: true);
        // Don't spawn a goblin while the hero can't move, for example before the start of a run. He couldn't chase it.
        if (!IsPerkActive(SkillTreeNodeType.Yellow, 3) || player.stillness.IsOn || Rng.Value > YellowPerkDetail.LootGoblinSpawnChance
            || Hub.cooldownController.IsOnCooldown(YellowPerkDetail.LootGoblinCooldownKey))
            return;
        ShowGoblinCooldown(GoblinCooldownSeconds);
        Hub.cooldownController.StartCooldown(YellowPerkDetail.LootGoblinCooldownKey, GoblinCooldownSeconds);
        SpawnGoblins(chest.Transform.Position, player.IsAuraExists(DoubleGoblins) ? 2 : 1).Forget();
    }

    private static async Task SpawnGoblins(Vector3 position, int count)
    {
        await ST.EnemyManager.LoadEnemyPrefabList([EnemyType.LootGoblin]);
        for (int i = 0; i < count; i++)
        {
            var offset = Rng.InDisc();
            var goblin = ST.EnemyManager.InstantiateEnemy(
                EnemyType.LootGoblin, position + new Vector3(offset.X, 0, offset.Y), Quaternion.Identity, parent: null,
                Hub.playerLevelController.playerLevel * 3, chanceToSpawnGoblin: false);
            Hub.pointerController.AddPointer(goblin.Transform, textAbove: EnemyManager.GetEnemyName(EnemyType.LootGoblin, 1));
        }
        ST.AudioManager.PlaySound("GoblinSpawn");
    }

    private static void ShowGoblinCooldown(float seconds) => Hub.auraTrackerController.AddAuraTracker(
        AuraType.Cooldown, "Talent_102", 0, seconds, titleOverride: ST.Text("aura_chest_goblin"), inRealTime: true);
}
