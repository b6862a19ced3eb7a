using System.Numerics;

namespace Game.Tests;

public class ScytheTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly QVFollowerController followers;
    private readonly TalentAbilities abilities;
    private ScytheTalents talents => abilities.Of<ScytheTalents>();
    private readonly List<(string? Source, float Damage)> hits = [];

    public ScytheTests()
    {
        followers = hero.Object.Add<QVFollowerController>();
        abilities = hero.UseMastery(WeaponMasteryType.Scythe);
        hero.OnDamageDone += (_, amount, source) => hits.Add((source, amount));
    }

    [Fact]
    public void Deaths_reach_replaces_reaping_strike_and_grows_with_missing_health()
    {
        TestGame.AddEnemy(new(0, 0, 8));
        talents.ReapingStrike(new() { power = 30, talentId = 221 });
        TestInput.Wait(0.6);
        Learn(209);
        Learn(210);
        talents.ReapingStrike(new() { power = 30, talentId = 221 });
        talents.DeathsReach(new() { power = 20, talentId = 209 });
        TestInput.Wait(0.6);
        hero.stats.SetStat(Stat.CurrentHp, 200);
        talents.DeathsReach(new() { power = 20, talentId = 209 });
        TestInput.Wait(0.6);
        Assert.Equal(
            [("Talent_221", 30), ("Talent_209", 60), ("Talent_209", 60), ("Talent_210", 72)], hits.Select(hit => (hit.Source, MathF.Round(hit.Damage))));
    }

    [Theory]
    [InlineData(false, 900)]
    [InlineData(true, 850)]
    public void Blood_nova_costs_health(bool hasBargained, float remainingHealth)
    {
        if (hasBargained)
            Learn(232);
        talents.DeathsBargain(new() { count = 50 });
        TestGame.AddEnemy(new(0, 0, 7));
        talents.BloodNova(new() { power = 40, count = 10 });
        TestInput.Wait(0.4);
        Assert.Equal((40, remainingHealth), (hits.Single().Damage, hero.stats.GetActualStatCapped(Stat.CurrentHp)));
    }

    [Fact]
    public void Bone_legion_is_summoned_once_then_filled_up_and_finally_dismissed()
    {
        for (int i = 0; i < 3; i++)
            talents.BoneLegion(new() { count = 2, power = 5 });
        TestInput.Wait(0.1);
        Assert.Equal(2, followers.GetCompanionCount());
        followers.followers[0].transform.Object.DestroyNow();
        talents.BoneLegion(new() { count = 3, power = 8 });
        TestInput.Wait(0.1);
        Assert.Equal([8, 8, 8], followers.followers.Select(skeleton => skeleton.power));
        ST.MasteryManager.ForceRebuildTalents();
        Assert.Equal((0, 0), (followers.GetCompanionCount(), talents.boneLegion.Count));
    }

    [Fact]
    public void Summoned_mages_appear_on_the_ground()
    {
        var floor = SceneObject.Create("Floor");
        floor.Layer = Layer.Ground;
        floor.Transform.Position = new(0, -0.5f, 0);
        floor.Add<BoxCollider>().Size = new(40, 1, 40);
        TestInput.Wait(0.1);
        for (int i = 0; i < 5; i++)
            talents.UnholySurge(new() { chance = 100, power = 10, duration = 4 });
        Assert.All(followers.followers, mage => Assert.Equal(0, mage.transform.Position.Y, 0.01f));
    }

    [Fact]
    public void Every_third_mage_is_a_wizard_who_soon_disappears()
    {
        Learn(215);
        talents.ArcaneAscension(new() { count = 3, power = 70, talentId = 215 });
        TestGame.AddEnemy(new(0, 0, 4));
        var wizards = new List<int>();
        for (int i = 1; i <= 6; i++)
        {
            talents.UnholySurge(new() { chance = 100, power = 10, duration = 4 });
            if (followers.followers[^1].power == 0)
                wizards.Add(i);
            // The wizard disappears within this time, but his attack still hits.
            TestInput.Wait(2.1);
        }
        Assert.Equal([3, 6], wizards);
        Assert.Equal(2, hits.Count(hit => hit == ("Talent_215", 70)));
        TestInput.Wait(4);
        Assert.Equal(0, followers.GetCompanionCount());
    }

    [Fact]
    public void Flesh_monstrosity_grows_with_the_barons_aura_and_can_poison_enemies()
    {
        Learn(217);
        talents.PestilentStrikes(new() { power = 10, duration = 3, everyXSeconds = 1, talentId = 217 });
        talents.FleshMonstrosity(new() { power = 100 });
        TestInput.Wait(0.1);
        var monstrosity = talents.fleshMonstrosityActive!;
        hero.AddAura("BaronAbomination");
        Assert.Equal((175, 1.25f), (monstrosity.power, monstrosity.transform.LocalScale.X));
        hero.RemoveAura("BaronAbomination");
        Assert.Equal((175, 1), (monstrosity.power, monstrosity.transform.LocalScale.X));
        talents.FleshMonstrosity(new() { power = 100 });
        TestInput.Wait(0.1);
        Assert.Equal(100, monstrosity.power);

        var enemy = TestGame.AddEnemy(monstrosity.transform.Position + Vector3.UnitZ);
        monstrosity.followerComponent.OnAttackStart.Raise(enemy);
        TestInput.Wait(2);
        Assert.True(enemy.HealthLost() >= 10);
    }

    /// <summary>Life steal and health costs can end the aura and start it again within one frame.</summary>
    [Fact]
    public void Dark_pact_is_visible_after_it_has_restarted_within_one_frame()
    {
        TestInput.Wait(0.1);
        hero.AddAura("DarkPact");
        hero.RemoveAura("DarkPact");
        hero.AddAura("DarkPact");
        TestInput.Wait(0.1);
        Assert.True(Assert.Single(abilities.activeSnappers).transform.Alive());
    }

    [Fact]
    public void Shattering_strikes_fire_one_splinter_per_follower()
    {
        talents.BoneLegion(new() { count = 3 });
        var target = TestGame.AddEnemy(new(0, 0, 5));
        TestInput.Wait(0.1);
        hero.targeter!.activeTargets.Add(target);
        for (int i = 0; i < 2; i++)
            talents.ShatteringStrikes(new() { chance = 100, power = 14, cooldown = 6 });
        TestInput.Wait(3);
        Assert.Equal(3, hits.Count(hit => hit.Damage == 14));
    }

    [Fact]
    public void Soulreaper_gains_overkill_and_a_chain_from_followers()
    {
        hero.Give("Soulreaper", ItemRank.Eternal);
        TestInput.Wait(0.2);
        float overkill = hero.stats.GetUnCappedStat(Stat.Overkill);
        talents.BoneLegion(new() { count = 2 });
        talents.FleshMonstrosity(new() { power = 100 });
        TestInput.Wait(0.2);
        Assert.Equal(overkill + 3, hero.stats.GetUnCappedStat(Stat.Overkill));

        // The chain extends four units beyond both ends.
        var monstrosity = talents.TryGetAbomination()!;
        monstrosity.Get<PathAgent>()!.MayMove = false;
        var direction = (monstrosity.Position - hero.Transform.Position).Unit();
        Enemy near = TestGame.AddEnemy(hero.Transform.Position - direction * 3, 1e12f), far = TestGame.AddEnemy(hero.Transform.Position - direction * 6, 1e12f);
        var chained = new HashSet<QVActor>();
        hero.OnDamageDone += (hitActor, _, source) =>
        {
            if (source!.StartsWith("Soulreaper Chain"))
                chained.Add(hitActor);
        };
        TestInput.Wait(0.8);
        Assert.Equal([near], chained);

        talents.FleshMonstrosityDisable();
        Assert.Equal(overkill + 2, hero.stats.GetUnCappedStat(Stat.Overkill));
        hero.inventory.UnequipAllItems();
        TestInput.Wait(0.2);
        Assert.Equal(0, hero.stats.GetUnCappedStat(Stat.Overkill));
    }

    private void Learn(int talent) => hero.talents.AddTalent(new() { data = new TalentData { id = talent }.DeepCopy() }, 1);
}
