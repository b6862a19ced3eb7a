namespace Game;

/// <summary>Which buttons the main menu has, where they stand, and what opens them.</summary>
public partial class MainMenuConfig : DataAsset
{
    public OrderedDictionary<MenuButtonType, MainMenuButtonConfig> buttonConfigs = [];

    /// <summary>Buttons that stand only in another one's ring have no place here.</summary>
    public OrderedDictionary<MenuButtonSide, OrderedDictionary<MenuButtonType, MainMenuButtonPlacement>> buttonPlacements = [];

    public bool TryGetConfig(MenuButtonType type, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out MainMenuButtonConfig? config) =>
        buttonConfigs.TryGetValue(type, out config);

    /// <summary>Throws for a type that the menu does not have.</summary>
    public MainMenuButtonConfig GetConfig(MenuButtonType type) => buttonConfigs[type];

    public bool TryGetPlacement(
        MenuButtonSide side, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out OrderedDictionary<MenuButtonType, MainMenuButtonPlacement>? placements) =>
        buttonPlacements.TryGetValue(side, out placements);
}

public partial class MainMenuButtonConfig
{
    /// <summary>Template of the button.</summary>
    public SceneObject? buttonPrefab;
    public bool onlyShowInOpenWorld;
    public bool showEverywhere;

    /// <summary>Empty = all.</summary>
    public List<GameMode> allowedGameModes = [];
    public RequirementLogicType requirementLogic;

    /// <summary>A locked button speaks of the first one.</summary>
    public List<MainMenuButtonRequirement> requirements = [];

    /// <summary>The button shows in the present mode.</summary>
    public bool GameModeMatch()
    {
        var mode = ST.GameplayManager.gameMode;
        if (mode == GameMode.Customization)
            return false;
        if (showEverywhere)
            return true;
        if (onlyShowInOpenWorld)
            return mode == GameMode.OpenWorld;
        return allowedGameModes.Count == 0 || allowedGameModes.Contains(mode);
    }

    /// <summary>The button is unlocked. Looked up anew each time.</summary>
    public bool RequirementsMet() =>
        requirements.Count == 0
        || (requirementLogic == RequirementLogicType.AllMustBeMet
            ? requirements.TrueForAll(static r => r.IsMet())
            : requirements.Exists(static r => r.IsMet()));

    /// <summary>What the player must do for it.</summary>
    public string LockText() => requirements is not [var first, ..] ? ""
        : first.requirementType == ButtonRequirementType.PlayerLevel ? ST.Text("unlock_at_level_x", first.requirementValue)
        : QuestManager.GetOpensWithText(first.requirementValue);
}

public partial class MainMenuButtonRequirement
{
    public ButtonRequirementType requirementType;

    /// <summary>A quest's id or a level.</summary>
    public int requirementValue;

    public bool IsMet() => requirementType switch
    {
        ButtonRequirementType.QuestCompleted => ST.QuestManager.IsQuestCompleted(requirementValue),
        ButtonRequirementType.PlayerLevel => ST.GameplayManager.playerLevelController.playerLevel >= requirementValue,
        ButtonRequirementType.QuestStartedOrCompleted => ST.QuestManager.IsQuestActiveOrCompleted(requirementValue),
        _ => false,
    };
}

public partial class MainMenuButtonPlacement
{
    /// <summary>Place among the buttons of its side.</summary>
    public int order;

    /// <summary>What the ring around a group's button offers, in this order.</summary>
    public List<MenuButtonType> subButtons = [];
}
