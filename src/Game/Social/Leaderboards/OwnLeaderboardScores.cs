namespace Game;

/// <summary>Requests the player's weekly score and rank on a leaderboard, both for all weapons and for the current one.</summary>
internal static class OwnLeaderboardScores
{
    /// <param name="onScore">Called for each of the two answers. The first argument is true if the answer is for all weapons.</param>
    /// <param name="onEnd">Called after both answers, and after a refusal. Never called if the server doesn't answer.</param>
    public static void Request(Component asker, LeaderboardData board, Action<bool, LeaderboardScoreData> onScore, Action? onEnd = null)
    {
        if (ST.GameServerManager.OrNull() is not { } server)
        {
            onEnd?.Invoke();
            return;
        }
        int pendingCount = 2;
        Ask(board.Specs![ST.MasteryManager.GetMasterySpecForType()], isForAllWeapons: false);
        Ask(board.Id!, isForAllWeapons: true);

        void Ask(string id, bool isForAllWeapons) => server.Ask<LeaderboardScoreData>(
            asker, _ => server.GetLeaderboardScoreData(id, LeaderboardPeriod.Weekly), data => OnReceived(isForAllWeapons, data), _ => onEnd?.Invoke());

        void OnReceived(bool isForAllWeapons, LeaderboardScoreData data)
        {
            onScore(isForAllWeapons, data);
            if (--pendingCount == 0)
                onEnd?.Invoke();
        }
    }
}
