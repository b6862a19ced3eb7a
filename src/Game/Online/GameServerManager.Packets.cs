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
        if (websocket is not { State: SocketState.Open } socket)
        {
            OnSentFail?.Invoke("WebSocket is not open.");
            SendLogMessageNotification("<color=red>WebSocket is not open.</color>");
            return;
        }
        if (LoginState != LoginState.LoggedIn && packet.Type != PacketType.Login)
        {
            SendLogMessageNotification("<color=red>Trying to send a packet while not logged in.</color>");
            OnSentFail?.Invoke("Trying to send a packet while not logged in.");
            return;
        }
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
        OnSentSuccess?.Invoke();
    }

    private async Task Write(Packet packet, GameSocket socket)
    {
        string text = PacketJson.Write(packet, SaveManager.jsonSettings);
        var (key, iv) = CurrentKeys;
        await socket.SendText(EncryptString(text, key, iv));
    }

    private void Receive(byte[] frame)
    {
        Packet packet;
        try
        {
            var (key, iv) = CurrentKeys;
            packet = PacketJson.Read(DecryptString(Encoding.UTF8.GetString(frame), key, iv));
        }
        catch (Exception e)
        {
            Log.Warning("A packet from the server cannot be read: " + e.Message);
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
