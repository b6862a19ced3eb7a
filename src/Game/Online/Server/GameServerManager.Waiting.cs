namespace Game;

// Matches answers to requests. If the game waits for an answer, the request has a number, and the server repeats this number in the answer.
public partial class GameServerManager
{
    /// <summary>Seconds of real time after which <see cref="Ask"/> unlocks the button. If the answer arrives later, it still counts.</summary>
    public const float AnswerLimit = 10;

    /// <summary>Callbacks for the answers that haven't arrived yet, by request number. They receive null if there will be no answer.</summary>
    private readonly Dictionary<int, Action<Packet?>> unanswered = [];

    /// <summary>The last number that was given to a request. Not reset by a new login, so that each number belongs to only one request.</summary>
    private int lastNumber;

    /// <summary>Number for the request that <see cref="Ask"/> is sending. Null at all other times.</summary>
    private int? asking;

    /// <summary>
    /// Sends a request, and calls <paramref name="accepted"/> or <paramref name="refused"/> when the server answers it. Calls neither if the connection ends
    /// before that, or if the asker isn't active when the answer arrives.
    /// </summary>
    /// <param name="asker">The window that waits, or something that lasts longer if the answer matters even when the window has been closed.</param>
    /// <param name="send">Sends one request. It must be sent immediately, not after a delay.</param>
    /// <param name="showWaiting">
    /// Locks the button. Called with true now, and once with false: when the answer arrives or is lost, the asker is deactivated, or <see cref="AnswerLimit"/>
    /// has passed. This happens before the other callbacks and the answer's event.
    /// </param>
    public void Ask(
        Component asker, Action<GameServerManager> send, Action? accepted = null, Action<ErrorData>? refused = null, Action<bool>? showWaiting = null) =>
        AskFor(asker, send, _ => accepted?.Invoke(), refused, showWaiting);

    /// <summary>Does the same as the other method, and passes on the record in the answer.</summary>
    public void Ask<T>(
        Component asker, Action<GameServerManager> send, Action<T> accepted, Action<ErrorData>? refused = null, Action<bool>? showWaiting = null)
        where T : PacketRecord =>
        AskFor(asker, send, answer => accepted(answer.Record<T>()), refused, showWaiting);

    private void AskFor(Component asker, Action<GameServerManager> send, Action<Packet> accepted, Action<ErrorData>? refused, Action<bool>? showWaiting)
    {
        bool isWaiting = true;
        showWaiting?.Invoke(true);
        Calls.During(this, AnswerLimit, _ => EndIfClosed(), EndWait, realTime: true);
        asking = Expect(answer =>
        {
            EndWait();
            if (answer is null || !asker.IsActiveAndEnabled)
                return;
            if (answer.Type == PacketType.Error)
                refused?.Invoke(answer.Record<ErrorData>());
            else
                accepted(answer);
        });
        try
        {
            send(this);
        }
        finally
        {
            asking = null;
        }

        void EndIfClosed()
        {
            if (!asker.IsActiveAndEnabled)
                EndWait();
        }

        void EndWait()
        {
            if (!isWaiting)
                return;
            isWaiting = false;
            showWaiting?.Invoke(false);
        }
    }

    /// <summary>Returns the number for a request whose answer will be passed to <paramref name="answer"/>.</summary>
    private int Expect(Action<Packet?> answer)
    {
        unanswered.Add(++lastNumber, answer);
        return lastNumber;
    }

    /// <summary>Passes on the answer to a request, or null if there will be none. Does nothing if the game isn't waiting for this answer.</summary>
    private void Answer(int? request, Packet? answer)
    {
        if (request is { } number && unanswered.Remove(number, out var receive))
            receive(answer);
    }

    /// <summary>Stops waiting for all answers. The server only answers over the connection on which it has received the request.</summary>
    private void GiveUpRequests()
    {
        foreach (int number in unanswered.Keys.ToArray())
            Answer(number, answer: null);
    }
}
