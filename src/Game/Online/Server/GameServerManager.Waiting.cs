namespace Game;

// Requests whose sender waits for the answer. Answers don't say which request they belong to, but they arrive in the order of the requests.
public partial class GameServerManager
{
    /// <summary>Seconds of real time after which an answer counts as lost.</summary>
    public const float AnswerLimit = 10;

    /// <summary>Requests that haven't been answered yet, oldest first.</summary>
    private readonly List<WaitingRequest> waitingRequests = [];

    /// <summary>
    /// Sends a request and waits until the server accepts or refuses it. Gives up when <see cref="AnswerLimit"/> is over, the connection ends, or the asker
    /// is deactivated. In these cases, neither <paramref name="accepted"/> nor <paramref name="refused"/> is called.
    /// </summary>
    /// <param name="asker">The window that waits, or something that lasts longer if the answer matters even when the window has been closed.</param>
    /// <param name="success">Type of the answer if the server accepts the request.</param>
    /// <param name="refusal">Code of the error if the server refuses the request.</param>
    /// <param name="showWaiting">
    /// Locks the button. Called with true now, and once with false when the wait is over, before the other callbacks and the answer's event.
    /// </param>
    public void Ask(
        Component asker, Action<GameServerManager> send, PacketType success, ErrorPacketCode refusal, Action<bool> showWaiting,
        Action? accepted = null, Action<ErrorData>? refused = null)
    {
        var request = new WaitingRequest(asker, success, refusal, showWaiting, accepted, refused);
        waitingRequests.Add(request);
        showWaiting(true);
        request.Limit = Calls.During(this, AnswerLimit, _ => GiveUpIfClosed(), () => EndWait(request), realTime: true);
        send(this);

        void GiveUpIfClosed()
        {
            if (!asker.IsActiveAndEnabled)
                EndWait(request);
        }
    }

    /// <summary>Passes an answer to the oldest request that it fits. Does nothing if there is none.</summary>
    private void AnswerRequest(Packet packet)
    {
        var error = packet.Type == PacketType.Error ? packet.Record<ErrorData>() : null;
        var answered = waitingRequests.Find(request =>
            request.Asker.IsActiveAndEnabled && (error is null ? request.Success == packet.Type : request.Refusal == error.Code));
        if (answered is null)
            return;
        EndWait(answered);
        if (error is null)
            answered.Accepted?.Invoke();
        else
            answered.Refused?.Invoke(error);
    }

    private void EndWait(WaitingRequest request)
    {
        if (!waitingRequests.Remove(request))
            return;
        request.Limit.Cancel();
        request.ShowWaiting(false);
    }

    /// <summary>Gives up all requests. The server only answers over the connection on which it has received a request.</summary>
    private void GiveUpWaitingRequests()
    {
        foreach (var request in waitingRequests.ToArray())
            EndWait(request);
    }

    private sealed record WaitingRequest(
        Component Asker, PacketType Success, ErrorPacketCode Refusal, Action<bool> ShowWaiting, Action? Accepted, Action<ErrorData>? Refused)
    {
        /// <summary>Ends the wait if the time is over or the asker has been deactivated.</summary>
        public Call Limit { get; set; }
    }
}
