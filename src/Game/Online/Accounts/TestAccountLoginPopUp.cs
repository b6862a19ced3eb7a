namespace Game;

/// <summary>Turns the account into a test account if the player enters a valid code.</summary>
public class TestAccountLoginPopUp : PanelWindow
{
    private const int TesterLevel = 100;
    public TextInput codeInputField = null!;
    public SceneObject loading = null!;
    public Button loginButton = null!;

    protected override void Opening()
    {
        loading.Active = false;
        loginButton.Click.Add(() => OnLoginButtonClicked().Forget());
    }

    public async Task OnLoginButtonClicked()
    {
        string code = codeInputField.Text;
        loading.Active = true;
        loginButton.Interactable = false;
        bool isAccepted = await Authenticate(code);
        if (!this.Alive())
            return;
        loading.Active = false;
        loginButton.Interactable = true;
        if (isAccepted)
            ApplyTestAccount();
    }

    public static async Task<bool> Authenticate(string code)
    {
        try
        {
            var answer = await OutsideServices.Current.Cloud.CallFunction("ActivateTestAccount", new Dictionary<string, object?> { ["AccessToken"] = code });
            return (bool?)answer["success"] ?? false;
        }
        catch (ServiceException e)
        {
            Log.Error("The tester code couldn't be checked: " + e.Message);
            return false;
        }
    }

    private void ApplyTestAccount()
    {
        var hub = ST.GameplayManager;
        hub.playerLevelController.SetPlayerLevel(TesterLevel);
        foreach (string tutorial in (ReadOnlySpan<string>)["UpgradeItem", "RefiningTutorialA", "ForgingTutorial"])
            ST.TutorialManager.MarkAsCompleteTutorial(tutorial);
        ST.SaveManager.playerAccountData.isTestAccount = true;
        ST.SaveManager.SavePlayerAccountData();
        hub.performanceMonitor.OrNull()?.Active = true;
        ST.UIManager.footer.OrNull()?.Object.Active = true;
        ST.UIManager.UIVisibleMode();
        // Close the account window. Otherwise it would cover the shop and keep the game paused.
        Scene.FindFirst<AccountSettingsController>()?.CloseWindow();
        ST.UIManager.RedirectToOffers();
        Object.Destroy();
    }
}
