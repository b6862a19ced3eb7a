using System.Collections;

namespace Game;

public enum LoginState
{
    LoggedIn = 0,
    LoggedOut = 1,
    LoggingIn = 2,
}

/// <summary>
/// Connects the game to the game server, sends requests and receives messages. Events are raised on the game's thread. All delays use real time, because
/// the game may be paused.
/// </summary>
public partial class GameServerManager : Component
{
    private static readonly TimeSpan quitTimeout = TimeSpan.FromSeconds(2);
    private static bool _isQuitting;

    private readonly Wait pingDelay = Wait.RealSeconds(10);
    private readonly Wait dispatcherDelay = Wait.RealSeconds(0.01);

    /// <summary>The current socket. When <see cref="RecreateWebSocket"/> has replaced it, the events of the old one are no longer raised.</summary>
    private GameSocket? websocket;

    /// <summary>Whether <see cref="ConnectToWebSocket"/> is running. It runs until the connection ends.</summary>
    private bool isConnecting;
    private LoginState _loginState = LoginState.LoggedOut;

    public Event OnOpen = new();
    public Event OnClose = new();
    public Event<LoginState> LoginStateChanged = new();

    public LoginState LoginState
    {
        get => _loginState;
        set
        {
            if (_loginState == value)
                return;
            _loginState = value;
            if (value == LoginState.LoggedOut)
                GiveUpRequests();
            LoginStateChanged.Raise(value);
        }
    }

    public bool ConnectedAndLoggedIn => GetWebSocketState() == SocketState.Open && LoginState == LoginState.LoggedIn;

    protected override void Created()
    {
        RootManager.gameServerManager = this;
        _isQuitting = false;
    }

    protected override void FirstFrame()
    {
        Run(PingRoutine());
        Run(Dispatcher());
        Run(RealtimeUpdateRoutine());
    }

    protected override void Quitting()
    {
        _isQuitting = true;
        StopAllRoutines();
        try
        {
            websocket?.Close().Wait(quitTimeout);
        }
        catch (Exception e)
        {
            Log.Warning(e.Message);
        }
    }

    /// <summary>Not used by the game.</summary>
    public GameSocket? GetWebSocket() => websocket;

    public SocketState GetWebSocketState() => websocket?.State ?? SocketState.Closed;

    /// <summary>Creates the socket if there is none, without connecting it.</summary>
    public void Initialize()
    {
        if (websocket is not null)
            return;
        try
        {
            InitializeWebSocket();
        }
        catch (Exception e)
        {
            Log.Warning("Initialization failed: " + e.Message);
            SendLogMessageNotification("<color=red>Initialization Error: " + e.Message + "</color>");
        }
    }

    public void InitializeWebSocket()
    {
        websocket = OutsideServices.Current.NewSocket();
        websocket.Opened += HandleOpen;
        websocket.MessageReceived += Receive;
        websocket.Failed += HandleFailure;
        websocket.Closed += HandleClose;
    }

    /// <summary>
    /// Connects to the server. The task completes when the attempt has failed or the connection has ended. Does nothing if an earlier call is still running.
    /// </summary>
    public async Task ConnectToWebSocket()
    {
        if (isConnecting || websocket is not { } socket)
            return;
        SendLogMessageNotification("<color=white>Connecting...</color>");
        isConnecting = true;
        try
        {
            await socket.Connect();
        }
        catch (Exception e)
        {
            Log.Warning("Reconnect Failed: " + e.Message);
            SendLogMessageNotification("<color=red>Connection Failed EX: " + e.Message + "</color>");
        }
        if (socket == websocket)
            isConnecting = false;
    }

    /// <summary>Connects if the socket is closed. Otherwise does nothing.</summary>
    public async Task TryConnect()
    {
        if (websocket is null || _isQuitting)
            return;
        if (!isConnecting && websocket.State == SocketState.Closed)
            await ConnectToWebSocket();
    }

    public void RecreateWebSocket()
    {
        if (websocket is not null)
        {
            websocket.Close().Forget();
            websocket = null;
            isConnecting = false;

            // The old socket no longer raises its Closed event, so reset the state here.
            LoginState = LoginState.LoggedOut;
        }
        try
        {
            InitializeWebSocket();
        }
        catch (Exception e)
        {
            Log.Warning("RecreateWebSocket failed: " + e.Message);
        }
    }

    public async Task CloseWebSocket()
    {
        if (websocket is null || _isQuitting)
            return;
        try
        {
            await websocket.Close();
        }
        catch (Exception e)
        {
            Log.Warning("CloseWebSocket failed: " + e.Message);
            SendLogMessageNotification("<color=red>CloseWebSocket failed: " + e.Message + "</color>");
        }
    }

    /// <summary>Shows a notification if the player is a tester of the server.</summary>
    public void SendLogMessageNotification(string message)
    {
        if (!_isQuitting && ST.UIManager.Alive() && ST.GameplayManager.OrNull()?.playerClientData.IsServerTester() == true)
            ST.UIManager.AddNotification("[SERVER] " + message, NotificationType.System);
    }

    private void HandleOpen()
    {
        SendLogMessageNotification("<color=green>Connected!</color>");
        connectTimeout = CONNECT_TIMEOUT;
        if (initialLoginCompleted && LoginState == LoginState.LoggedOut)
            LogInAgain();
        OnOpen.Raise();
    }

    private void HandleFailure(string message)
    {
        Log.Warning("The connection to the server has failed: " + message);
        SendLogMessageNotification("<color=red>Error: " + message + "</color>");
    }

    private void HandleClose(int code)
    {
        LoginState = LoginState.LoggedOut;
        SendLogMessageNotification("<color=red>Connection closed.</color>");
        OnClose.Raise();
    }

    private IEnumerator PingRoutine()
    {
        while (true)
        {
            yield return pingDelay;
            if (LoginState != LoginState.LoggedIn)
                continue;
            Ping();
        }
    }

    /// <summary>Regularly raises the socket's events.</summary>
    private IEnumerator Dispatcher()
    {
        while (true)
        {
            yield return dispatcherDelay;
            try
            {
                websocket?.Dispatch();
            }
            catch (Exception e)
            {
                // Only log exceptions from event handlers. Otherwise they would end this routine, and the game would no longer receive anything.
                Log.Exception(e, this);
            }
        }
    }
}
