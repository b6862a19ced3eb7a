namespace Game;

/// <summary>Scrolls the list of a drop-down to the chosen option when it opens.</summary>
public sealed partial class DropdownScrollFix : Component, IClickHandler
{
    void IClickHandler.Clicked(PointerEvent e) => this.CallAfter(ShowChosen, 0.05f);

    private void ShowChosen()
    {
        if (Get<DropDown>() is not { Options.Count: > 1 } choice || Object.Find("Dropdown List")?.GetInChildren<ScrollView>() is not { } list)
            return;
        list.VerticalPosition = Math.Clamp(1 - choice.Value / (choice.Options.Count - 1f), 0, 1);
    }
}
