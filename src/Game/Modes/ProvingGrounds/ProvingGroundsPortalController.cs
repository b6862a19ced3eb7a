namespace Game;

/// <summary>The entrance to the proving grounds, and to the skill tree that players improve with the soul gems they earn there.</summary>
public class ProvingGroundsPortalController : ModePortal
{
    protected override MapPoiType MapIcon => MapPoiType.ProvingGrounds;

    protected override BottomPopUpController Offer() => ST.UIManager.ShowBottomPopUp(
        ST.Text("proving_grounds"), ST.Text("proving_grounds_portal_desc"),
        [(ST.Text("proving_grounds"), ST.UIManager.OpenProvingGroundsPanel, ButtonGenericTypes.Orange),
            (ST.Text("ascension"), ST.UIManager.OpenBigSkillTreePanel, ButtonGenericTypes.Positive)],
        "proving_grounds", isActionAutoClose: false);
}
