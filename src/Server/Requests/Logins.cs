using System.Text.Json;

namespace Server;

/// <summary>The first packet of every connection: who is it, which run of the game, and whose save is further on?</summary>
internal sealed class Logins
{
    /// <summary>The game knows this text and shows its own request to update.</summary>
    private const string UpdateDemand = "Please update your game to the latest version.";
    private const string OtherDevice = "You are signed in on another device.";
    private static readonly TimeSpan graceOfOldToken = TimeSpan.FromHours(24);

    private readonly GameServer server;

    public Logins(GameServer server)
    {
        this.server = server;
        server.Requests.Add(PacketType.Login, ErrorPacketCode.FailedToHandlePacketError, _ => throw new Refusal("You are already logged in."));
    }

    public void Handle(Connection from, IncomingPacket packet)
    {
        if (!packet.IsReadable)
        {
            server.Log.Write($"{from.Peer}: the first packet cannot be read. The two sides have different key pairs.");
            from.Close();
            return;
        }
        if (RequestTable.IsMeant(packet.Type, server.Faults.TextOf("server", "mute")))
            return;
        try
        {
            if (packet.Type != PacketType.Login)
                throw new Refusal("Please log in first.");
            LogIn(from, packet.Data);
        }
        catch (Refusal refusal)
        {
            from.Refuse(ErrorPacketCode.LoginError, refusal.Message);
        }
        catch (Exception e)
        {
            server.Log.Write($"A login failed: {e}");
            from.Refuse(ErrorPacketCode.LoginError, Database.IsFull(e) && !server.IsForOthers ? Database.DiskFull : "The server could not log you in.");
        }
    }

    private static string? Text(JsonElement data, string name) =>
        data.ValueKind == JsonValueKind.Object && data.TryGetProperty(name, out var value) && value.ValueKind == JsonValueKind.String
            ? value.GetString()
            : null;

    private void LogIn(Connection from, JsonElement data)
    {
        if (server.Faults.TextOf("server", "login") is { } demanded)
            throw new Refusal(demanded);
        if (IsTooOld(Text(data, "game_version")) || server.Faults.Has("server", "version"))
            throw new Refusal(UpdateDemand);

        string? runToken = Text(data, "reconnect_token");
        var account = Identify(Text(data, "token"), runToken);
        bool sameRun = !string.IsNullOrEmpty(runToken);
        if (sameRun && account.Run is not null && !Secrets.Same(account.Run, runToken!))
            throw new Refusal(OtherDevice);

        string? newRunToken = sameRun && account.Run is not null ? null : Secrets.Text(32);
        byte[] run = newRunToken is null ? account.Run! : Secrets.Hash(newRunToken);
        string? save = null;
        server.Data.Transaction(() =>
        {
            server.Accounts.StartRun(account.Player, run);
            if (!sameRun)
                save = server.Saves.Meet(account.Player, run, data.TryGetProperty("save_data", out var brought) ? brought : default);
            server.Profiles.Ensure(account.Player);
            if (account.LastLogin is null)
                server.Mailbox.Send(account.Player, "welcome", []);
        });

        Replace(server.Sessions.Of(account.Player), sameRun);
        var keys = new KeyPair(Secrets.Text(server.Faults.Has("server", "badkey") ? 31 : 32), Secrets.Text(16));
        from.Send(PacketType.LoginSuccess, new LoginSuccessData
        {
            EncryptionKey = keys.Key,
            EncryptionIv = keys.Iv,
            PlayerStatus = server.Sessions.StatusOf(account.Player),
            SaveData = save is null ? null : new Newtonsoft.Json.Linq.JRaw(save),
            ReconnectToken = newRunToken,
        });
        from.LogIn(account.Player, run, keys);
        server.Sessions.Enter(from);
    }

    private static void Replace(Connection? older, bool sameRun)
    {
        if (sameRun)
            older?.Close();
        else
            older?.Kick(OtherDevice);
    }

    /// <summary>
    /// An ended token still holds for a day together with the right run token, because the game sends its old one once after it has
    /// renewed the sign-in.
    /// </summary>
    private Account Identify(string? token, string? runToken)
    {
        var claim = server.Tokens.Read(token);
        var account = server.Accounts.Find(claim?.Player);
        bool holds = claim?.ExpiredSince < TimeSpan.Zero
            || (claim?.ExpiredSince < graceOfOldToken && runToken is not null && Secrets.Same(account?.Run, runToken));
        if (!holds)
            throw new Refusal("Your sign-in has expired. Please sign in again.");
        return account is { Disabled: false } ? account : throw new Refusal("This account is disabled.");
    }

    private bool IsTooOld(string? version) =>
        Version.TryParse(server.Settings.Value.LowestGameVersion, out var lowest)
        && (!Version.TryParse(version, out var theirs) || theirs < lowest);
}
