namespace Game;

/// <summary>Asks for a typed word before something that cannot be undone.</summary>
public partial class GenericImportantConfirmationPopUpController : Component
{
    /// <summary>Caption of the confirm button.</summary>
    public Label buttonText = null!;
    public Label descriptionText = null!;
    public GenericPopUpBehaviour popUp = null!;
    public TextInput inputField = null!;
    public Button confirmButton = null!;
    [NotAuthored] public Action? onConfirm;

    /// <summary>The word to type.</summary>
    [NotAuthored] public string requiredText = "";

    public void SetUp(string description, string requiredText, Action? onConfirm)
    {
        descriptionText.Text = $"{description}\n\n{Text("type_x_in_textbox", requiredText)}\n\n<color=red>{Text("action_cannot_be_undone")}</color>";
        (this.requiredText, this.onConfirm) = (requiredText, onConfirm);
        buttonText.Text = requiredText;
    }

    public void OnConfirm()
    {
        if (inputField.Text != requiredText)
        {
            ST.UIManager.ShowBasicPopUp(Text("okay"), Text("error"), Text("type_x_in_textbox", requiredText));
            return;
        }
        onConfirm?.Invoke();
        popUp.Close();
    }

    protected override void Started() => confirmButton.Click.Add(OnConfirm);

    private static string Text(string key, params ReadOnlySpan<object?> args) => ST.GetLocalizedString(LocalizationTable.Generic, key, args);
}
