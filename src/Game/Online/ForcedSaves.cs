namespace Game;

public static class ForcedSaves
{
    private const float patience = 10;

    /// <summary>
    /// A forced save whose answer always comes, in real time. Another one in the same frame takes the first one's callback away: then it
    /// counts as failed.
    /// </summary>
    public static void SaveAndWait(this Component asker, Action<bool> answer)
    {
        bool isAnswered = false;
        Call limit = default;
        limit = Calls.After(asker, patience, () => Answer(false), realTime: true);
        ST.SaveManager.ForcedRemoteAndLocalSave(Answer);

        void Answer(bool isSaved)
        {
            if (isAnswered)
                return;
            isAnswered = true;
            limit.Cancel();
            answer(isSaved);
        }
    }
}
