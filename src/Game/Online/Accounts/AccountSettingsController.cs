using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>The account window, in which the player can link outside accounts, save the game, log out and delete the account. Pauses the game.</summary>
public class AccountSettingsController : Window
{
    private const float openingSeconds = 0.5f;

    public Button appleLoginButton = null!;
    public Button googleLoginButton = null!;
    public Button facebookLoginButton = null!;
    public Button logoutButton = null!;
    public Button deleteAccountButton = null!;
    public Button saveToCloudButton = null!;
    public Button copyToClipboardButton = null!;
    public CanvasGroup accountWindowGroup = null!;
    public RectTransform accountWindow = null!;
    public Image bgImage = null!;
    public Label mainText = null!;
    public Label playerId = null!;

    private readonly List<AccountLinkType> accountLinkTypes = [];
    private ZavikAuthManager authManager = null!;
    private GenericBlockerIndependent? loadingWindow;

    protected override CanvasGroup Content => accountWindowGroup;

    protected override Button? OutsideButton => null;

    protected override string CloseSound => "ButtonNegative";

    protected override void Created()
    {
        Time.Stopped.While(this);
        authManager = Get<ZavikAuthManager>()!;
        accountWindowGroup.Interactable = false;
        HideButton(appleLoginButton);
        HideButton(googleLoginButton);
        HideButton(logoutButton);
        accountWindow.Object.Active = false;
        authManager.OnLinkSuccess += OnLinkSuccess;
        authManager.OnAuthStart += OnAnyAuthStart;
        authManager.OnAuthFail += OnAnyLoginFail;
    }

    protected override void FirstFrame()
    {
        Run(Show());
        Fill().Forget();
    }

    protected override void Destroyed() => ST.GameplayManager.OrNull()?.Pause(this, false);

    protected override IEnumerator Appear()
    {
        bgImage.TweenAlpha(0.975f, 0.25).From(0.8f);
        var size = accountWindow.Size;
        accountWindow.Object.Active = true;
        accountWindow.TweenSize(size, openingSeconds).From(size with { Y = 0 });
        accountWindowGroup.TweenAlpha(1, openingSeconds).From(0);
        yield return Wait.Seconds(openingSeconds);
    }

    protected override float Disappear()
    {
        closeButton!.Transform.ClickEffect();
        bgImage.TweenAlpha(0, 0.35);
        accountWindow.TweenSize(accountWindow.Size with { Y = 0 }, openingSeconds);
        accountWindowGroup.TweenAlpha(0, 0.35);
        return openingSeconds;
    }

    private async Task Fill()
    {
        string id = OutsideServices.Current.Accounts.PlayerId ?? "";
        playerId.Text = ST.Text("player_id") + ": " + id;
        saveToCloudButton.Click.Add(OnCloudSaveButtonClick);
        await FetchAccountLinkTypes();
        if (!this.Alive())
            return;
        UpdateLinkState();
        ST.GameplayManager.Pause(this, true);
        copyToClipboardButton.Click.Clear();
        copyToClipboardButton.Click.Add(() =>
        {
            ST.UIManager.BubbleNotification(copyToClipboardButton.Transform, ST.Text("copied"), 2.5f, offset: new Vector3(0, -100, 0));
            Device.Clipboard = id;
        });
    }

    /// <summary>Asks the account service which accounts are linked. Closes the window if that fails.</summary>
    public async Task FetchAccountLinkTypes()
    {
        ShowLoading();
        try
        {
            var linked = await authManager.GetLinkedAccountTypes();
            accountLinkTypes.Clear();
            accountLinkTypes.AddRange(linked);
            // The guest button signs in to the last account on this device, even if it is linked. The player then isn't a guest, so correct the stored type.
            if (authManager.AuthData.authType == AuthType.Guest && linked.Count > 0)
                authManager.AuthData = new(Enum.Parse<AuthType>(linked[0].ToString()), "");
        }
        catch (Exception e)
        {
            Log.Exception(e, "Error while fetching account link types");
            if (this.Alive())
                Close();
        }
        HideLoading();
    }

    public void UpdateLinkState()
    {
        UpdateActionButtons();
        mainText.Text = accountLinkTypes.Count == 0
            ? ST.Text("sign_in_to_secure_progress")
            : ST.Text("linked_with_these") + string.Join(", ", accountLinkTypes.Select(NameOf)) + ".";
    }

    private static string NameOf(AccountLinkType type) => ST.Text(type switch
    {
        AccountLinkType.Apple => "link_apple",
        AccountLinkType.GooglePlayGames => "link_google_play",
        AccountLinkType.Facebook => "link_facebook",
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
    });

    public void UpdateActionButtons()
    {
        ShowButton(logoutButton, OnLogoutButtonClick);
        HideButton(appleLoginButton);
        Offer(googleLoginButton, OnGoogleLoginButtonClick, !accountLinkTypes.Contains(AccountLinkType.GooglePlayGames));
        Offer(facebookLoginButton, OnFacebookLoginButtonClick, !accountLinkTypes.Contains(AccountLinkType.Facebook));
        Offer(deleteAccountButton, OnDeleteAccountButtonClick, accountLinkTypes.Count > 0);

        static void Offer(Button button, Action handler, bool isOffered)
        {
            if (isOffered)
                ShowButton(button, handler);
            else
                HideButton(button);
        }
    }

    // Buttons for linking accounts.

    public void OnGoogleLoginButtonClick()
    {
        googleLoginButton.Transform.ClickEffect();
        authManager.LinkWithGooglePlayGames();
    }

    public void OnFacebookLoginButtonClick()
    {
        facebookLoginButton.Transform.ClickEffect();
        authManager.LinkWithFacebook();
    }

    public void OnAnyAuthStart() => ShowLoading();

    public void OnAnyLoginFail(string error)
    {
        HideLoading();
        Alert(ButtonGenericTypes.Negative, ST.Text("error"), error);
    }

    public void OnLinkSuccess(AccountLinkType accountLinkType)
    {
        ST.AudioManager.PlaySound("Success");
        accountLinkTypes.Add(accountLinkType);
        HideLoading();
        UpdateLinkState();
        Templates.Get(nameof(AccountLinkedSuccessfulPopUp))!.Instantiate(Transform);
    }

    // Buttons for logging out, deleting the account and saving. The first two end the game.

    public void OnLogoutButtonClick()
    {
        logoutButton.Transform.ClickEffect();
        ST.AudioManager.PlaySound("SalvageMenu");
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("log_out"),
            ST.Text(authManager.AuthData.authType == AuthType.Guest ? "log_out_message_guest" : "log_out_message_normal"),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Neutral),
                new(ST.Text("log_out"), ButtonGenericTypes.Negative, OnLogoutAccepted),
            ],
            450);
    }

    public void OnLogoutAccepted()
    {
        ShowLoading();
        authManager.Logout(isLoggedOut =>
        {
            if (isLoggedOut)
            {
                this.CallAfter(GameLoop.RequestQuit, 1);
                return;
            }
            HideLoading();
            Alert(ButtonGenericTypes.Negative, ST.Text("error"), ST.Text("log_out_failed"));
        });
    }

    public void OnDeleteAccountButtonClick()
    {
        deleteAccountButton.Transform.ClickEffect();
        ST.UIManager.ShowGenericImportantConfirmation(ST.Text("delete_account_confirmation"), ST.Text("delete"), OnDeleteAccountAccepted);
    }

    public void OnDeleteAccountAccepted() => OnDeleteAccountAcceptedAsync().Forget();

    private async Task OnDeleteAccountAcceptedAsync()
    {
        ShowLoading();
        try
        {
            await authManager.DeleteAccount();
        }
        catch (Exception e)
        {
            HideLoading();
            Alert(ButtonGenericTypes.Negative, ST.Text("error"), ST.Text("delete_account_failed", e.Message));
            Log.Exception(e, "Error while deleting account");
            return;
        }
        Log.Info("Account deleted successfully.");
        this.CallAfter(GameLoop.RequestQuit, 1);
    }

    public void OnCloudSaveButtonClick()
    {
        saveToCloudButton.Transform.ClickEffect();
        ShowLoading();
        this.SaveAndWait(isSaved =>
        {
            HideLoading();
            if (isSaved)
                Alert(ButtonGenericTypes.Positive, ST.Text("success"), ST.Text("data_saved_successfully"));
            else
                Alert(ButtonGenericTypes.Negative, ST.Text("error"), ST.Text("save_failed"));
        });
    }

    public void CloseWindow() => Close();

    private static void Alert(ButtonGenericTypes type, string title, string message) =>
        ST.UIManager.ShowGenericPopUpForced(title, message, [new(ST.Text("okay"), type)]);

    private static void ShowButton(Button button, Action handler)
    {
        button.Click.Clear();
        button.Click.Add(handler);
        button.Object.Active = true;
        button.Interactable = true;
    }

    private static void HideButton(Button button)
    {
        button.Click.Clear();
        button.Object.Active = false;
        button.Interactable = false;
    }

    private void ShowLoading()
    {
        HideLoading();
        loadingWindow = GenericBlockerIndependent.Show("");
    }

    private void HideLoading()
    {
        loadingWindow.OrNull()?.Object.Destroy();
        loadingWindow = null;
    }
}
