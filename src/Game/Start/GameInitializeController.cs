namespace Game;

/// <summary>
/// Starts the game: loads the options, signs the player in, loads the save, logs in to the game server, fetches remote settings, and loads the managers. If the
/// save or the game server fails after the sign-in, it shows the error, signs the player out and offers the buttons again.
/// </summary>
public class GameInitializeController : Component
{
    private const string OutdatedMessage = "Please update your game to the latest version.";

    /// <summary>Seconds of real time until an unanswered request counts as failed.</summary>
    private const float Timeout = 10;

    public LoadingMessageFeedPrefabController loadingMessageFeedPrefab = null!;
    public RectTransform messageFeed = null!;
    public Image? blackCover;
    public Image behindButtons = null!;
    public Button? appleLoginButton;
    public Button googleLoginButton = null!;
    public Button facebookLoginButton = null!;
    public Button guestLoginButton = null!;
    public Label loadingText = null!;
    public SceneObject loadingScreen = null!;

    [NotAuthored] public ZavikAuthManager authManager = null!;

    /// <summary>Whether the game server has accepted the login. The buttons for signing in then stay hidden.</summary>
    [NotAuthored] public bool isInitializeChainCompleted;

    [NotAuthored] public bool canUpdate;
    [NotAuthored] public bool isAwake;

    /// <summary>The save that is sent with the login and later given to the managers.</summary>
    [NotAuthored] public SaveManager.CombinedPlayerSaveData? LocalCombinedData;

    [NotAuthored] public bool StartGameInitializationCalled;

    private Call serverLimit;

    private static IPlayerAccounts Accounts => OutsideServices.Current.Accounts;

    protected override void Created()
    {
        DefaultSettings();
        authManager = Get<ZavikAuthManager>()!;
        if (blackCover is not null)
            blackCover.TweenAlpha(0, 1).From(1);
        ST.GameServerManager!.Initialize();
        this.CallAfter(Initialize, 0.1f, isTimeScaleDependent: false);
    }

    protected override void Frame()
    {
        if (!isAwake || isInitializeChainCompleted || !canUpdate)
            DisableLoginButtons();
        else if (loadingScreen.Active)
        {
            DisableLoginButtons();
            behindButtons.Object.Active = false;
        }
        else
        {
            EnableLoginButtons();
            behindButtons.Object.Active = true;
            // UIManager, which handles keys during the game, doesn't exist yet.
            if (Keys.WasPressed(Key.Enter) && !Keys.IsWith(Key.Alt) && guestLoginButton.Rect.IsReachable)
                guestLoginButton.Press();
        }
    }

    /// <summary>Switches to immersive mode. If the device can't do that, the game starts without it.</summary>
    public void DefaultSettings()
    {
        try
        {
            Device.EnterImmersiveMode();
        }
        catch (Exception e)
        {
            Log.Exception(e, "Failed to initialize immersive mode");
        }
    }

    public void Initialize()
    {
        var network = OutsideServices.Current.SocialNetwork;
        if (network.IsInitialized)
            InitCallback();
        else
            network.Initialize(InitCallback);
    }

    public void InitCallback()
    {
        var network = OutsideServices.Current.SocialNetwork;
        if (network.IsInitialized)
        {
            network.EnableAdvertiserTracking();
            network.ReportActivation();
        }
        else
            Log.Error("Failed to Initialize the Facebook SDK");
        InitializeGame();
    }

    public void InitializeGame()
    {
        isAwake = true;
        Awaked();
    }

    public void Awaked()
    {
        SaveManager.LoadOptions();
        UIManager.ApplyOptions(applyCamera: false, fromOptions: false);
        blackCover.OrNull()?.Object.Destroy();
        Subscribe();
        RequestNotificationPermission();
    }

    private void Unsubscribe()
    {
        var server = ST.GameServerManager!;
        Accounts.SignedIn -= OnAnyLoginSuccess;
        authManager.OnAuthFail -= OnAnyLoginFail;
        authManager.OnAuthStart -= OnAnyLoginStart;
        server.OnLoginSuccess -= OnGameServerLoginSuccess;
        server.OnError -= OnGameServerError;
        server.OnOpen -= OnGameServerConnected;
    }

    private void Subscribe()
    {
        var server = ST.GameServerManager!;
        Accounts.SignedIn += OnAnyLoginSuccess;
        authManager.OnAuthFail += OnAnyLoginFail;
        authManager.OnAuthStart += OnAnyLoginStart;
        server.OnLoginSuccess += OnGameServerLoginSuccess;
        server.OnError += OnGameServerError;
        server.OnOpen += OnGameServerConnected;
    }

    protected override void Destroyed()
    {
        if (isAwake)
            Unsubscribe();
    }

    /// <summary>Asks the player for permission to show notifications, and then starts to sign them in.</summary>
    public void RequestNotificationPermission()
    {
        var notifications = OutsideServices.Current.Notifications;
        if (notifications.CachedPermission is NotificationPermission.Denied or NotificationPermission.Authorized)
            InitiliazeAuthentication();
        else
            notifications.RequestPermission(
                NotificationKinds.Badge | NotificationKinds.Sound | NotificationKinds.Alert, explainFirst: true, _ => InitiliazeAuthentication());
    }

    public void InitiliazeAuthentication()
    {
        if (authManager.AuthData.authType == AuthType.NotDetermined)
        {
            EnableLoginButtons();
            // Tell players who have logged out how to return to their hero. If there is a cached session, they need no hint, because the guest button does
            // this.
            if (!Accounts.HasCachedSession && ZavikAuthManager.ReturnAuthType is { } authType)
                AddMessage(ST.Text("hero_waits", authType == AuthType.Facebook ? "Facebook" : "Google Play Games"), dontDestroy: true, ignorePlayerId: true);
        }
        else
            authManager.AutoLogin();
        canUpdate = true;
    }

    public void EnableLoginButtons()
    {
        appleLoginButton?.Object.Active = false;
        Offer(googleLoginButton, OnGoogleLoginButtonClicked);
        Offer(facebookLoginButton, OnFacebookLoginButtonClick);
        Offer(guestLoginButton, OnGuestLoginButtonClicked);

        static void Offer(Button button, Action onClick)
        {
            if (button.Object.Active && button.Interactable)
                return;
            button.Object.Active = true;
            button.Interactable = true;
            button.Click.Clear();
            button.Click.Add(onClick);
        }
    }

    public void DisableLoginButtons()
    {
        foreach (var button in (Button?[])[appleLoginButton, googleLoginButton, guestLoginButton, facebookLoginButton])
            if (button is { Object.Active: true })
            {
                button.Interactable = false;
                button.Object.Active = false;
            }
    }

    public void OnGoogleLoginButtonClicked() => authManager.LoginWithGooglePlayGames();

    public void OnFacebookLoginButtonClick() => authManager.LoginWithFacebook();

    public void OnGuestLoginButtonClicked() => authManager.LoginAsGuest();

    public void OnAnyLoginStart()
    {
        loadingScreen.Active = true;
        ShowStatus("logging_in_progress");
    }

    public void OnAnyLoginFail(string errorMessage)
    {
        EnableLoginButtons();
        loadingScreen.Active = false;
        loadingText.Text = "";
        Log.Error("Login failed: " + Accounts.PlayerId);
        Log.Error(errorMessage);
        AddMessage(errorMessage, dontDestroy: false, ignorePlayerId: false);
    }

    public void OnAnyLoginSuccess() => OnAnyLoginSuccessAsync().Forget();

    private async Task OnAnyLoginSuccessAsync()
    {
        ShowStatus("login_success");
        try
        {
            LocalCombinedData = await LoadLocalPlayerData();
            if (this.Alive())
                ConnectToGameServer();
        }
        catch (Exception e)
        {
            Log.Error("Failed to load player data: " + e);
            bool isUnreadable = SaveManager.IsUnreadable(e);
            HandlePostLoginError(isUnreadable ? new InvalidOperationException(ST.Text("save_unreadable"), e) : e, ignorePlayerId: isUnreadable);
        }
    }

    /// <summary>Returns the save on this device, the one in the cloud, or a new one.</summary>
    public async Task<SaveManager.CombinedPlayerSaveData> LoadLocalPlayerData()
    {
        ShowStatus("loading_data");
        var save = SaveManager.GetDevicePrefs<SaveManager.CombinedPlayerSaveData>(SaveManager.GetPlayerLocalSaveKey(), Accounts.PlayerId!)
            ?? await WithTimeout(ST.CloudManager.GetPlayerData())
            ?? SaveManager.DefaultCombinedPlayerSaveData();
        // Skip this if playerAccountData is missing, as in a damaged save. The server then sends its own, or the game creates a new one.
        if (save.playerAccountData is { accountCreationDate: null })
            SetAccountCreationDate(save, (await WithTimeout(Accounts.GetPlayerInformation()))?.CreatedAt);
        return save;
    }

    private static async Task<T> WithTimeout<T>(Task<T> answer) =>
        await Task.WhenAny(answer, Later.Seconds(Timeout, realTime: true)) == answer ? await answer : throw new TimeoutException(ST.Text("no_answer"));

    public static void SetAccountCreationDate(SaveManager.CombinedPlayerSaveData dataSave, DateTime? accountCreationDate) =>
        dataSave.playerAccountData.accountCreationDate = accountCreationDate ?? throw new InvalidOperationException("Cannot get account creation date.");

    public void ConnectToGameServer()
    {
        ShowStatus("logging_in");
        serverLimit.Cancel();
        serverLimit = Calls.After(this, Timeout, () => GiveUp(ST.Text("no_answer")), realTime: true);
        ST.GameServerManager!.ConnectToWebSocket().Forget();
    }

    public void OnGameServerConnected()
    {
        ShowStatus("logging_in");
        var attempt = serverLimit;
        ST.GameServerManager!.Login(Accounts.AccessToken!, LocalCombinedData, OnSentSuccess, OnSentFail);

        void OnSentSuccess() => ShowStatus("waiting_login");

        void OnSentFail(string error)
        {
            // Ignore errors from attempts that have already timed out. On a slow device, they can arrive during or after the next attempt.
            if (attempt.IsWaiting)
                GiveUp(ST.Text("login_not_sent", error));
        }
    }

    private void GiveUp(string reason, bool ignorePlayerId = false) => HandlePostLoginError(new InvalidOperationException(reason), ignorePlayerId);

    public void OnGameServerError(ErrorData data)
    {
        bool isOutdated = data.Message == OutdatedMessage;
        GiveUp(isOutdated ? ST.Text("update_available") : ST.Text("server_error", data.Message), isOutdated);
    }

    public void HandlePostLoginError(Exception ex, bool ignorePlayerId)
    {
        // A late error must not end a successful login.
        if (!this.Alive() || isInitializeChainCompleted)
            return;
        ST.GameServerManager!.GiveUp();
        serverLimit.Cancel();
        canUpdate = true;
        loadingScreen.Active = false;
        loadingText.Text = "";
        AddMessage(ex.Message, dontDestroy: false, ignorePlayerId);
        Accounts.SignOut();
    }

    public void OnGameServerLoginSuccess(LoginSuccessData data)
    {
        serverLimit.Cancel();
        try
        {
            LocalCombinedData = GameServerManager.SaveOf(data) ?? LocalCombinedData;
            // Otherwise the hero would lose the items whose files are damaged.
            if (!Data.IsIntact<ItemDatabase.ItemDatabaseEntry>())
                throw new FormatException("Some item files are damaged.");
        }
        catch (Exception e) when (SaveManager.IsUnreadable(e))
        {
            // Stop here. Otherwise the game would later replace this save on the server.
            Log.Error("The save from the server can't be read: " + e.Message);
            GiveUp(ST.Text("save_unreadable"), ignorePlayerId: true);
            return;
        }
        ST.CloudManager.LoadedCombinedPlayerSaveData = LocalCombinedData;
        ST.GameServerManager!.InitialPlayerStatus = data.PlayerStatus;
        ZavikTimeManager.Initialize();
        OnPostLoginActionsCompleted();
        HandleABTest().Forget();
    }

    public void OnPostLoginActionsCompleted()
    {
        isInitializeChainCompleted = true;
        Unsubscribe();
    }

    /// <summary>Fetches remote settings. The game starts even if that fails.</summary>
    public async Task HandleABTest()
    {
        var configuration = OutsideServices.Current.Configuration;
        try
        {
            if (!Accounts.IsInitialized)
                await Accounts.Initialize();
        }
        catch (Exception e)
        {
            Log.Exception(e, this);
            StartGameInitialization();
            return;
        }
        configuration.FetchCompleted += ApplyRemoteConfig;
        this.CallAfter(StartGameInitialization, Timeout, isTimeScaleDependent: false);
        try
        {
            await configuration.Fetch();
        }
        catch (Exception e)
        {
            Log.Exception(e, "[AB TEST] Remote Config fetch failed");
            configuration.FetchCompleted -= ApplyRemoteConfig;
            StartGameInitialization();
        }

        void ApplyRemoteConfig(ConfigurationResponse configResponse)
        {
            configuration.FetchCompleted -= ApplyRemoteConfig;
            if (configResponse.Status != ConfigurationStatus.Success)
                Log.Error($"[AB TEST] Remote Config fetch failed: {configResponse.Status} {configResponse.Body}");
            StartGameInitialization();
        }
    }

    public void StartGameInitialization()
    {
        if (StartGameInitializationCalled)
            return;
        StartGameInitializationCalled = true;
        ShowStatus("launching_game");
        Scene.Load("Managers").Forget();
    }

    public void AddMessage(string message, bool dontDestroy, bool ignorePlayerId)
    {
        string text = ignorePlayerId ? message : $"{message}\n{Accounts.PlayerId}";
        // If the player tries again, the same message must not appear twice.
        messageFeed.GetAllInChildren<LoadingMessageFeedPrefabController>().Find(row => row.text.Text == text)?.Object.DestroyNow();
        var row = loadingMessageFeedPrefab.Instantiate(messageFeed);
        row.text.Text = text;
        row.dontDestroy = dontDestroy;
    }

    /// <summary>Not used by the game.</summary>
    public void ClearMessages() => messageFeed.DestroyAllChildrenImmediate();

    private void ShowStatus(string key) => loadingText.Text = ST.Text(key);
}
