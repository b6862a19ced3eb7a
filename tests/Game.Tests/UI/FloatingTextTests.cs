using System.Numerics;

namespace Game.Tests;

public class FloatingTextTests
{
    private readonly PlayerController hero = TestGame.StartWithHero();

    private static List<FloatingText> VisibleTexts => Scene.FindAll<FloatingText>();

    /// <param name="seconds">Expected seconds until the text disappears if it is shown with a duration of 1 second.</param>
    [Theory]
    [InlineData(FloatingTextType.Normal, false, "7", "hit", 0.45f, 0.625f)]
    [InlineData(FloatingTextType.Normal, true, "<sprite name=\"critDamage\" color=\"#FF0068\">7", "critical", 0.5f, 0.625f)]
    [InlineData(FloatingTextType.Bleed, false, "<sprite name=bloodDrop>7", "bleed", 0.45f, 0.5f)]
    [InlineData(FloatingTextType.Poison, false, "<sprite name=poisonDrop>7", "poison", 0.425f, 0.5f)]
    [InlineData(FloatingTextType.Fire, false, "<sprite name=fireDrop>7", "burn", 0.45f, 0.5f)]
    [InlineData(FloatingTextType.PlayerGetHit, true, "-7", "bleed", 0.5f, 1.125f)]
    [InlineData(FloatingTextType.PlayerHealed, true, "+7", "heal", 0.5f, 0.75f)]
    [InlineData(FloatingTextType.Notification, false, "7", "white", 0.5f, 0.75f)]
    public void Look_and_duration_depend_on_the_type(FloatingTextType type, bool critical, string text, string gradient, float size, float seconds)
    {
        // Texts fade even while the game is paused.
        Time.Scale = 0;
        ST.FloatingTextManager.ShowFloatingText(new(0, 5, 0), "7", 1, isCritical: critical, type: type);
        var visible = Assert.Single(VisibleTexts);
        Assert.Equal((text, gradient), (visible.label.Text, visible.label.Gradient));
        Assert.Equal(size, visible.Size, 0.0001f);
        TestInput.Wait(seconds - 0.05);
        Assert.Single(VisibleTexts);
        TestInput.Wait(0.1);
        Assert.Empty(VisibleTexts);
    }

    [Theory]
    [InlineData(FloatingTextType.Normal, 3, "7 7 7")]
    [InlineData(FloatingTextType.Normal, 5, "35")]
    [InlineData(FloatingTextType.PlayerGetHit, 2, "-14")]
    public void Many_simultaneous_hits_are_shown_as_one_number(FloatingTextType type, int hits, string expected)
    {
        for (int i = 0; i < hits; i++)
            ST.FloatingTextManager.ShowDamage(new(i, 5, 0), 7, 1, 5, isCritical: false, isRandomOffset: false, type);
        Assert.Equal(expected, string.Join(" ", VisibleTexts.Select(text => text.label.Text)));
        TestInput.Wait(0.5);
        ST.FloatingTextManager.ShowDamage(new(0, 5, 0), 7, 1, 5, isCritical: false, isRandomOffset: false, type);
        Assert.Equal(VisibleTexts.Count, hits > 3 || type != FloatingTextType.Normal ? 2 : 4);
    }

    [Fact]
    public void Player_can_hide_damage_numbers()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 3));
        SaveManager.options.floatingDamageTextOn = false;
        hero.DealDamage(enemy, 7);
        Assert.Empty(VisibleTexts);
        SaveManager.options.floatingDamageTextOn = true;
        hero.DealDamage(enemy, 7);
        Assert.Single(VisibleTexts);
    }

    /// <summary>A window can pause the game in the middle of an attack. The numbers fade during that time, so later hits can't be added to them.</summary>
    [Theory]
    [InlineData(FloatingTextType.Normal, 4, "9")]
    [InlineData(FloatingTextType.PlayerGetHit, 1, "-9")]
    public void Hit_after_a_pause_gets_its_own_number(FloatingTextType type, int hits, string expected)
    {
        for (int i = 0; i < hits; i++)
            ST.FloatingTextManager.ShowDamage(new(i, 5, 0), 7, 1, 5, isCritical: false, isRandomOffset: false, type);
        Time.Scale = 0;
        TestInput.Wait(2);
        Time.Scale = 1;
        ST.FloatingTextManager.ShowDamage(new(0, 5, 0), 9, 1, 5, isCritical: false, isRandomOffset: false, type);
        Assert.Equal(expected, Assert.Single(VisibleTexts).label.Text);
    }

    [Fact]
    public void At_most_100_texts_are_visible()
    {
        for (int i = 0; i < 101; i++)
            ST.FloatingTextManager.ShowFloatingText(Vector3.Zero, "7");
        Assert.Equal(100, VisibleTexts.Count);
        TestInput.Wait(2);
        ST.FloatingTextManager.ShowFloatingText(Vector3.Zero, "7");
        Assert.Single(VisibleTexts);
    }

    [Fact]
    public void Message_stays_until_it_can_be_read()
    {
        hero.NotificationWithDelay("A keyhole! The key must be somewhere nearby.");
        TestInput.Wait(3);
        Assert.Equal(1, VisibleTexts[0].label.Alpha);
        TestInput.Wait(1);
        Assert.Empty(VisibleTexts);
    }

    [Fact]
    public void Notification_follows_the_hero_and_sinks()
    {
        ST.FloatingTextManager.ShowFloatingText(Vector3.Zero, "Full", 4, type: FloatingTextType.Notification);
        TestInput.Wait(0.1);
        hero.Transform.Position = new(20, 0, 0);
        TestInput.Wait(0.05);
        var position = VisibleTexts[0].Transform.Position;
        Assert.Equal(20.85f, position.X, 0.001f);
        Assert.InRange(position.Y, -1, 0);
        TestInput.Wait(2);
        Assert.InRange(VisibleTexts[0].Transform.Position.Y, -3, -2);
    }

    /// <summary>The numbers of enemies between the hero and the camera appear where the hero is on the screen.</summary>
    /// <param name="saddle">Height of the hero's saddle, or 0 if he is on foot.</param>
    [Theory]
    [InlineData(FloatingTextType.Normal, 0)]
    [InlineData(FloatingTextType.Fire, 0)]
    [InlineData(FloatingTextType.Normal, 1.6f)]
    public void Damage_numbers_do_not_hide_the_fighting_hero(FloatingTextType type, float saddle)
    {
        hero.bodyTransform = SceneObject.Create("Body", hero.Transform).Transform;
        hero.bodyTransform.LocalPosition = new(0, saddle, 0);
        hero.targeter = hero.Object.Add<Targeter>();
        TestInput.Wait(0.1);
        Assert.True(hero.inCombat);
        var camera = GameCamera.World!.Transform;
        var middle = hero.Transform.Position + Vector3.UnitY * (1 + saddle);
        ST.FloatingTextManager.ShowFloatingText(middle, "7777", 1, isCritical: true, type: type);
        var text = Assert.Single(VisibleTexts);
        for (int i = 0; i < 20; i++)
        {
            TestInput.Wait(0.02);
            var distance = text.Transform.Position - middle;
            if (MathF.Abs(Vector3.Dot(distance, camera.Right)) < 0.5f && MathF.Abs(Vector3.Dot(distance, camera.Up)) < 0.5f)
                Assert.InRange(text.label.Alpha, 0, 0.3f);
        }
    }

    [Fact]
    public void Messages_next_to_objects_do_not_hide_the_fighting_hero()
    {
        hero.targeter = hero.Object.Add<Targeter>();
        TestInput.Wait(0.1);
        var camera = GameCamera.World!.Transform;
        var globe = SceneObject.Create("Globe").Transform;
        globe.Position = hero.Transform.Position + Vector3.UnitY * 2;
        hero.NotificationWithDelay("Red orbs heal you!", beside: globe);
        var text = Assert.Single(VisibleTexts);
        for (int i = 0; i < 20; i++)
        {
            TestInput.Wait(0.1);
            var distance = text.Transform.Position - (hero.Transform.Position + Vector3.UnitY);
            Assert.True(MathF.Abs(Vector3.Dot(distance, camera.Right)) > 2 || MathF.Abs(Vector3.Dot(distance, camera.Up)) > 1);
        }

        // The fight ends and the hero picks up the globe, but he can still read the message.
        var position = text.Transform.Position;
        hero.targeter.timePassedSinceNoTargets = 10;
        globe.Object.Destroy();
        TestInput.Wait(0.3);
        Assert.True(text.Object.Active);
        Assert.InRange(Vector3.Distance(text.Transform.Position, position), 0, 1);
    }

    /// <summary>They must stay readable as well.</summary>
    [Fact]
    public void Damage_numbers_give_way_to_a_running_hero()
    {
        hero.targeter = hero.Object.Add<Targeter>();
        TestInput.Wait(0.1);
        var camera = GameCamera.World!.Transform;
        ST.FloatingTextManager.ShowFloatingText(hero.Transform.Position + camera.Right * 2 + Vector3.UnitY, "77.77k", 2, isCritical: true);
        TestInput.Wait(0.4);
        hero.Transform.Position += camera.Right * 2;
        TestInput.Wait(0.3);
        var text = Assert.Single(VisibleTexts);
        var distance = text.Transform.Position - (hero.Transform.Position + Vector3.UnitY);
        Assert.True(MathF.Abs(Vector3.Dot(distance, camera.Right)) > 0.4f + text.FinalHalfSize.X || MathF.Abs(Vector3.Dot(distance, camera.Up)) > 0.8f + text.FinalHalfSize.Y);
        Assert.InRange(text.label.Alpha, 0.8f, 1);
    }

    [Fact]
    public void Damage_numbers_of_the_hero_do_not_cover_each_other()
    {
        var camera = GameCamera.World!.Transform;
        for (int round = 0; round < 20; round++)
        {
            for (int i = 0; i < 2; i++)
                ST.FloatingTextManager.ShowFloatingText(Vector3.Zero, "7777", 1, 8, type: FloatingTextType.PlayerGetHit);
            TestInput.Wait(0.7);
            Assert.True(VisibleTexts is [var a, var b] && a.Transform.Position - b.Transform.Position is var distance
                && (MathF.Abs(Vector3.Dot(distance, camera.Right)) > 0.9f * (a.FinalHalfSize.X + b.FinalHalfSize.X)
                    || MathF.Abs(Vector3.Dot(distance, camera.Up)) > 0.9f * (a.FinalHalfSize.Y + b.FinalHalfSize.Y)));
            TestInput.Wait(0.5);
        }
    }
}
