using Newtonsoft.Json.Linq;

namespace Game;

// Sends saves and receives the answers. The answers don't say which save they belong to, but they arrive in the order in which the saves were sent.
public partial class GameServerManager
{
    /// <summary>Seconds after which a save is no longer expected to get an answer.</summary>
    private const double MaxAnswerTime = 30;

    /// <summary>The saves that the server hasn't answered yet, oldest first, with the real time at which they were sent.</summary>
    private readonly List<(Action<bool> Answer, double SentAt)> unansweredSaves = [];

    /// <param name="saveData">The whole save as JSON.</param>
    /// <param name="OnSentSuccess">Called when the save has been sent. The server may still refuse it.</param>
    /// <param name="OnSentFail">Called with an error message if the save couldn't be sent.</param>
    /// <param name="OnAnswer">
    /// Receives whether the server has stored this save or a newer one. If an answer is lost, it can take until the next save is answered.
    /// </param>
    public void SendSaveGame(string saveData, Action? OnSentSuccess = null, Action<string>? OnSentFail = null, Action<bool>? OnAnswer = null) =>
        SendSaveGameAsync(saveData, OnSentSuccess, OnSentFail, OnAnswer).Forget();

    private async Task SendSaveGameAsync(string saveData, Action? OnSentSuccess, Action<string>? OnSentFail, Action<bool>? OnAnswer)
    {
        JToken save;
        try
        {
            save = await Task.Run(() => RawJson(saveData));
        }
        catch (Exception e)
        {
            Log.Error("The save wasn't sent to the server, because it isn't valid: " + e.Message);
            OnSentFail?.Invoke(e.Message);
            OnAnswer?.Invoke(false);
            return;
        }
        while (unansweredSaves is [var (_, sentAt), ..] && Time.RealNow - sentAt > MaxAnswerTime)
            AnswerOldestSave(false);
        var sent = (Answer: (Action<bool>)(isStored => OnAnswer?.Invoke(isStored)), Time.RealNow);
        unansweredSaves.Add(sent);
        SendPacket(new Packet { Type = PacketType.SaveGame, Data = new SaveGameData { SaveData = save } }, OnSentSuccess, error =>
        {
            OnSentFail?.Invoke(error);
            if (unansweredSaves.Remove(sent))
                sent.Answer(false);
        });
    }

    private void HandleSaveGameSuccess()
    {
        AnswerOldestSave(true);
        OnSaveGameSuccess?.Invoke();
    }

    private void AnswerOldestSave(bool isStored)
    {
        if (unansweredSaves is not [var (answer, _), ..])
            return;
        unansweredSaves.RemoveAt(0);
        answer(isStored);
    }

    /// <summary>Call this when the connection has ended, because the answers are lost with it.</summary>
    private void GiveUpUnansweredSaves()
    {
        while (unansweredSaves.Count > 0)
            AnswerOldestSave(false);
    }
}
