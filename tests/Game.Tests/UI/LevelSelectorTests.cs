using System.Numerics;

namespace Game.Tests;

public class LevelSelectorTests
{
    [Fact]
    public void Levels_can_be_selected_with_arrows_by_dragging_and_with_the_mouse_wheel()
    {
        TestGame.Start();
        var selector = Templates.Get("LevelSelector")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<GenericLevelSelector>()!;
        List<int> chosen = [];
        selector.OnLevelSelected += chosen.Add;
        selector.SetUp(10, 10, 12);
        GameLoop.Step(0);
        var cells = selector.GetAllInChildren<GenericLevelSelectorStep>();
        Assert.Equal(("1", "10", 10f), (cells[0].levelText.Text, cells[^1].levelText.Text, selector.stepSlider.Value));
        Assert.True(cells[^1].selectedLevelImage.Active && cells[^1].completedImage.Active);

        TestInput.Click(selector.rightButton.Object);
        Assert.Equal(("11", "20"), (cells[0].levelText.Text, cells[^1].levelText.Text));
        Assert.True(cells[0].selectedLevelImage.Active && cells[0].chestImage.Active && cells[0].nextPlayableLevel.Active);
        TestInput.Click(selector.rightButton.Object);
        TestInput.Click(selector.rightButton.Object);
        Assert.Equal([10, 11, 12], chosen);

        var middle = TestInput.PointOn(selector.Object);
        float unit = Vector2.Distance(selector.stepContainer.ToScreen(Vector2.Zero), selector.stepContainer.ToScreen(Vector2.UnitX));
        TestInput.Drag(middle, middle - new Vector2(90 * unit, 0));
        Assert.Equal(12, chosen[^1]);
        TestInput.Drag(middle, middle - new Vector2(350 * unit, 0));
        Assert.InRange(chosen[^1], 9, 10);
        Assert.Equal("1", cells[0].levelText.Text);
        int before = chosen[^1];
        TestInput.Drag(middle, middle + new Vector2(150 * unit, 0));
        Assert.Equal(before + 1, chosen[^1]);

        // One notch of the wheel, split into four parts as touchpads do.
        for (int i = 0; i < 4; i++)
        {
            TestInput.Wheel(middle, -0.25f);
            GameLoop.Step(0);
        }
        Assert.Equal(before, chosen[^1]);

        // Turn the wheel by two notches. Some systems report a notch as a small value.
        for (int i = 0; i < 2; i++)
        {
            TestInput.Wait(0.3);
            TestInput.Wheel(middle, 0.1f);
            GameLoop.Step(0);
        }
        Assert.Equal(before + 2, chosen[^1]);
    }
}
