using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Shows the result of a level of the boss tower, and celebrates a new weekly high score.</summary>
public class BossTowerEndUI : ResultWindow
{
    private const float AnswerTimeout = 10;

    public enum TheTowerEndUIState
    {
        Win = 0,
        Defeat = 1,
    }

    /// <summary>The player's scores and ranks before and after a run. The window requests the new ones itself.</summary>
    public class BossTowerResults
    {
        public int? current_allSpecScore;
        public int? current_allSpecRank;
        public int? current_masterySpecScore;
        public int? current_masterySpecRank;
        public int? new_allSpecScore;
        public int? new_allSpecRank;
        public int? new_masterySpecScore;
        public int? new_masterySpecRank;
        public int lastLevelScore;

        /// <summary>Level, starting from 0.</summary>
        public int towerLevel;

        public LeaderboardSpec cachedLeaderboardSpec;

        /// <summary>Called after a defeat, with true when the hero is back in the open world.</summary>
        public Action<bool>? exitedCallback;
    }

    public CanvasGroup mainCanvasGroup = null!;
    public Label levelText = null!;
    public Label resultText = null!;

    /// <summary>Not used by the code.</summary>
    public RectTransform resultGroup = null!;
    public SceneObject winGroup = null!;
    public SceneObject failGroup = null!;
    public RectTransform towerImage = null!;
    public RectTransform failImage = null!;
    public Image leftSwordIcon = null!;
    public Image rightSwordIcon = null!;
    public UiSparks poofVfx = null!;
    public CanvasGroup newHighScoreGroup = null!;
    public Label newHighScoreText = null!;
    public Label scoreText = null!;
    public Image specIcon = null!;
    public Label masteryTitleText = null!;
    public CanvasGroup ranksGroup = null!;
    public Label leaderboardAllRankText = null!;
    public Label allRankDiffText = null!;
    public Label leaderboardSpecRankText = null!;
    public Label specRankDiffText = null!;
    public Button continueButton = null!;

    private TheTowerEndUIState state;
    private BossTowerResults activeResults = null!;
    private Action? callback;
    private bool isAnswered;

    protected override void Created() =>
        winGroup.Active = failGroup.Active = newHighScoreGroup.Object.Active = ranksGroup.Object.Active = continueButton.Object.Active = false;

    protected override CanvasGroup Content => mainCanvasGroup;

    public void Open(TheTowerEndUIState state, BossTowerResults results, Action? callback)
    {
        this.state = state;
        activeResults = results;
        this.callback = callback;
        levelText.Text = $"{ST.Text("the_tower")} - {ST.Text("level_x", results.towerLevel + 1)}";
        mainCanvasGroup.Transform.TweenScale(1, 0.3).From(1.1f);
        mainCanvasGroup.TweenAlpha(1, 0.3).From(0);
        continueButton.Click.Add(Close);
        bool isWin = state == TheTowerEndUIState.Win;
        winGroup.Active = isWin;
        failGroup.Active = !isWin;
        ST.AudioManager.PlaySound(isWin ? "Swing1" : "Failed", isForced: true);
        FallingImage.Drop(isWin ? towerImage : failImage, poofVfx);
        resultText.Text = ST.Text(isWin ? "victory" : "defeat");
        resultText.TweenColor(isWin ? ST.Good : ST.Bad, 0.3).From(Color.White).Loops(-1, LoopMode.BackAndForth);
        if (isWin)
        {
            CrossSwords();
            Run(Celebrate());
        }
        else
            this.CallAfter(ShowContinueButton, 1.25f);
    }

    /// <summary>Crosses two swords behind the trophy once it has landed.</summary>
    private void CrossSwords()
    {
        const double landingSeconds = 0.435, turnSeconds = 0.25, strikeSeconds = 0.4;
        foreach (var (sword, side) in (ReadOnlySpan<(Image, int)>)[(leftSwordIcon, -1), (rightSwordIcon, 1)])
        {
            sword.TweenAlpha(1, strikeSeconds).From(0).Delay(landingSeconds);
            sword.Transform.TweenLocalRotation(new Vector3(0, 0, -45 - side * 40), strikeSeconds).Delay(landingSeconds).Ease(Ease.InBack);
            sword.Rect.TweenAnchored(new(side * 190, 10), strikeSeconds).Delay(landingSeconds + turnSeconds).Ease(Ease.InOutBack);
            sword.Transform.TweenScale(1.5f, strikeSeconds).Delay(landingSeconds + turnSeconds).Ease(Ease.InBack);
        }
        this.CallAfter(() => ST.AudioManager.PlaySound("SwordCling", isForced: true), (float)(landingSeconds + turnSeconds + 0.15));
    }

    /// <summary>Waits for the new scores and ranks, then shows a new high score. Stops waiting after <see cref="AnswerTimeout"/> seconds.</summary>
    private IEnumerator Celebrate()
    {
        OwnLeaderboardScores.Request(this, LeaderboardDataFactory.bossTowerData, (isAll, data) =>
        {
            if (isAll)
            {
                activeResults.new_allSpecScore = (int?)data.Score;
                activeResults.new_allSpecRank = (int?)data.Rank;
            }
            else
            {
                activeResults.new_masterySpecScore = (int?)data.Score;
                activeResults.new_masterySpecRank = (int?)data.Rank;
            }
        }, () => isAnswered = true);
        double start = Time.RealNow;
        yield return Wait.Seconds(2);
        while (!isAnswered && Time.RealNow - start < AnswerTimeout)
            yield return null;
        if (RecordOf(activeResults) is { } isForAllWeapons)
            ShowHighScore(isForAllWeapons);
        else
            ShowContinueButton();
    }

    /// <summary>
    /// Returns true for a new high score over all weapons, false for a better score or rank with the current weapon, and null if there is neither or the server
    /// hasn't answered.
    /// </summary>
    public static bool? RecordOf(BossTowerResults r)
    {
        if (r is { new_allSpecScore: null } or { new_allSpecRank: null } or { new_masterySpecScore: null } or { new_masterySpecRank: null })
            return null;
        if (r.current_allSpecRank is null || r.lastLevelScore > (r.current_allSpecScore ?? 0))
            return true;
        return r.current_masterySpecRank is null || r.new_masterySpecRank < r.current_masterySpecRank
            || r.new_masterySpecScore > (r.current_masterySpecScore ?? 0)
            ? false
            : null;
    }

    private void ShowHighScore(bool isForAllWeapons)
    {
        var r = activeResults;
        string spec = ST.MasteryManager.GetMasteryNameForSpec(r.cachedLeaderboardSpec);
        specIcon.Sprite = ST.MasteryManager.GetMasteryIconForSpec(r.cachedLeaderboardSpec);
        masteryTitleText.Text = spec;
        newHighScoreText.Text = $"{ST.Text("new_high_score")} ({(isForAllWeapons ? ST.Text("all_specs") : spec)})";
        newHighScoreGroup.Object.Active = true;
        newHighScoreGroup.TweenAlpha(1, 0.4).From(0);
        scoreText.CountUp((isForAllWeapons ? r.new_allSpecScore : r.new_masterySpecScore)!.Value, 1.65, () =>
        {
            ST.AudioManager.PlaySound("Positive");
            poofVfx.Burst(70);
        });
        leaderboardAllRankText.Text = $"{ST.Text("all_specs")}: {Ordinal(r.new_allSpecRank)}";
        leaderboardSpecRankText.Text = $"{spec}: {Ordinal(r.new_masterySpecRank)}";
        allRankDiffText.Text = Change(r.current_allSpecRank, r.new_allSpecRank);
        specRankDiffText.Text = Change(r.current_masterySpecRank, r.new_masterySpecRank);
        this.CallAfter(() =>
        {
            ranksGroup.Object.Active = true;
            ranksGroup.TweenAlpha(1, 0.3).From(0);
        }, 2.15f);
        this.CallAfter(ShowContinueButton, 2.65f);
    }

    private static string Ordinal(int? rank) => ST.Text(rank is >= 1 and <= 3 ? $"ordinal_{rank}" : "ordinal_default", rank ?? 0);

    public static string Change(int? before, int? now)
    {
        if (before is not { } old)
            return $"<color=green>{ST.Text("new")} <sprite name=\"risen\"></color>";
        int gained = old - (now ?? old);
        return gained == 0 ? ""
            : gained > 0 ? $"<color=green>+{gained} <sprite name=\"risen\"></color>"
            : $"<color=red>{gained} <sprite name=\"fallen\"></color>";
    }

    private void ShowContinueButton()
    {
        continueButton.Object.Active = true;
        continueButton.Transform.TweenScale(1, 0.3).From(1.1f);
    }

    protected override void Closing()
    {
        if (state == TheTowerEndUIState.Defeat)
            ST.GameplayManager.EndBossTower(exited => activeResults.exitedCallback?.Invoke(exited));
        else
            callback?.Invoke();
    }
}
