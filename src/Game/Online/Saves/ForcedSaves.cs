namespace Game;

public static class ForcedSaves
{
    private const float AnswerTimeout = 10;

    /// <summary>
    /// Saves on the server and on the device, and always answers within 10 seconds. The answer is false if there is no result by then, for example because
    /// another save in the same frame has replaced this one.
    /// </summary>
    /// <param name="answer">Receives whether the server has stored the save.</param>
    public static void SaveAndWait(this Component asker, Action<bool> answer) => ST.SaveManager.ForcedRemoteAndLocalSave(asker.AnswerInTime(answer));

    /// <summary>Returns a callback that passes its first value on. If it isn't called within 10 seconds, it passes on false.</summary>
    internal static Action<bool> AnswerInTime(this Component asker, Action<bool> answer)
    {
        bool isAnswered = false;
        Call timeout = default;
        timeout = Calls.After(asker, AnswerTimeout, () => Answer(false), realTime: true);
        return Answer;

        void Answer(bool isSaved)
        {
            if (isAnswered)
                return;
            isAnswered = true;
            timeout.Cancel();
            answer(isSaved);
        }
    }
}
