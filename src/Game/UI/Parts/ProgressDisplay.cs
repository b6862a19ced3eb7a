namespace Game;

/// <summary>Not used by the game: shows progress as a ring, a percentage and a count, with an animation.</summary>
public sealed class ProgressDisplay : Component
{
    public Label title = null!;
    public Label percent = null!;
    public Label count = null!;
    public Image radialFill = null!;

    public void SetUp(string title, float percent, string count)
    {
        this.title.Text = title;
        this.count.TweenText(count, 0.5);
        this.percent.TweenText($"{percent:0.0}%", 1);
        radialFill.TweenFill(percent / 100, 1).From(0);
    }
}
