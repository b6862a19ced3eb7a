using System.Collections;

namespace Game;

/// <summary>The window that celebrates a new level of the hero or of a mastery.</summary>
public class LevelUpUiController : Component
{
    public CanvasGroup group = null!;
    public Sprite? levelUpBg;
    public Sprite? masteryUpBg;
    public Image bgImage = null!;
    public Label mainLine1 = null!;
    public Label mainLine2 = null!;
    public RectTransform resultGrid = null!;

    /// <summary>Template of a line.</summary>
    public LevelUpUiResultController resultPrefab = null!;

    /// <summary>Number of levels that are celebrated together.</summary>
    [NotAuthored] public int levels = 1;

    public void SetLevelUpUi(bool isMastery, string mainLine1Text, string mainLine2Text, List<LevelUpResult> results)
    {
        bgImage.Sprite = isMastery ? masteryUpBg : levelUpBg;
        mainLine1.Text = mainLine1Text;
        mainLine2.Text = mainLine2Text;
        foreach (var result in results)
            resultPrefab.Instantiate(resultGrid).SetResultText(result);
    }

    public IEnumerator Show()
    {
        Object.Active = true;
        group.TweenAlpha(1, 1).From(0).RealTime();
        Transform.TweenScale(0.9f, 3).From(new System.Numerics.Vector3(0.875f)).Ease(Ease.OutSine).RealTime();
        yield return Wait.RealSeconds(3);
        group.TweenAlpha(0, 0.5).RealTime();
        Object.Destroy(0.51, realTime: true);
    }

    protected override void Created() => Object.Active = false;
}
