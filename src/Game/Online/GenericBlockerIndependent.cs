namespace Game;

/// <summary>A cover over everything with one line of text. The game's time stands still while it is there.</summary>
public partial class GenericBlockerIndependent : Component
{
    public Label text = null!;
    public Image sign = null!;

    /// <summary>Puts one up; the caller destroys it. It outlives scenes.</summary>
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
