using System.Collections;

namespace Game;

public enum LoginState
{
    LoggedIn = 0,
    LoggedOut = 1,
    LoggingIn = 2,
}

/// <summary>
/// The game's only client of the game server: one connection for the whole run. Everything happens on the game's thread and in real time,
/// because the game's own time may stand still.
/// </summary>
public partial class GameServerManager : Component
{
    private static readonly TimeSpan quitPatience = TimeSpan.FromSeconds(2);
    private static bool _isQuitting;

    private readonly Wait pingDelay = Wait.RealSeconds(10);
    private readonly Wait dispatcherDelay = Wait.RealSeconds(0.01);

    /// <summary>Replaced by <see cref="RecreateWebSocket"/>; what a former one still does is never heard.</summary>
    private GameSocket? websocket;

    private bool isConnecting;
    private LoginState _loginState = LoginState.LoggedOut;

    /// <summary>The connection has opened.</summary>
    public event Action? OnOpen;

    public event Action? OnClose;
    public event Action<LoginState>? LoginStateChanged;

    public LoginState LoginState
    {
        get => _loginState;
        set
        {
            if (_loginState == value)
                return;
            _loginState = value;
            LoginStateChanged?.Invoke(value);
        }
    }

    public bool ConnectedAndLoggedIn => GetWebSocketState() == SocketState.Open && LoginState == LoginState.LoggedIn;

    protected override void Created()
    {
        RootManager.gameServerManager = this;
        _isQuitting = false;
    }

    protected override void Started()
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
            websocket?.Close().Wait(quitPatience);
        }
        catch (Exception e)
        {
            Log.Warning(e.Message);
        }
    }

    public GameSocket? GetWebSocket() => websocket;

    public SocketState GetWebSocketState() => websocket?.State ?? SocketState.Closed;

    /// <summary>Makes the socket, once. Nothing connects yet.</summary>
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

    /// <summary>Completes when the attempt fails or the opened connection ends; at once while one is alive.</summary>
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

    /// <summary>Connects if the socket is at rest.</summary>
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

            // Nobody hears the old one's close any more.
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

    /// <summary>A note that only testers of the server see.</summary>
    public void SendLogMessageNotification(string message)
    {
        if (!_isQuitting && ST.UIManager.Alive() && ST.GameplayManager.OrNull()?.playerClientData.IsServerTester() == true)
            ST.UIManager.AddNotification("[SERVER] " + message, NotificationType.System);
    }

    private void HandleOpen()
    {
        SendLogMessageNotification("<color=green>Connected!</color>");
        if (initialLoginCompleted && LoginState == LoginState.LoggedOut)
            LogInAgain();
        OnOpen?.Invoke();
    }

    private void HandleFailure(string message)
    {
        Log.Warning("The connection to the server fails: " + message);
        SendLogMessageNotification("<color=red>Error: " + message + "</color>");
    }

    private void HandleClose(int code)
    {
        LoginState = LoginState.LoggedOut;
        SendLogMessageNotification("<color=red>Connection closed.</color>");
        OnClose?.Invoke();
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

    /// <summary>Hears what the connection has brought since the last time.</summary>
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
                // A listener's fault must not leave the game deaf.
                Log.Exception(e, this);
            }
        }
    }
}
