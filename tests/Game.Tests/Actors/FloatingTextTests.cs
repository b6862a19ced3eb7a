using System.Numerics;

namespace Game.Tests;

public class FloatingTextTests
{
    private readonly PlayerController hero = Playing.StartFight();

    private static List<FloatingText> Shown => Scene.FindAll<FloatingText>();

    /// <summary>Type, critical, text, shade, size and how long it is seen at a duration of 1 s.</summary>
    [Theory]
    [InlineData(FloatingTextType.Normal, false, "7", "hit", 0.45f, 0.625f)]
    [InlineData(FloatingTextType.Normal, true, "<sprite name=\"critDamage\" color=\"#FF0068\">7", "critical", 0.5f, 0.625f)]
    [InlineData(FloatingTextType.Bleed, false, "<sprite name=bloodDrop>7", "bleed", 0.45f, 0.5f)]
    [InlineData(FloatingTextType.Poison, false, "<sprite name=poisonDrop>7", "poison", 0.425f, 0.5f)]
    [InlineData(FloatingTextType.Fire, false, "<sprite name=fireDrop>7", "burn", 0.45f, 0.5f)]
    [InlineData(FloatingTextType.PlayerGetHit, true, "-7", "bleed", 0.5f, 1.125f)]
    [InlineData(FloatingTextType.PlayerHealed, true, "+7", "heal", 0.5f, 0.75f)]
    [InlineData(FloatingTextType.Notification, false, "7", "white", 0.5f, 0.75f)]
    public void Every_type_has_its_look_and_time(FloatingTextType type, bool critical, string text, string shade, float size, float seconds)
    {
        // Fades go on while the game stands still.
        Time.Scale = 0;
        ST.FloatingTextManager.ShowFloatingText(new(0, 5, 0), "7", 1, isCritical: critical, type: type);
        var shown = Assert.Single(Shown);
        Assert.Equal((text, shade), (shown.label.Text, shown.label.Gradient));
        Assert.Equal(size, shown.Size, 0.0001f);
        Playing.Run(seconds - 0.05);
        Assert.Single(Shown);
        Playing.Run(0.1);
        Assert.Empty(Shown);
    }

    [Theory]
    [InlineData(FloatingTextType.Normal, 3, "7 7 7")]
    [InlineData(FloatingTextType.Normal, 5, "35")]
    [InlineData(FloatingTextType.PlayerGetHit, 2, "-14")]
    public void A_blow_into_a_crowd_has_one_number(FloatingTextType type, int hits, string expected)
    {
        for (int i = 0; i < hits; i++)
            ST.FloatingTextManager.ShowDamage(new(i, 5, 0), 7, 1, 5, false, false, type);
        Assert.Equal(expected, string.Join(" ", Shown.Select(text => text.label.Text)));
        Playing.Run(0.5);
        ST.FloatingTextManager.ShowDamage(new(0, 5, 0), 7, 1, 5, false, false, type);
        Assert.Equal(Shown.Count, hits > 3 || type != FloatingTextType.Normal ? 2 : 4);
    }

    /// <summary>A window that stops the game may open in the middle of a blow, and the numbers fade meanwhile.</summary>
    [Theory]
    [InlineData(FloatingTextType.Normal, 4, "9")]
    [InlineData(FloatingTextType.PlayerGetHit, 1, "-9")]
    public void A_hit_after_a_pause_has_its_own_number(FloatingTextType type, int hits, string expected)
    {
        for (int i = 0; i < hits; i++)
            ST.FloatingTextManager.ShowDamage(new(i, 5, 0), 7, 1, 5, false, false, type);
        Time.Scale = 0;
        Playing.Run(2);
        Time.Scale = 1;
        ST.FloatingTextManager.ShowDamage(new(0, 5, 0), 9, 1, 5, false, false, type);
        Assert.Equal(expected, Assert.Single(Shown).label.Text);
    }

    [Fact]
    public void There_is_room_for_a_hundred()
    {
        for (int i = 0; i < 101; i++)
            ST.FloatingTextManager.ShowFloatingText(Vector3.Zero, "7");
        Assert.Equal(100, Shown.Count);
        Playing.Run(2);
        ST.FloatingTextManager.ShowFloatingText(Vector3.Zero, "7");
        Assert.Single(Shown);
    }

    [Fact]
    public void A_notice_follows_the_hero_and_sinks_beside_him()
    {
        ST.FloatingTextManager.ShowFloatingText(Vector3.Zero, "Full", 4, type: FloatingTextType.Notification);
        Playing.Run(0.1);
        hero.Transform.Position = new(20, 0, 0);
        Playing.Run(0.05);
        var place = Shown[0].Transform.Position;
        Assert.Equal(20.85f, place.X, 0.001f);
        Assert.InRange(place.Y, -1, 0);
        Playing.Run(2);
        Assert.InRange(Shown[0].Transform.Position.Y, -3, -2);
    }
}
