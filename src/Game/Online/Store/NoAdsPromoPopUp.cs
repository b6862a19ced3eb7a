using System.Collections;

namespace Game;

/// <summary>Advertises Hero Pass Plus, which removes all ads.</summary>
public class NoAdsPromoPopUp : Component
{
    public GenericPopUp genericPopUp = null!;
    public Button noThanksButton = null!;
    public Button moreDetailsButton = null!;
    public Button bgCloseButton = null!;
    public Button closeButton = null!;

    protected override void FirstFrame() => Run(Open());

    protected override void Deactivated() => ZavikAdsManager.isShowingNoAdsPromo = false;

    private IEnumerator Open()
    {
        yield return Wait.EndOfFrame;
        genericPopUp.Run(genericPopUp.Show());
        Bind(noThanksButton, genericPopUp.Close);
        Bind(closeButton, genericPopUp.Close);
        Bind(bgCloseButton, genericPopUp.Close);
        Bind(moreDetailsButton, () =>
        {
            genericPopUp.Close();
            ST.UIManager.OpenHeroPassPanel();
            ST.UIManager.OpenHeroPassPopUp(HeroPassType.HeroPassPlus, onClose: null);
        });

        static void Bind(Button button, Action handler)
        {
            button.Click.Clear();
            button.Click.Add(handler);
        }
    }
}
