using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Game;

// A frame is one packet: JSON, encrypted, as text. See PacketCipher.
public partial class GameServerManager
{
    // From the last login.
    private string IngameEncryptionKey = "";
    private string IngameEncryptionIv = "";

    public string CurrentEncryptionKey => CurrentKeys.Key;

    public string CurrentEncryptionIv => CurrentKeys.Iv;

    /// <summary>The pair in force, both ways: the login's own while logged in, the built-in one before.</summary>
    private (string Key, string Iv) CurrentKeys => LoginState == LoginState.LoggedIn
        ? (IngameEncryptionKey, IngameEncryptionIv)
        : (OutsideServices.Current.LoginKey, OutsideServices.Current.LoginIv);

    public static string EncryptString(string plainText, string key, string iv) => PacketCipher.Encrypt(plainText, key, iv);

    public static string DecryptString(string cipherText, string key, string iv) => PacketCipher.Decrypt(cipherText, key, iv);

    /// <summary>
    /// Writes, encrypts and sends on a worker. Success means that the frame was handed over, not that the server agreed. What cannot be
    /// sent now is dropped.
    /// </summary>
    public void SendPacket(Packet packet, Action? OnSentSuccess = null, Action<string>? OnSentFail = null) =>
        SendPacketAsync(packet, OnSentSuccess, OnSentFail).Forget();

    private async Task SendPacketAsync(Packet packet, Action? OnSentSuccess, Action<string>? OnSentFail)
    {
        ST.CustomDebugLog($"Will send packet if connection open: {GetWebSocketState()}");
        if (websocket is not { State: SocketState.Open } socket)
        {
            OnSentFail?.Invoke("WebSocket is not open.");
            SendLogMessageNotification("<color=red>WebSocket is not open.</color>");
            return;
        }
        ST.CustomDebugLog("Will send packet if logged in: " + packet.Type);
        if (LoginState != LoginState.LoggedIn && packet.Type != PacketType.Login)
        {
            SendLogMessageNotification("<color=red>Trying to send a packet while not logged in.</color>");
            OnSentFail?.Invoke("Trying to send a packet while not logged in.");
            return;
        }
        ST.CustomDebugLog("Encoding packet " + packet.Type);
        try
        {
            await Task.Run(() => Write(packet, socket));
        }
        catch (Exception e)
        {
            Log.Warning($"{packet.Type} could not be sent: " + e.Message);
            SendLogMessageNotification("<color=red>Packet send failed: " + e.Message + "</color>");
            OnSentFail?.Invoke(e.Message);
            return;
        }
        ST.CustomDebugLog("Packet sent: " + packet.Type);
        OnSentSuccess?.Invoke();
    }

    private async Task Write(Packet packet, GameSocket socket)
    {
        string text = PacketJson.Write(packet, SaveManager.jsonSettings);

        // Never those with the access token or the whole save.
        if (packet.Type is not (PacketType.Login or PacketType.SaveGame))
            ST.CustomDebugLog("Sending packet: " + text);
        var (key, iv) = CurrentKeys;
        await socket.SendText(EncryptString(text, key, iv));
    }

    private void Receive(byte[] frame)
    {
        Packet packet;
        try
        {
            var (key, iv) = CurrentKeys;
            string text = DecryptString(Encoding.UTF8.GetString(frame), key, iv);
            packet = PacketJson.Read(text);

            // Its data are secrets.
            if (packet.Type != PacketType.LoginSuccess)
                ST.CustomDebugLog("Packet received: " + text);
        }
        catch (Exception e)
        {
            Log.Warning("Frame dropped: " + e.Message);
            return;
        }
        HandlePacket(packet);
    }

    /// <summary>A text that goes into a packet as it stands, once it is known to be whole.</summary>
    private static JRaw Checked(string json)
    {
        using var reader = new JsonTextReader(new StringReader(json)) { DateParseHandling = DateParseHandling.None };
        if (!reader.Read())
            throw new JsonReaderException("The text is empty.");
        while (reader.Read())
        {
        }
        return new(json);
    }
}
