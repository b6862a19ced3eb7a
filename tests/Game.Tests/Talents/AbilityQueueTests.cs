namespace Game.Tests;

public class AbilityQueueTests
{
    [Fact]
    public void Queued_abilities_run_one_after_another_and_delay_attacks()
    {
        var hero = ArmedHero.Create();
        hero.Give("IronGreatsword");
        TestInput.Wait(0.5);
        TestGame.AddEnemy(new(0, 0, 2), 1e9f);
        TestInput.WaitUntil(() => hero.activeWeapons[0].attackStarted);

        double began = Time.Now;
        var started = new List<(string Ability, double At)>();
        foreach (string ability in (string[])["first", "second"])
            hero.talentAbilities.pistolAbilityQueue.Enqueue(new(() => Start(ability), 1, disableOwner: true));
        int hits = hero.attackCount;
        TestInput.Wait(1.9);
        Assert.Equal(["first", "second"], started.Select(ability => ability.Ability));
        Assert.Equal(1, started[1].At - started[0].At, 0.05);
        Assert.Equal((hits, true, false), (hero.attackCount, hero.AttackDisabledByAnActiveTalent, hero.activeWeapons[0].attackStarted));
        TestInput.Wait(2);
        Assert.True(hero.attackCount > hits && !hero.AttackDisabledByAnActiveTalent);

        void Start(string ability)
        {
            started.Add((ability, Time.Now - began));
            hero.animator.PlayAnim("Whirlwind", isForced: true, layer: 6);
        }
    }

    [Fact]
    public void End_of_an_ability_does_not_interrupt_the_next_one()
    {
        var hero = ArmedHero.Create();
        hero.Give("IronSwordShield");
        TestInput.Wait(0.5);
        TestGame.AddEnemy(new(0, 0, 2), 1e9f);
        TestInput.Wait(0.5);
        hero.talentAbilities.Of<SwordAndShieldTalents>().PiercingStrike(default);
        hero.talentAbilities.Of<SwordAndShieldTalents>().ShieldSlam(default);
        TestInput.WaitUntil(() => hero.animator.GetCurrentAnim() == "SwordAndShield_ShieldBlast");
        TestInput.Wait(0.2);
        Assert.Equal("SwordAndShield_ShieldBlast", hero.animator.GetCurrentAnim());
        TestInput.WaitUntil(() => hero.animator.GetCurrentAnim() == "SwordAndShield_Attack", 1);
    }

    [Fact]
    public void Hero_does_not_aim_until_the_last_queued_ability_has_ended()
    {
        var hero = HeroGround.Enter();
        hero.Give("BronzeDualPistol");
        TestInput.Wait(2);
        for (int i = 0; i < 2; i++)
            hero.talentAbilities.pistolAbilityQueue.Enqueue(new(action: null, 0.5f, disableOwner: true));
        TestInput.Wait(0.75);
        Assert.False(hero.aimController!.Enabled);
        TestInput.Wait(0.5);
        Assert.True(hero.aimController.Enabled);
    }

    [Fact]
    public void Dead_hero_does_not_continue_his_abilities()
    {
        var hero = ArmedHero.Create();
        hero.Give("WoodenBow");
        TestInput.Wait(0.5);
        TestGame.AddEnemy(new(0, 0, 2), 1e9f);
        TestInput.WaitUntil(() => hero.IsAttacking());
        hero.talentAbilities.Of<BowTalents>().BowBarrage(new() { chance = 100, count = 5, cooldown = 5 });
        hero.talentAbilities.pistolAbilityQueue.Enqueue(new(() => hero.animator.PlayAnim("Whirlwind", isForced: true, layer: 6), 1, disableOwner: true));
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        hero.Die();
        TestInput.Wait(1.5);
        Assert.Equal("Dead", hero.animator.GetCurrentAnim());
    }
}
