using System.Collections;
using Newtonsoft.Json;

namespace Game;

// Logs the player in. The server's answer contains the encryption keys for the rest of the connection.
public partial class GameServerManager
{
    /// <summary>Whether the first login has succeeded. From then on, the game restores lost connections automatically.</summary>
    private bool initialLoginCompleted;

    /// <summary>Sent when the game logs in again, so that the server recognizes the session. Not stored on the device.</summary>
    public string? ReconnectToken { get; set; }

    /// <summary>The player's status from the first login. Null as soon as <see cref="PlayerClientData"/> has taken it over.</summary>
    public PlayerStatusData? InitialPlayerStatus { get; set; }

    /// <summary>Returns the save that the game must use instead of its own, or null if the server hasn't sent one.</summary>
    public static SaveManager.CombinedPlayerSaveData? SaveOf(LoginSuccessData login) =>
        login.SaveData?.ToObject<SaveManager.CombinedPlayerSaveData>(JsonSerializer.Create(SaveManager.jsonSettings));

    /// <param name="saveData">The save to compare with the server's. Null if the game logs in again after a lost connection.</param>
    public void Login(string token, SaveManager.CombinedPlayerSaveData? saveData, Action? OnSentSuccess = null, Action<string>? OnSentFail = null) =>
        LoginAsync(token, saveData, OnSentSuccess, OnSentFail).Forget();

    private async Task LoginAsync(string token, SaveManager.CombinedPlayerSaveData? saveData, Action? OnSentSuccess, Action<string>? OnSentFail)
    {
        var accounts = OutsideServices.Current.Accounts;
        if (initialLoginCompleted && !accounts.IsSignedIn && !accounts.HasCachedSession)
        {
            // The player has logged out or deleted the account, and the game is about to end. Signing in would create a new account.
            OnSentFail?.Invoke("Signed out.");
            return;
        }
        if (!accounts.IsSignedIn || accounts.IsExpired)
        {
            try
            {
                await accounts.SignInAnonymously();
                await Later.Milliseconds(250, realTime: true);
            }
            catch (Exception e)
            {
                OnSentFail?.Invoke(e.Message);
                return;
            }
        }
        if (LoginState != LoginState.LoggedOut)
        {
            OnSentFail?.Invoke(LoginState == LoginState.LoggedIn ? "Already logged in." : "Already logging in.");
            return;
        }
        LoginState = LoginState.LoggingIn;
        var socket = websocket;
        var login = new LoginData
        {
            // If the session has just been renewed, this is still the old token. The server accepts it for a day after it has expired. Later, it
            // refuses this login, and the game tries again with the new token.
            Token = token,
            Platform = GamePlatform.Android,
            GameVersion = Device.GameVersion,
            SaveData = saveData,
            ReconnectToken = ReconnectToken,
        };
        SendPacket(new Packet { Type = PacketType.Login, Data = login }, OnSentSuccess, error =>
        {
            // If the socket has been replaced in the meantime, the state belongs to the new one.
            if (socket == websocket)
                LoginState = LoginState.LoggedOut;
            OnSentFail?.Invoke(error);
        });
    }

    /// <summary>Closes the connection after a failed attempt to start the game. The next login counts as the first one again.</summary>
    public void GiveUp()
    {
        initialLoginCompleted = false;
        ReconnectToken = null;
        RecreateWebSocket();
    }

    private void LogInAgain() => Login(
        OutsideServices.Current.Accounts.AccessToken ?? "",
        saveData: null,
        () => SendLogMessageNotification("<color=green>Login successful.</color>"),
        error =>
        {
            Log.Warning("Login failed: " + error);
            SendLogMessageNotification("<color=red>Login failed: " + error + "</color>");
            CloseIfLoggedOut();
        });

    /// <summary>Closes the connection if it isn't logged in. The game only logs in when a connection opens, so it needs a new one.</summary>
    private void CloseIfLoggedOut()
    {
        if (LoginState == LoginState.LoggedOut)
            CloseWebSocket().Forget();
    }

    private void HandleLoginSuccess(LoginSuccessData login)
    {
        IngameEncryptionKey = login.EncryptionKey;
        IngameEncryptionIv = login.EncryptionIv;
        LoginState = LoginState.LoggedIn;
        initialLoginCompleted = true;
        loginError = null;
        if (!string.IsNullOrEmpty(login.ReconnectToken))
            ReconnectToken = login.ReconnectToken;
        OnLoginSuccess.Raise(login);
    }

    private void HandleError(ErrorData error)
    {
        OnError.Raise(error);
        if (error.Code == ErrorPacketCode.LoginError)
        {
            loginError = error.Message;
            LoginState = LoginState.LoggedOut;
            CloseIfLoggedOut();
        }
        else if (error.Code == ErrorPacketCode.GetPlayerStatusError)
            Run(HandlePlayerStatusError());
    }

    private IEnumerator HandlePlayerStatusError()
    {
        yield return Wait.RealSeconds(3);
        SendGetPlayerStatus();
    }
}
