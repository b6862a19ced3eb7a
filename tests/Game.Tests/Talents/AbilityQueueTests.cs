namespace Game.Tests;

public class AbilityQueueTests
{
    [Fact]
    public void Abilities_wait_for_each_other_and_attacks_for_them()
    {
        var hero = Armed.Hero();
        hero.Give("IronGreatsword");
        Playing.Run(0.5);
        Playing.AddEnemy(new(0, 0, 2), 1e9f);
        Playing.RunUntil(() => hero.activeWeapons[0].attackStarted);

        double began = Time.Now;
        var begun = new List<(string Who, double At)>();
        foreach (string ability in (string[])["first", "second"])
            hero.talentAbilities.pistolAbilityQueue.Enqueue(new(() => Begin(ability), 1, disableOwner: true));
        int hits = hero.attackCount;
        Playing.Run(1.9);
        Assert.Equal(["first", "second"], begun.Select(ability => ability.Who));
        Assert.Equal(1, begun[1].At - begun[0].At, 0.05);
        Assert.Equal((hits, true, false), (hero.attackCount, hero.AttackDisabledByAnActiveTalent, hero.activeWeapons[0].attackStarted));
        Playing.Run(2);
        Assert.True(hero.attackCount > hits && !hero.AttackDisabledByAnActiveTalent);

        void Begin(string ability)
        {
            begun.Add((ability, Time.Now - began));
            hero.animator.PlayAnim("Whirlwind", isForced: true, layer: 6);
        }
    }

    [Fact]
    public void The_end_of_an_ability_does_not_cut_off_the_next()
    {
        var hero = Armed.Hero();
        hero.Give("IronSwordShield");
        Playing.Run(0.5);
        Playing.AddEnemy(new(0, 0, 2), 1e9f);
        Playing.Run(0.5);
        hero.talentAbilities.Of<SwordAndShieldTalents>().PiercingStrike(default);
        hero.talentAbilities.Of<SwordAndShieldTalents>().ShieldSlam(default);
        Playing.RunUntil(() => hero.animator.GetCurrentAnim() == "SwordAndShield_ShieldBlast");
        Playing.Run(0.2);
        Assert.Equal("SwordAndShield_ShieldBlast", hero.animator.GetCurrentAnim());
        Playing.RunUntil(() => hero.animator.GetCurrentAnim() == "SwordAndShield_Attack", 1);
    }

    [Fact]
    public void Arms_do_not_aim_while_one_ability_follows_the_other()
    {
        var hero = HeroGround.Enter();
        hero.Give("BronzeDualPistol");
        Playing.Run(2);
        for (int i = 0; i < 2; i++)
            hero.talentAbilities.pistolAbilityQueue.Enqueue(new(null, 0.5f, disableOwner: true));
        Playing.Run(0.75);
        Assert.False(hero.aimController!.Enabled);
        Playing.Run(0.5);
        Assert.True(hero.aimController.Enabled);
    }

    [Fact]
    public void Whoever_falls_fights_no_more()
    {
        var hero = Armed.Hero();
        hero.Give("WoodenBow");
        Playing.Run(0.5);
        Playing.AddEnemy(new(0, 0, 2), 1e9f);
        Playing.RunUntil(() => hero.IsAttacking());
        hero.talentAbilities.Of<BowTalents>().BowBarrage(new() { chance = 100, count = 5, cooldown = 5 });
        hero.talentAbilities.pistolAbilityQueue.Enqueue(new(() => hero.animator.PlayAnim("Whirlwind", isForced: true, layer: 6), 1, disableOwner: true));
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        hero.Die();
        Playing.Run(1.5);
        Assert.Equal("Dead", hero.animator.GetCurrentAnim());
    }
}
