using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>Sends requests to the online services.</summary>
internal abstract class ServiceClient(TimeProvider time)
{
    private static readonly TimeSpan timeout = TimeSpan.FromSeconds(10);

    /// <summary>Whether the services run in this process. The player then owns the server's data.</summary>
    public abstract bool InProcess { get; }

    /// <summary>Sends a request and returns the answer. Throws a <see cref="ServiceException"/> if it fails or isn't answered within ten seconds.</summary>
    public async Task<JObject> Ask(string operation, JObject arguments, bool unanswered = false)
    {
        // Cancel the request after the timeout. Otherwise it could arrive late, when the player has already repeated it.
        using var timeoutSource = new CancellationTokenSource(timeout, time);
        try
        {
            var answer = unanswered ? new TaskCompletionSource<JObject>().Task : Send(operation, arguments, timeoutSource.Token);
            return await answer.WaitAsync(timeoutSource.Token);
        }
        catch (OperationCanceledException) when (timeoutSource.IsCancellationRequested)
        {
            throw new RequestFailedException("The online services didn't respond.");
        }
        catch (Exception e) when (e is not ServiceException)
        {
            throw new RequestFailedException(e.Message);
        }
    }

    protected abstract Task<JObject> Send(string operation, JObject arguments, CancellationToken canceled);
}

/// <summary>Uses the online services of the server in this process.</summary>
internal sealed class LocalServiceClient(GameServer server, TimeProvider time) : ServiceClient(time)
{
    public override bool InProcess => true;

    protected override Task<JObject> Send(string operation, JObject arguments, CancellationToken canceled) => server.AskService(operation, arguments, peer: null);
}
