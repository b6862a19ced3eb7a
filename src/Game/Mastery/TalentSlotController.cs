using System.Numerics;

namespace Game;

/// <summary>A slot in a talent tree, which may be empty.</summary>
public sealed class TalentSlotController : Component
{
    public enum State
    {
        /// <summary>An empty slot.</summary>
        None = 0,

        /// <summary>Can't take its first point at the moment.</summary>
        Default = 1,

        /// <summary>Has points and can take more.</summary>
        Upgradeable = 2,

        FullyUpgraded = 3,
        Error = 4,

        /// <summary>Has points, but can't take more at the moment.</summary>
        NotUpgradeable = 5,

        /// <summary>Can take its first point.</summary>
        UpgradeableButNotPointsGiven = 6,

        Init = 7,
    }

    public Sprite specialBg = null!;
    public Sprite normalBg = null!;

    /// <summary>Contains all visible parts. Can be scaled, while the slot keeps its size in the grid.</summary>
    public RectTransform body = null!;

    public Button button = null!;
    public Image talentContainerBg = null!;
    public Image talentIcon = null!;
    public Label rankCounter = null!;
    [NotAuthored] public TalentTreeNode? bindedNode;

    /// <summary>Id of the talent, or -1 if the slot is empty.</summary>
    [NotAuthored] public int bindedTalentId = -1;

    [NotAuthored] public State state = State.Init;

    /// <summary>Row (X) and column (Y) of the slot.</summary>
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
        var (color, isGray) = newState switch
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
        talentIcon.Grayscale = isGray ? 1 : 0;
        body.Object.Active = state != State.None;
        if (state == State.None)
        {
            bindedNode = null;
            bindedTalentId = -1;
        }
    }

    public void UpdateCounter(int talentPointsPointsSpent, int maxLevel) => rankCounter.Text = $"{talentPointsPointsSpent}/{maxLevel}";

    public void SetSpecialBorder() => SetBorder(specialBg, 1.1f);

    public void SetNormalBorder() => SetBorder(normalBg, 0.95f);

    private void SetBorder(Sprite background, float scale)
    {
        talentContainerBg.Sprite = background;
        body.LocalScale = new(scale);
    }
}
