using System.Collections;

namespace Game;

// Restores lost connections after the first login. Until the game is connected again, it is paused and a message covers the screen.
public partial class GameServerManager
{
    /// <summary>Seconds until the first attempt to connect is abandoned.</summary>
    private const float CONNECT_TIMEOUT = 6;

    private const float MaxConnectTimeout = 30;

    private const float focusDebounce = 0.5f;

    private readonly Wait realtimeUpdateDelay = Wait.RealSeconds(0.25);
    private readonly Wait initialRetryDelay = Wait.RealSeconds(0.5);
    private readonly Wait retryInterval = Wait.RealSeconds(8);

    private GenericBlockerIndependent? activeBlocker;

    /// <summary>Error message if the server has rejected the last login, otherwise null.</summary>
    private string? loginError;

    /// <summary>Real time at which the socket was first seen connecting, or 0 if it isn't connecting.</summary>
    private double connectingStartTime;

    /// <summary>
    /// Seconds until the current attempt to connect is abandoned. Doubles with each abandoned attempt. Otherwise players with a very slow network could never
    /// reconnect.
    /// </summary>
    private float connectTimeout = CONNECT_TIMEOUT;

    private Routine? retryRoutine;
    private bool isRetrying;
    private bool _wasBackgrounded;
    private double lastFocusChangeTime;

    /// <summary>Replaces the socket and connects again.</summary>
    public void ForceReconnect()
    {
        ShowBlocker(ST.Text("retrying_connection"));
        websocket?.Abort();
        RecreateWebSocket();
        connectingStartTime = 0;
        RestartRetryConnectionRoutine();
    }

    public void RestartRetryConnectionRoutine()
    {
        if (_isQuitting || isRetrying)
            return;
        retryRoutine?.Stop();
        retryRoutine = Run(RetryConnectionRoutine());
    }

    public bool ShouldAttemptReconnect() =>
        websocket is not null && (websocket.State is SocketState.Closed or SocketState.Closing || LoginState == LoginState.LoggedOut);

    public void UpdateConnectionBlockerMessage()
    {
        string? key = websocket?.State switch
        {
            null => "error",
            SocketState.Closed or SocketState.Closing => "disconnected_reconnecting",
            SocketState.Open => LoginState switch
            {
                LoginState.LoggedIn => null,
                LoginState.LoggingIn => "logging_in_progress",
                _ => "logged_out_signing_in",
            },
            _ => Time.RealNow - connectingStartTime > 5 ? "retrying_connection" : "connecting",
        };
        if (key is null)
            HideBlocker();
        else
            ShowBlocker(loginError is null ? ST.Text(key) : $"{ST.Text(key)}\n{RichText.Literal(loginError)}");
    }

    public void OnAppFocusChange(bool hasFocus)
    {
        if (_isQuitting || Time.RealNow - lastFocusChangeTime < focusDebounce)
            return;
        lastFocusChangeTime = Time.RealNow;
        if (!hasFocus)
            _wasBackgrounded = true;
        else if (_wasBackgrounded)
        {
            _wasBackgrounded = false;
            Run(DelayedReconnectAfterResume());
        }
    }

    protected override void FocusChanged(bool focused)
    {
        if (websocket is not null)
            OnAppFocusChange(focused);
    }

    private void ShowBlocker(string message)
    {
        if (!activeBlocker.Alive())
            activeBlocker = GenericBlockerIndependent.Show(message);
        activeBlocker.text.Text = message;
    }

    private void HideBlocker()
    {
        activeBlocker.OrNull()?.Object.Destroy();
        activeBlocker = null;
    }

    private IEnumerator RealtimeUpdateRoutine()
    {
        while (!_isQuitting)
        {
            yield return realtimeUpdateDelay;
            if (websocket is null || !initialLoginCompleted)
                continue;
            if (OutsideServices.Current.NeedsNetwork && !Device.IsOnline)
            {
                ShowBlocker(ST.Text("no_internet_connection"));
                continue;
            }
            CheckForStuckSocket();
            if (websocket?.State != SocketState.Open)
                RestartRetryConnectionRoutine();
            UpdateConnectionBlockerMessage();
        }
    }

    private void CheckForStuckSocket()
    {
        if (websocket!.State != SocketState.Connecting)
        {
            connectingStartTime = 0;
            return;
        }
        if (connectingStartTime <= 0)
            connectingStartTime = Time.RealNow;
        if (Time.RealNow - connectingStartTime <= connectTimeout)
            return;
        connectTimeout = Math.Min(2 * connectTimeout, MaxConnectTimeout);
        connectingStartTime = 0;
        ForceReconnect();
    }

    /// <summary>Checks the connection every few seconds and restores it if it is lost. Runs until the game ends or <see cref="GiveUp"/> is called.</summary>
    private IEnumerator RetryConnectionRoutine()
    {
        isRetrying = true;
        yield return initialRetryDelay;
        while (!_isQuitting && initialLoginCompleted)
        {
            if (ShouldAttemptReconnect())
                TryConnect().Forget();
            yield return retryInterval;
        }
        isRetrying = false;
    }

    private IEnumerator DelayedReconnectAfterResume()
    {
        yield return Wait.RealSeconds(1.5);
        isRetrying = false;
        RestartRetryConnectionRoutine();
    }
}
