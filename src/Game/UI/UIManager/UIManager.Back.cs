using System.Numerics;

namespace Game;

// What the Escape and Enter keys do.
public partial class UIManager
{
    /// <summary>
    /// Handles the Escape key: skips a step of a tutorial, closes the topmost window, returns from a page to the world, or opens or closes the menu there.
    /// </summary>
    internal void GoBack()
    {
        if (ST.TutorialManager.OrNull()?.SkipStep() == true)
            return;
        if (Scene.FindAll<DropDown>().Find(static list => list.IsOpen) is { } open)
            open.Close();
        else if (Scene.FindAll<Button>().FindLast(IsReachableCloseButton) is { } closeButton)
        {
            // The button doesn't react while the window is still opening.
            if (closeButton.Reacts)
                closeButton.Click.Raise(closeButton);
        }
        else if (Scene.FindAll<GenericPopUp>()
            .FindLast(static question => question is { putOff: not null, buttons: [{ button.Rect.IsReachable: true }, ..] }) is { } question)
        {
            question.Close();
            question.putOff!();
        }
        else if (Scene.FindAll<Button>().FindLast(static button => button.Object.Name == "ExitTab" && button.Rect.IsReachable) is { } exit)
            exit.Click.Raise(exit);
        // Some windows can only be closed by a click next to them.
        else if (Pointer.PartAt(Vector2.One)?.Get<Button>() is { Reacts: true } beside && beside.Object.GetInParents<Window>() is not null)
            beside.Click.Raise(beside);
        // The player has paid for the chest, so continue opening it instead of closing it.
        else if (Scene.FindFirst<ShopTreasureChestInterface>() is { } chest)
            chest.ProcessTap();
        else if (headerController.OrNull()?.menuDropdown is { isOpen: true } entries)
            entries.Close();
        else if (showMenuButton.Rect.IsReachable)
            OnShowMenuButtonPressed();
        // In a game mode, open the small menu, which contains the options and the way out of the mode.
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

    /// <summary>Returns whether a page is open while the footer is hidden. The player can then only leave the page with Escape.</summary>
    private bool IsPageWithoutBar(FooterController bar) => !IsOnWorldTab && (uiHidden || !bar.Object.Active);

    /// <summary>
    /// Handles the Enter key: presses the topmost button that Enter may press (see <see cref="Button.IsYes"/>). If there is none, does what the tutorial asks
    /// for.
    /// </summary>
    private static void Confirm()
    {
        if (Scene.FindAll<Button>().FindLast(static button => button.IsYes && button.Rect.IsReachable) is { } yes)
            yes.Press();
        else
            ST.TutorialManager.OrNull()?.PerformStep();
    }

    private static bool IsReachableCloseButton(Button button) =>
        (button.IsWayOut || button.Object.Name is "Cancel" or "CancelButton" or "DoneButton"
            || button.Object.Name.Contains("Close", StringComparison.OrdinalIgnoreCase))
        && button.Rect.IsReachable;
}
