using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>How the stand-ins of one game reach the online services.</summary>
internal abstract class ServiceClient(TimeProvider time)
{
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(10);

    /// <summary>The services run in this process, so the person at the machine owns the world.</summary>
    public abstract bool InProcess { get; }

    /// <summary>Fails with a <see cref="ServiceException"/>, at the latest after ten seconds.</summary>
    public async Task<JObject> Ask(string operation, JObject arguments, bool unanswered = false)
    {
        // What is given up must not arrive later: the player may have asked again.
        using var end = new CancellationTokenSource(patience, time);
        try
        {
            var answer = unanswered ? new TaskCompletionSource<JObject>().Task : Carry(operation, arguments, end.Token);
            return await answer.WaitAsync(end.Token);
        }
        catch (OperationCanceledException) when (end.IsCancellationRequested)
        {
            throw new RequestFailedException("The service did not answer.");
        }
        catch (Exception e) when (e is not ServiceException)
        {
            throw new RequestFailedException(e.Message);
        }
    }

    protected abstract Task<JObject> Carry(string operation, JObject arguments, CancellationToken givenUp);
}

/// <summary>To the server in this process.</summary>
internal sealed class LocalServiceClient(GameServer server, TimeProvider time) : ServiceClient(time)
{
    public override bool InProcess => true;

    protected override Task<JObject> Carry(string operation, JObject arguments, CancellationToken givenUp) => server.AskService(operation, arguments, peer: null);
}
