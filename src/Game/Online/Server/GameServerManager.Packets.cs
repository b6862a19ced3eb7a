using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Game;

// Each WebSocket message is a text that contains one packet: JSON, encrypted by PacketCipher.
public partial class GameServerManager
{
    // Received with the last login.
    private string IngameEncryptionKey = "";
    private string IngameEncryptionIv = "";

    /// <summary>Completes when the last packet has been sent or has failed.</summary>
    private Task lastWrite = Task.CompletedTask;

    /// <summary>Not used by the game.</summary>
    public string CurrentEncryptionKey => CurrentKeys.Key;

    /// <summary>Not used by the game.</summary>
    public string CurrentEncryptionIv => CurrentKeys.Iv;

    /// <summary>
    /// Keys for packets in both directions. The server provides them with each login. Until then, the game uses the login keys that it knows from the start.
    /// </summary>
    private (string Key, string Iv) CurrentKeys => LoginState == LoginState.LoggedIn
        ? (IngameEncryptionKey, IngameEncryptionIv)
        : (OutsideServices.Current.LoginKey, OutsideServices.Current.LoginIv);

    public static string EncryptString(string plainText, string key, string iv) => PacketCipher.Encrypt(plainText, key, iv);

    public static string DecryptString(string cipherText, string key, string iv) => PacketCipher.Decrypt(cipherText, key, iv);

    /// <summary>Encrypts and sends a packet on another thread, after all earlier ones. If it can't be sent now, it is dropped.</summary>
    /// <param name="OnSentSuccess">Called when the packet has been sent. The server may still reject it.</param>
    /// <param name="OnSentFail">Called with an error message if the packet couldn't be sent.</param>
    public void SendPacket(Packet packet, Action? OnSentSuccess = null, Action<string>? OnSentFail = null) =>
        SendPacketAsync(packet, OnSentSuccess, OnSentFail).Forget();

    private async Task SendPacketAsync(Packet packet, Action? OnSentSuccess, Action<string>? OnSentFail)
    {
        packet.Request ??= asking;
        if (websocket is not { State: SocketState.Open } socket)
        {
            Fail("WebSocket is not open.");
            SendLogMessageNotification("<color=red>WebSocket is not open.</color>");
            return;
        }
        if (LoginState != LoginState.LoggedIn && packet.Type != PacketType.Login)
        {
            SendLogMessageNotification("<color=red>Trying to send a packet while not logged in.</color>");
            Fail("Trying to send a packet while not logged in.");
            return;
        }
        try
        {
            await (lastWrite = Write(packet, socket, lastWrite));
        }
        catch (Exception e)
        {
            Log.Warning($"{packet.Type} couldn't be sent: " + e.Message);
            SendLogMessageNotification("<color=red>Packet send failed: " + e.Message + "</color>");
            Fail(e.Message);
            return;
        }
        OnSentSuccess?.Invoke();

        void Fail(string message)
        {
            OnSentFail?.Invoke(message);
            Answer(packet.Request, answer: null);
        }
    }

    /// <summary>Writes a packet on another thread as soon as the previous one has been written, even if that has failed.</summary>
    private async Task Write(Packet packet, GameSocket socket, Task previous)
    {
        await previous.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ForceYielding);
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
            Log.Warning("A packet from the server can't be read: " + e.Message);
            return;
        }
        HandlePacket(packet);
    }

    /// <summary>Wraps a JSON text so that a packet contains it unchanged. Throws an exception if it is incomplete or invalid.</summary>
    private static JRaw RawJson(string json)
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
