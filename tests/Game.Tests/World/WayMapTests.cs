using System.Numerics;

namespace Game.Tests;

public class WayMapTests
{
    /// <summary>Two lands with a bridge at the upper end of the gap.</summary>
    private static readonly string[] land =
    [
        "....................",
        "........====........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
        "........    ........",
    ];

    private readonly WayMap map = new(Sheet(land, 4), default);

    [Theory]
    [InlineData(4, 4, 150, 4, 60, 70)]
    [InlineData(4, 38, 60, 38, 60, 38)]
    [InlineData(62, 72, 150, 4, 102, 72)]
    [InlineData(4, 4, 12, 8, 12, 8)]
    public void An_arrow_leads_over_the_bridge(float x, float z, float toX, float toZ, float nearX, float nearZ)
    {
        Vector3 hero = new(x, 0, z), goal = new(toX, 0, toZ);
        map.Toward(hero, goal);
        // Another core counts the way.
        SpinWait.SpinUntil(() => map.Knows(goal), 10_000);
        var heading = map.Toward(hero, goal);
        Assert.True(Vector3.Distance(heading, new(nearX, 0, nearZ)) < 14, $"He is sent to {heading:N0}.");
    }

    [Fact]
    public void It_stays_calm_while_its_goal_runs_about()
    {
        Vector3 hero = new(4, 0, 4), goal = new(150, 0, 4);
        map.Toward(hero, goal);
        SpinWait.SpinUntil(() => map.Knows(goal), 10_000);
        var heading = map.Toward(hero, goal);
        for (int step = 0; step < 8; step++)
            Assert.Equal(heading, map.Toward(hero, goal += new Vector3(0, 0, 2)));
    }

    /// <summary>Each letter becomes so many squares in both directions.</summary>
    private static Texture Sheet(string[] rows, int size)
    {
        int across = rows[0].Length * size, along = rows.Length * size;
        var sheet = new Texture(across, along, gray: true);
        for (int y = 0; y < along; y++)
            for (int x = 0; x < across; x++)
                sheet.Pixels[y * across + x] = (byte)(Is(x, y) ? (Is(x + 1, y) ? WayMap.ToRight : 0) + (Is(x, y + 1) ? WayMap.ToAbove : 0) : 0);
        return sheet;

        bool Is(int x, int y) => x < across && y < along && rows[rows.Length - 1 - y / size][x / size] is '.' or '=';
    }
}
