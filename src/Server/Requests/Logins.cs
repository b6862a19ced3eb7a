using System.Text.Json;

namespace Server;

/// <summary>
/// Handles the first packet of every connection, which must be a login. It determines the player, the run of the game, and which save has
/// more progress.
/// </summary>
internal sealed class Logins
{
    /// <summary>The game recognizes this text and shows its own message about the update.</summary>
    private const string UpdateRequired = "Please update your game to the latest version.";
    private const string OtherDevice = "You're signed in on another device.";
    private static readonly TimeSpan expiredTokenGracePeriod = TimeSpan.FromHours(24);

    private readonly GameServer server;

    public Logins(GameServer server)
    {
        this.server = server;
        server.Requests.Add(PacketType.Login, ErrorPacketCode.FailedToHandlePacketError, _ => throw new Refusal("You're already logged in."));
    }

    public void Handle(Connection from, IncomingPacket packet)
    {
        if (!packet.IsReadable)
        {
            server.Log.Write($"{from.Peer}: the first packet can't be read. The game probably uses other login keys.");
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
            from.Refuse(ErrorPacketCode.LoginError, Database.IsFull(e) && !server.IsForOthers ? Database.DiskFull : "The server couldn't log you in.");
        }
    }

    private static string? Text(JsonElement data, string name) =>
        data.ValueKind == JsonValueKind.Object && data.TryGetProperty(name, out var value) && value.ValueKind == JsonValueKind.String
            ? value.GetString()
            : null;

    private void LogIn(Connection from, JsonElement data)
    {
        if (server.Faults.TextOf("server", "login") is { } message)
            throw new Refusal(message);
        if (IsTooOld(Text(data, "game_version")) || server.Faults.Has("server", "version"))
            throw new Refusal(UpdateRequired);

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
                save = server.Saves.Reconcile(account.Player, run, data.TryGetProperty("save_data", out var received) ? received : default);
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
    /// Returns the account that an access token belongs to. Together with the right reconnect token, an expired access token is valid for
    /// another day, because the game sends the old one once more after renewing the session.
    /// </summary>
    private Account Identify(string? token, string? runToken)
    {
        var claim = server.Tokens.Read(token);
        var account = server.Accounts.Find(claim?.Player);
        bool isValid = claim?.ExpiredSince < TimeSpan.Zero
            || (claim?.ExpiredSince < expiredTokenGracePeriod && runToken is not null && Secrets.Same(account?.Run, runToken));
        if (!isValid)
            throw new Refusal("Your sign-in has expired. Please sign in again.");
        return account is { Disabled: false } ? account : throw new Refusal("This account is disabled.");
    }

    private bool IsTooOld(string? version) =>
        Version.TryParse(server.Settings.Value.LowestGameVersion, out var lowest)
        && (!Version.TryParse(version, out var installed) || installed < lowest);
}
