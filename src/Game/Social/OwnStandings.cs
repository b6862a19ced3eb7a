namespace Game;

/// <summary>Asks for the player's score and rank of the week: on a board, and on the same board for his weapon.</summary>
internal static class OwnStandings
{
    /// <param name="onScore">True for the board of all weapons.</param>
    /// <param name="onEnd">After both, or when the server refuses. It may also never answer.</param>
    /// <returns>Ends the listening.</returns>
    public static Action Ask(LeaderboardData board, Action<bool, LeaderboardScoreData> onScore, Action? onEnd)
    {
        if (ST.GameServerManager.OrNull() is not { } server)
        {
            onEnd?.Invoke();
            return static () => { };
        }
        string own = board.Specs![ST.MasteryManager.GetMasterySpecForType()];
        int missing = 2;
        server.OnGetLeaderboardScoreData += Received;
        server.OnError += Failed;
        server.GetLeaderboardScoreData(own, LeaderboardPeriod.Weekly);
        server.GetLeaderboardScoreData(board.Id, LeaderboardPeriod.Weekly);
        return Stop;

        void Stop()
        {
            server.OnGetLeaderboardScoreData -= Received;
            server.OnError -= Failed;
        }

        void Received(LeaderboardScoreData data)
        {
            if (data.LeaderboardId != own && data.LeaderboardId != board.Id)
                return;
            onScore(data.LeaderboardId == board.Id, data);
            if (--missing == 0)
                End();
        }

        void Failed(ErrorData error)
        {
            if (error.Code == ErrorPacketCode.GetLeaderboardScoreError)
                End();
        }

        void End()
        {
            Stop();
            onEnd?.Invoke();
        }
    }
}
