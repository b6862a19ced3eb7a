using System.Numerics;

namespace Game;

// The Escape key, and Enter for questions, lessons and whatever a click continues.
public partial class UIManager
{
    /// <summary>
    /// Goes on from a lesson's step; closes the window on top as a touch on its cross would; without one it leads from a page back to the world,
    /// and there it opens and closes the menu.
    /// </summary>
    internal void GoBack()
    {
        if (ST.TutorialManager.OrNull()?.SkipStep() == true)
            return;
        if (Scene.FindAll<DropDown>().Find(static list => list.IsOpen) is { } open)
            open.Close();
        else if (Scene.FindAll<Button>().FindLast(IsReachableCross) is { } cross)
        {
            // Not while the window is still opening.
            if (cross.Reacts)
                cross.Click.Raise(cross);
        }
        else if (Scene.FindAll<GenericPopUp>()
            .FindLast(static question => question is { putOff: not null, buttons: [{ button.Rect.IsReachable: true }, ..] }) is { } question)
        {
            question.Close();
            question.putOff!();
        }
        else if (Scene.FindAll<Button>().FindLast(static button => button.Object.Name == "ExitTab" && button.Rect.IsReachable) is { } exit)
            exit.Click.Raise(exit);
        // Some windows close only by a touch beside them.
        else if (Pointer.PartAt(Vector2.One)?.Get<Button>() is { Reacts: true } beside && beside.Object.GetInParents<Window>() is not null)
            beside.Click.Raise(beside);
        // It is paid for: the way out leads through it.
        else if (Scene.FindFirst<ShopTreasureChestInterface>() is { } chest)
            chest.ProcessTap();
        else if (headerController.OrNull()?.menuDropdown is { isOpen: true } entries)
            entries.Close();
        else if (showMenuButton.Rect.IsReachable)
            OnShowMenuButtonPressed();
        // In a mode: to leave it, or to the options.
        else if (uiHidden && headerController.OrNull() is { breadCrumbButtonGame: { Reacts: true, Rect.IsReachable: true } } header)
            header.BreadCrumbButtonOnClick();
        else if (footer.OrNull() is { } bar
            && (IsPageWithoutBar(bar) || !uiHidden && ((RectTransform)bar.navigationTabs[FooterController.World].tab.Transform).IsReachable))
        {
            bar.Object.Active = true;
            bar.RedirectToGameplay();
            bar.BackToPlay();
        }
    }

    /// <summary>Nothing else would lead out of it.</summary>
    private bool IsPageWithoutBar(FooterController bar) => !IsOnWorldTab && (uiHidden || !bar.Object.Active);

    /// <summary>
    /// Presses the green button of the question on top, unless that costs something, or goes on from a page that a click continues;
    /// without them it follows the lesson.
    /// </summary>
    private static void SayYes()
    {
        if (Scene.FindAll<Button>().FindLast(static button => button.IsYes && button.Rect.IsReachable) is { } yes)
            yes.Press();
        else
            ST.TutorialManager.OrNull()?.Obey();
    }

    private static bool IsReachableCross(Button button) =>
        (button.IsWayOut || button.Object.Name is "Cancel" or "CancelButton" or "DoneButton"
            || button.Object.Name.Contains("Close", StringComparison.OrdinalIgnoreCase))
        && button.Rect.IsReachable;
}
