namespace Game;

// Requests about a single player, such as accepting an application. Several can be waiting for an answer at the same time. The answers don't say which request
// they belong to, but they arrive in the order of the requests.
public partial class GuildController
{
    private readonly Queue<(double Time, Action<string?> Answered)> unansweredRequests = [];

    /// <summary>Sends a request to invite, accept or reject a player.</summary>
    /// <param name="answered">Called with the reason if the server has refused the request, otherwise with null.</param>
    public void Ask(Action<GameServerManager> send, Action<string?> answered)
    {
        unansweredRequests.Enqueue((Time.RealNow, answered));
        send(Server);
    }

    private void SubscribeToAnswers(GameServerManager server)
    {
        server.OnGuildInviteSuccess += () => Answer(null);
        server.OnCancelGuildInviteSuccess += () => Answer(null);
        server.OnRejectGuildJoinRequestSuccess += () => Answer(null);
        server.OnError += error =>
        {
            if (error.Code is ErrorPacketCode.GuildInviteError or ErrorPacketCode.CancelGuildInviteError or ErrorPacketCode.RejectGuildJoinRequestError)
                Answer(error.Message);
        };
        // Requests that were sent over an earlier connection are never answered.
        server.OnOpen += unansweredRequests.Clear;
    }

    private void Answer(string? refusal)
    {
        while (unansweredRequests.TryDequeue(out var request))
            if (Time.RealNow - request.Time < AnswerLimit)
            {
                request.Answered(refusal);
                return;
            }
    }
}
