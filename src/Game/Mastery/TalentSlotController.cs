using System.Numerics;

namespace Game;

/// <summary>One place of a talent tree.</summary>
public sealed class TalentSlotController : Component
{
    public enum State
    {
        /// <summary>An empty place.</summary>
        None = 0,

        /// <summary>Takes no point now.</summary>
        Default = 1,

        /// <summary>Has points and takes more.</summary>
        Upgradeable = 2,

        FullyUpgraded = 3,
        Error = 4,

        /// <summary>Has points, but takes no more now.</summary>
        NotUpgradeable = 5,

        /// <summary>Takes its first point.</summary>
        UpgradeableButNotPointsGiven = 6,

        Init = 7,
    }

    public Sprite specialBg = null!;
    public Sprite normalBg = null!;

    /// <summary>All that is seen; the slot itself keeps its size in the grid.</summary>
    public RectTransform body = null!;

    public Button button = null!;
    public Image talentContainerBg = null!;
    public Image talentIcon = null!;
    public Label rankCounter = null!;
    [NotAuthored] public TalentTreeNode? bindedNode;

    /// <summary>-1 while it shows none.</summary>
    [NotAuthored] public int bindedTalentId = -1;

    [NotAuthored] public State state = State.Init;

    /// <summary>Row and column.</summary>
    [NotAuthored] public Vector2 coordinates;

    public RectTransform rect => (RectTransform)Transform;

    public void SetForTalent(int talentDataID)
    {
        talentIcon.Sprite = ST.MasteryManager.GetTalent(talentDataID)!.talentIcon;
        bindedTalentId = talentDataID;
    }

    public void SetButtonAction(Action? action)
    {
        button.Click.Clear();
        if (action is not null)
            button.Click.Add(action);
    }

    public void SetState(State newState)
    {
        if (newState == state)
            return;
        var looks = ST.UIManager.uiData;
        var (color, isGrey) = newState switch
        {
            State.None or State.Default => (looks.TALENT_UI_COLOR_DEFAULT, true),
            State.Upgradeable => (looks.TALENT_UI_COLOR_CAN_BE_UPGRADED, false),
            State.FullyUpgraded => (looks.TALENT_UI_COLOR_FULLY_UPGRADED, false),
            State.Error => (looks.TALENT_UI_COLOR_ERROR, false),
            State.NotUpgradeable => (looks.TALENT_UI_COLOR_UPGRADED_BUT_NOTFULL, false),
            State.UpgradeableButNotPointsGiven => (looks.TALENT_UI_COLOR_CAN_BE_UPGRADED, true),
            _ => throw new ArgumentOutOfRangeException(nameof(state)),
        };
        state = newState;
        talentContainerBg.Color = rankCounter.Color = color;
        talentIcon.Grayscale = isGrey ? 1 : 0;
        body.Object.Active = state != State.None;
        if (state == State.None)
            (bindedNode, bindedTalentId) = (null, -1);
    }

    public void UpdateCounter(int talentPointsPointsSpent, int maxLevel) => rankCounter.Text = $"{talentPointsPointsSpent}/{maxLevel}";

    public void SetSpecialBorder() => SetBorder(specialBg, 1.1f);

    public void SetNormalBorder() => SetBorder(normalBg, 0.95f);

    private void SetBorder(Sprite ground, float scale)
    {
        talentContainerBg.Sprite = ground;
        body.LocalScale = new(scale);
    }
}
