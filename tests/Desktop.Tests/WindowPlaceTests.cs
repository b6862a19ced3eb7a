using Engine.Desktop;

namespace Desktop.Tests;

public class WindowPlaceTests
{
    [Theory]
    [InlineData(1366, 768, 1, "85 48 1195 672 max")]
    [InlineData(1920, 1080, 1, "160 90 1600 900 free")]
    [InlineData(1920, 1080, 1.25, "106 60 1707 960 max")]
    [InlineData(3840, 2160, 2, "320 180 3200 1800 free")]
    [InlineData(1080, 1920, 1, "90 160 900 1600 free")]
    public void First_window_suits_shape_and_scale_of_display(int width, int height, float scale, string expected) =>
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
    public void Window_position_is_restored_if_title_bar_is_visible(string stored, bool isRestored)
    {
        Rect[] monitors = [new(0, 0, 1920, 1080), new(1920, 0, 1920, 1080)];
        Assert.Equal(isRestored ? stored : null, WindowPlace.Read(stored, monitors, 1)?.ToString());
    }
}
