namespace Game.Tests;

public class ActorTests
{
    [Fact]
    public void Auras_do_not_stack_and_attack_count_wraps_around()
    {
        var hero = TestGame.StartWithHero();
        var events = new List<string>();
        hero.OnAuraStart += name => events.Add("+" + name);
        hero.OnAuraEnd += name => events.Add("-" + name);
        hero.OnAttackHit += count => events.Add(count.ToString());
        hero.RemoveAura("Rage");
        hero.AddAura("Rage");
        hero.AddAura("Rage");
        hero.RemoveAura("Rage");
        hero.attackCount = 199998;
        for (int i = 0; i < 3; i++)
            hero.OnAttackHitEvent();
        Assert.Equal(["+Rage", "-Rage", "199999", "0", "1"], events);
    }

    [Fact]
    public void Enemy_health_bar_appears_on_damage_unless_turned_off()
    {
        TestGame.StartWithHero();
        ST.GameplayManager.playerLevelController.playerLevel = 10;
        var enemy = TestGame.AddEnemy(default);
        enemy.AddHpBar();
        var bar = enemy.hpBar!;
        bar.SetLevelText(13);
        Assert.False(bar.Object.Active);
        Assert.Equal(new Color(1, 0.92156863f, 0.015686275f), bar.levelText.Color);

        enemy.TakeDamage(600);
        Assert.True(bar.Object.Active);
        Assert.Equal((0.4f, 1, "400"), (bar.hpBarFill.FillAmount, bar.hpBarHitFlash.FillAmount, bar.hptext.Text));
        TestInput.Wait(0.25);
        Assert.InRange(bar.hpBarHitFlash.FillAmount, 0.5f, 0.9f);
        TestInput.Wait(0.3);
        Assert.Equal(0.4f, bar.hpBarHitFlash.FillAmount, 0.001f);

        enemy.TakeDamage(600);
        TestInput.Wait(0.2);
        Assert.True(bar.IsDestroyed);
        SaveManager.options.showMonsterHealthBars = false;
        var hidden = TestGame.AddEnemy(default);
        hidden.AddHpBar();
        SaveManager.options.showMonsterHealthBars = true;
        Assert.Null(hidden.hpBar);
    }

    [Theory]
    [InlineData(3, 3)]
    [InlineData(5, 1)]
    public void In_a_crowd_only_one_target_has_a_full_health_bar(int targets, int fullBars)
    {
        var hero = TestGame.StartWithHero();
        hero.targeter = hero.Object.Add<Targeter>();
        hero.targeter.maxTargetCount = targets;
        hero.targeter.targetDistance = 100;
        var enemies = Enumerable.Range(0, targets).Select(i => TestGame.AddEnemy(new(i, 0, 3))).ToList();
        foreach (var enemy in enemies)
        {
            enemy.AddHpBar();
            enemy.TakeDamage(100);
        }
        TestInput.Wait(0.5);
        Assert.Equal(fullBars, enemies.Count(enemy => enemy.hpBar!.hptext.Alpha == 1));
    }

    [Fact]
    public void Hero_health_bar_stays_aligned_with_the_camera()
    {
        var hero = TestGame.StartWithHero();
        hero.AddHpBar();
        TestInput.Wait(0.1);
        hero.hpBar!.Transform.Rotation = System.Numerics.Quaternion.CreateFromYawPitchRoll(2, 0.2f, 0);
        TestInput.Wait(0.1);
        var cameraTransform = GameCamera.World!.Transform;
        Assert.Equal(0, System.Numerics.Vector3.Distance(cameraTransform.Right, hero.hpBar.Transform.Right), 0.01f);
    }

    /// <summary>The visible color is the color of the fill multiplied by the tint of its panel.</summary>
    [Theory]
    [InlineData(1000, 0, 1)]
    [InlineData(500, 1, 0.92f)]
    [InlineData(1, 1, 0)]
    public void Hero_health_bar_color_depends_on_health(float health, float red, float green)
    {
        var hero = TestGame.StartWithHero().SetHealth(1000);
        hero.AddHpBar();
        hero.stats.SetStat(Stat.CurrentHp, health);
        hero.UpdateHpBar();
        var fill = hero.hpBar!.hpBarFill;
        var tint = Theme.Current.Panel(fill.Panel).Top;
        Assert.Equal(red, fill.Color.R * tint.R, 0.01f);
        Assert.Equal(green, fill.Color.G * tint.G, 0.01f);
    }
}
