namespace Engine;

/// <summary>Two lines of text that fly in, stay for a while and fade out. Used for banners. Runs on game time.</summary>
public sealed class AnimatedTitle : Component
{
    private const float InTime = 0.6f, OutTime = 0.5f, LineDelay = 0.15f, FlyDistance = 420, ExtraLetterSpacing = 26;
    private readonly string[] texts = new string[2];
    private readonly float[] spacings = new float[2];
    private float time = -1;
    private bool leaving;

    public Label Line0 { get; set; } = null!;

    public Label Line1 { get; set; } = null!;

    public float Speed { get; set; } = 1;

    /// <summary>Seconds between flying in and fading out, or 0 to stay until <see cref="PlayOut"/> is called.</summary>
    public float SecondsShown { get; set; } = 2;

    public bool PlayWhenShown { get; set; }

    /// <summary>Sets the text of line 0 or 1. It appears with the next <see cref="PlayIn"/> or <see cref="Refresh"/>.</summary>
    public void SetText(int line, string text) => texts[line] = text;

    public void PlayIn()
    {
        Refresh();
        time = 0;
        leaving = false;
        Show();
    }

    public void PlayOut()
    {
        time = 0;
        leaving = true;
    }

    /// <summary>Shows the texts set with <see cref="SetText"/> immediately.</summary>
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
            float outProgress = Math.Clamp(time / OutTime, 0, 1);
            line.Alpha = 1 - outProgress;
            line.LetterSpacing = spacings[index] + outProgress * outProgress * ExtraLetterSpacing;
            return;
        }
        float progress = Math.Clamp((time - index * LineDelay) / InTime, 0, 1), rest = MathF.Pow(1 - progress, 4);
        line.Alpha = MathF.Min(1, progress * 2);
        line.LetterSpacing = spacings[index] + rest * ExtraLetterSpacing;
        line.Shift = side * rest * FlyDistance;
    }
}
