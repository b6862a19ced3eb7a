using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>The window of a <see cref="TalentsPopUp"/>.</summary>
public sealed class TalentsWindow : PanelWindow
{
    protected override string CloseSound => "ButtonNegative";

    protected override IEnumerator Appear()
    {
        group.Object.Active = true;
        bg.TweenAlpha(0.95f, 0.25).From(0);
        group.TweenAlpha(1, 0.25).From(0);
        groupRect.TweenScale(1, 0.2).From(new Vector3(1.05f));
        yield break;
    }
}
