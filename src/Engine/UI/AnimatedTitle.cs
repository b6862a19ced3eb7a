namespace Engine;

/// <summary>Two lines that fly in, stay for a while and fade out again. Made for banners; runs on game time.</summary>
public sealed class AnimatedTitle : Component
{
    private const float InTime = 0.6f, OutTime = 0.5f, LineDelay = 0.15f, Way = 420, Spread = 26;
    private readonly string[] texts = new string[2];
    private readonly float[] spacings = new float[2];
    private float time = -1;
    private bool leaving;

    public Label Line0 { get; set; } = null!;

    public Label Line1 { get; set; } = null!;

    public float Speed { get; set; } = 1;

    /// <summary>How long the lines stay between flying in and fading out; 0 = until <see cref="PlayOut"/>.</summary>
    public float SecondsShown { get; set; } = 2;

    public bool PlayWhenShown { get; set; }

    /// <summary>Line 0 or 1; seen from the next play or refresh on.</summary>
    public void SetText(int line, string text) => texts[line] = text;

    public void PlayIn()
    {
        Refresh();
        (time, leaving) = (0, false);
        Show();
    }

    public void PlayOut() => (time, leaving) = (0, true);

    /// <summary>Takes over the texts at once.</summary>
    public void Refresh()
    {
        if (texts[0] is not null)
            Line0.Text = texts[0];
        if (texts[1] is not null)
            Line1.Text = texts[1];
    }

    protected override void Created() => (spacings[0], spacings[1]) = (Line0.LetterSpacing, Line1.LetterSpacing);

    protected override void Activated()
    {
        if (PlayWhenShown)
            PlayIn();
        else if (time < 0)
            Line0.Enabled = Line1.Enabled = false;
    }

    protected override void Frame()
    {
        if (time < 0)
            return;
        time += Time.Step * Speed;
        if (!leaving && SecondsShown > 0 && time >= InTime + LineDelay + SecondsShown * Speed)
            PlayOut();
        else if (leaving && time >= OutTime)
        {
            time = -1;
            Line0.Enabled = Line1.Enabled = false;
            return;
        }
        Show();
    }

    private void Show()
    {
        Show(Line0, 0, -1);
        Show(Line1, 1, 1);
    }

    private void Show(Label line, int index, int side)
    {
        line.Enabled = true;
        if (leaving)
        {
            float gone = Math.Clamp(time / OutTime, 0, 1);
            line.Alpha = 1 - gone;
            line.LetterSpacing = spacings[index] + gone * gone * Spread;
            return;
        }
        float part = Math.Clamp((time - index * LineDelay) / InTime, 0, 1), rest = MathF.Pow(1 - part, 4);
        line.Alpha = MathF.Min(1, part * 2);
        line.LetterSpacing = spacings[index] + rest * Spread;
        line.Shift = side * rest * Way;
    }
}
