using System.Collections;
using Newtonsoft.Json;

namespace Game;

// The login proves who plays and brings the keys for the rest of the connection.
public partial class GameServerManager
{
    /// <summary>Set by the first login of the run: from then on the connection is kept alive.</summary>
    private bool initialLoginCompleted;

    /// <summary>Tells the server that it is the same run that logs in again. Kept in memory only.</summary>
    public string? ReconnectToken { get; set; }

    /// <summary>The status of the first login, until the game's scene takes it over.</summary>
    public PlayerStatusData? InitialPlayerStatus { get; set; }

    /// <summary>The save that the server sent back because it is further on than the game's.</summary>
    public static SaveManager.CombinedPlayerSaveData? SaveOf(LoginSuccessData login) =>
        login.SaveData?.ToObject<SaveManager.CombinedPlayerSaveData>(JsonSerializer.Create(SaveManager.jsonSettings));

    /// <param name="saveData">Only at the first login of a run.</param>
    public void Login(string token, SaveManager.CombinedPlayerSaveData? saveData, Action? OnSentSuccess = null, Action<string>? OnSentFail = null) =>
        LoginAsync(token, saveData, OnSentSuccess, OnSentFail).Forget();

    private async Task LoginAsync(string token, SaveManager.CombinedPlayerSaveData? saveData, Action? OnSentSuccess, Action<string>? OnSentFail)
    {
        var accounts = OutsideServices.Current.Accounts;
        if (initialLoginCompleted && !accounts.IsSignedIn && !accounts.HasCachedSession)
        {
            // He has logged out or deleted his account, and the game is about to end. Signing in would make him a new one.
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
            Token = token,
            Platform = GamePlatform.Android,
            GameVersion = Device.GameVersion,
            SaveData = saveData,
            ReconnectToken = ReconnectToken,
        };
        SendPacket(new Packet { Type = PacketType.Login, Data = login }, OnSentSuccess, error =>
        {
            // A former socket's failure says nothing about this one.
            if (socket == websocket)
                LoginState = LoginState.LoggedOut;
            OnSentFail?.Invoke(error);
        });
    }

    /// <summary>This attempt to begin has failed: its line is thrown away, and the next login is a new run's.</summary>
    public void GiveUp()
    {
        initialLoginCompleted = false;
        ReconnectToken = null;
        RecreateWebSocket();
    }

    private void LogInAgain() => Login(
        OutsideServices.Current.Accounts.AccessToken ?? "",
        null,
        () => SendLogMessageNotification("<color=green>Login successful.</color>"),
        error =>
        {
            Log.Warning("Login failed: " + error);
            SendLogMessageNotification("<color=red>Login failed: " + error + "</color>");
            CloseIfLoggedOut();
        });

    /// <summary>Closes a connection that is not logged in: the game logs in only when a new one opens.</summary>
    private void CloseIfLoggedOut()
    {
        if (LoginState == LoginState.LoggedOut)
            CloseWebSocket().Forget();
    }

    private void HandleLoginSuccess(LoginSuccessData login)
    {
        (IngameEncryptionKey, IngameEncryptionIv) = (login.EncryptionKey, login.EncryptionIv);
        LoginState = LoginState.LoggedIn;
        initialLoginCompleted = true;
        refusal = null;
        if (!string.IsNullOrEmpty(login.ReconnectToken))
            ReconnectToken = login.ReconnectToken;
        OnLoginSuccess?.Invoke(login);
    }

    private void HandleError(ErrorData error)
    {
        OnError?.Invoke(error);
        if (error.Code == ErrorPacketCode.LoginError)
        {
            refusal = error.Message;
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
