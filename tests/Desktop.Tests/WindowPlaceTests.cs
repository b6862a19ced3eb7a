using Engine.Desktop;

namespace Desktop.Tests;

public class WindowPlaceTests
{
    [Theory]
    [InlineData(1366, 768, 1, "509 74 347 618 max")]
    [InlineData(1920, 1080, 1, "705 87 509 905 free")]
    [InlineData(1920, 1080, 1.25, "711 98 496 883 max")]
    [InlineData(3840, 2160, 2, "1410 174 1018 1810 free")]
    public void The_first_window_is_a_page_as_high_as_the_desktop_allows(int width, int height, float scale, string expected) =>
        Assert.Equal(expected, WindowPlace.First(new(0, 0, width, height), scale).ToString());

    [Theory]
    [InlineData("300 80 800 700 free", true)]
    [InlineData("2000 80 800 700 max", true)]
    [InlineData("1700 80 800 700 full", true)]
    [InlineData("300 -40 800 700 free", false)]
    [InlineData("3800 80 800 700 free", false)]
    [InlineData("300 80 800 free", false)]
    [InlineData("300 80 800 x free", false)]
    [InlineData("300 80 800 700 wide", false)]
    [InlineData("", false)]
    public void It_comes_back_where_its_title_can_still_be_reached(string kept, bool isTaken)
    {
        Rect[] monitors = [new(0, 0, 1920, 1080), new(1920, 0, 1920, 1080)];
        Assert.Equal(isTaken ? kept : null, WindowPlace.Read(kept, monitors, 1)?.ToString());
    }
}
