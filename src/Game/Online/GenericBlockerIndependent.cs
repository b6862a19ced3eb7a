namespace Game;

/// <summary>Covers the whole screen with a message and pauses the game.</summary>
public class GenericBlockerIndependent : Component
{
    public Label text = null!;
    public Image sign = null!;

    /// <summary>Shows a message. It stays, even if another scene is loaded, until the caller destroys the returned object.</summary>
    public static GenericBlockerIndependent Show(string message)
    {
        var blocker = Templates.Get(nameof(GenericBlockerIndependent))!.Instantiate().Get<GenericBlockerIndependent>()!;
        blocker.Object.SurvivesSceneLoads = true;
        blocker.text.Text = message;
        return blocker;
    }

    protected override void Activated()
    {
        Time.Stopped.While(this);
        sign.Transform.TweenScale(1.12f, 0.6).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth).RealTime();
    }
}
