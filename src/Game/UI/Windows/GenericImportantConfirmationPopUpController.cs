namespace Game;

/// <summary>Asks the player to type a word before doing something that can't be undone.</summary>
public class GenericImportantConfirmationPopUpController : Component
{
    /// <summary>Caption of the confirm button.</summary>
    public Label buttonText = null!;
    public Label descriptionText = null!;
    public GenericPopUpBehaviour popUp = null!;
    public TextInput inputField = null!;
    public Button confirmButton = null!;
    [NotAuthored] public Action? onConfirm;

    /// <summary>The word that the player must type.</summary>
    [NotAuthored] public string requiredText = "";

    public void SetUp(string description, string requiredText, Action? onConfirm)
    {
        descriptionText.Text = $"{description}\n\n{ST.Text("type_x_in_textbox", requiredText)}\n\n<color=red>{ST.Text("action_cannot_be_undone")}</color>";
        this.requiredText = requiredText;
        this.onConfirm = onConfirm;
        buttonText.Text = requiredText;
    }

    public void OnConfirm()
    {
        if (inputField.Text != requiredText)
        {
            ST.UIManager.ShowError(ST.Text("type_x_in_textbox", requiredText));
            return;
        }
        onConfirm?.Invoke();
        popUp.Close();
    }

    protected override void FirstFrame() => confirmButton.Click.Add(OnConfirm);
}
