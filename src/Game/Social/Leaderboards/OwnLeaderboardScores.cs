namespace Game;

/// <summary>Requests the player's weekly score and rank on a leaderboard, both for all weapons and for the current one.</summary>
internal static class OwnLeaderboardScores
{
    /// <param name="onScore">Called for each of the two answers. The first argument is true if the answer is for all weapons.</param>
    /// <param name="onEnd">Called after both answers, or after an error. Never called if the server doesn't answer.</param>
    /// <returns>An action that stops waiting for the answers.</returns>
    public static Action Request(LeaderboardData board, Action<bool, LeaderboardScoreData> onScore, Action? onEnd)
    {
        if (ST.GameServerManager.OrNull() is not { } server)
        {
            onEnd?.Invoke();
            return static () => { };
        }
        string ownWeaponId = board.Specs![ST.MasteryManager.GetMasterySpecForType()];
        int pendingCount = 2;
        server.OnGetLeaderboardScoreData += OnReceived;
        server.OnError += OnError;
        server.GetLeaderboardScoreData(ownWeaponId, LeaderboardPeriod.Weekly);
        server.GetLeaderboardScoreData(board.Id, LeaderboardPeriod.Weekly);
        return Stop;

        void Stop()
        {
            server.OnGetLeaderboardScoreData -= OnReceived;
            server.OnError -= OnError;
        }

        void OnReceived(LeaderboardScoreData data)
        {
            if (data.LeaderboardId != ownWeaponId && data.LeaderboardId != board.Id)
                return;
            onScore(data.LeaderboardId == board.Id, data);
            if (--pendingCount == 0)
                End();
        }

        void OnError(ErrorData error)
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
