namespace Game.Tests;

public class SeededGeneratorTests
{
    [Theory]
    [InlineData(0, 1_559_595_546, 1_755_192_844, 1_649_316_166)]
    [InlineData(1, 534_011_718)]
    public void Each_seed_gives_a_fixed_sequence(int seed, params int[] expected)
    {
        var generator = new SeededGenerator(seed);
        Assert.Equal(expected, expected.Select(_ => generator.Next()));
    }

    [Fact]
    public void Numbers_stay_in_range_for_extreme_seeds()
    {
        foreach (int seed in (int[])[int.MinValue, int.MaxValue, -1, 161_803_398])
        {
            var generator = new SeededGenerator(seed);
            for (int i = 0; i < 1000; i++)
                Assert.InRange(generator.Next(8), 0, 7);
        }
    }

    [Fact]
    public void Texts_and_dates_have_fixed_hashes()
    {
        Assert.Equal(371_857_150, SeededGenerator.Hash(""));
        Assert.Equal(1_278_563_658, SeededGenerator.Hash(SeededGenerator.DayText(new DateTime(2024, 1, 1, 23, 59, 0))));
        Assert.Equal(-1_138_341_688, SeededGenerator.DayHash(new DateTime(2026, 1, 1, 23, 59, 0)));
    }
}
