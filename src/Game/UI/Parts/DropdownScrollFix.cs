namespace Game;

/// <summary>Not used by the game: scrolls the list of a drop-down to the selected option when it opens.</summary>
public sealed class DropdownScrollFix : Component, IClickHandler
{
    void IClickHandler.Clicked(PointerEvent e) => this.CallAfter(ScrollToSelected, 0.05f);

    private void ScrollToSelected()
    {
        if (Get<DropDown>() is not { Options.Count: > 1 } dropDown || Object.Find("Dropdown List")?.GetInChildren<ScrollView>() is not { } list)
            return;
        list.VerticalPosition = Math.Clamp(1 - dropDown.Value / (dropDown.Options.Count - 1f), 0, 1);
    }
}
