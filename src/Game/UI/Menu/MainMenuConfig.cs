namespace Game;

/// <summary>Data for the main menu: its buttons, their positions, and how to unlock them.</summary>
public class MainMenuConfig : DataAsset
{
    public OrderedDictionary<MenuButtonType, MainMenuButtonConfig> buttonConfigs = [];

    /// <summary>Positions of the buttons at the sides. Buttons that only appear in a radial menu aren't listed here.</summary>
    public OrderedDictionary<MenuButtonSide, OrderedDictionary<MenuButtonType, MainMenuButtonPlacement>> buttonPlacements = [];

    public bool TryGetConfig(MenuButtonType type, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out MainMenuButtonConfig? config) =>
        buttonConfigs.TryGetValue(type, out config);

    /// <summary>Throws if the menu doesn't have this button.</summary>
    public MainMenuButtonConfig GetConfig(MenuButtonType type) => buttonConfigs[type];

    /// <summary>Not used by the game.</summary>
    public bool TryGetPlacement(
        MenuButtonSide side, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out OrderedDictionary<MenuButtonType, MainMenuButtonPlacement>? placements) =>
        buttonPlacements.TryGetValue(side, out placements);
}

public class MainMenuButtonConfig
{
    /// <summary>Template of the button.</summary>
    public SceneObject? buttonPrefab;
    public bool onlyShowInOpenWorld;
    public bool showEverywhere;

    /// <summary>Game modes in which the button is shown, or empty for all.</summary>
    public List<GameMode> allowedGameModes = [];
    public RequirementLogicType requirementLogic;

    /// <summary>What the player needs to unlock the button. The explanation for a locked button only mentions the first requirement.</summary>
    public List<MainMenuButtonRequirement> requirements = [];

    /// <summary>Returns whether the button is shown in the current game mode.</summary>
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

    /// <summary>Returns whether the button is unlocked.</summary>
    public bool RequirementsMet() =>
        requirements.Count == 0
        || (requirementLogic == RequirementLogicType.AllMustBeMet
            ? requirements.TrueForAll(static r => r.IsMet())
            : requirements.Exists(static r => r.IsMet()));

    /// <summary>Returns a text that says how to unlock the button, or an empty string if it has no requirements.</summary>
    public string LockText() => requirements is not [var first, ..] ? ""
        : first.requirementType == ButtonRequirementType.PlayerLevel ? ST.Text("unlock_at_level_x", first.requirementValue)
        : QuestManager.GetOpensWithText(first.requirementValue);
}

public class MainMenuButtonRequirement
{
    public ButtonRequirementType requirementType;

    /// <summary>A quest ID or a hero level.</summary>
    public int requirementValue;

    public bool IsMet() => requirementType switch
    {
        ButtonRequirementType.QuestCompleted => ST.QuestManager.IsQuestCompleted(requirementValue),
        ButtonRequirementType.PlayerLevel => ST.GameplayManager.playerLevelController.playerLevel >= requirementValue,
        ButtonRequirementType.QuestStartedOrCompleted => ST.QuestManager.IsQuestActiveOrCompleted(requirementValue),
        _ => false,
    };
}

public class MainMenuButtonPlacement
{
    /// <summary>Position among the buttons on the same side.</summary>
    public int order;

    /// <summary>Buttons in the radial menu that this button opens, in order.</summary>
    public List<MenuButtonType> subButtons = [];
}
