using System.Numerics;

namespace Game;

public partial class MainMenuView
{
    private readonly Dictionary<MenuButtonType, MainMenuButton> _spawnedButtons = [];
    private readonly Dictionary<MenuButtonType, List<MenuButtonType>> _subButtons = [];

    public MainMenuButton? GetButtonInstance(MenuButtonType type) => _spawnedButtons.GetValueOrDefault(type);

    public bool IsRequirementsMetForButton(MenuButtonType type) => config.GetConfig(type).RequirementsMet();

    public void Refresh()
    {
        InitializeOrUpdateMainMenuButtons();
        UpdateBadges();
    }

    /// <summary>Creates missing buttons, and updates which of them are shown and which are locked.</summary>
    public void InitializeOrUpdateMainMenuButtons()
    {
        if (!startButtonClicked || !HasMenu)
            return;
        foreach (var (side, placements) in config.buttonPlacements)
            foreach (var (type, placement) in placements)
            {
                if (!config.TryGetConfig(type, out var entry))
                {
                    Log.Warning($"[MainMenuView] No button config found for type {type}");
                    continue;
                }
                if (!_spawnedButtons.TryGetValue(type, out var button))
                {
                    if (Create(type, entry, placement, side == MenuButtonSide.Left ? leftSideButtonGroup : rightSideButtonGroup) is not { } created)
                        continue;
                    button = created;
                }
                button.Object.Active = entry.GameModeMatch();
                if (!button.Object.Active)
                    continue;
                button.SetLock(!entry.RequirementsMet());
                button.Transform.SiblingIndex = placement.order;
            }
    }

    private MainMenuButton? Create(MenuButtonType type, MainMenuButtonConfig entry, MainMenuButtonPlacement placement, Transform side)
    {
        if (entry.buttonPrefab?.Instantiate(side).Get<MainMenuButton>() is not { } created)
        {
            Log.Warning($"[MainMenuView] No button template for type {type}");
            return null;
        }
        created.Name = type.ToString();
        created.type = type;
        _spawnedButtons[type] = created;
        if (placement.subButtons.Count > 0)
            _subButtons[type] = placement.subButtons;
        created.button.Click.Clear();
        created.button.Click.Add(() => OnClick(created, entry));
        return created;
    }

    private void OnClick(MainMenuButton button, MainMenuButtonConfig entry)
    {
        if (button.isLocked)
        {
            button.ExplainLock(entry);
            return;
        }
        ST.AudioManager.PlaySound("ClickSound", isForced: true);
        ClickEffect(button.Transform);
        OnButtonTypeClicked(button.type);
    }

    private static void ClickEffect(Transform button)
    {
        Tweens.Stop(button);
        button.TweenScale(button.LocalScale, 0.075).From(new Vector3(0.9f)).RealTime().OnEnd(() => button.TweenScale(1, 0.15).RealTime());
    }

    /// <summary>Opens the page or the radial menu that belongs to a button.</summary>
    public void OnButtonTypeClicked(MenuButtonType buttonType)
    {
        var ui = ST.UIManager;
        switch (buttonType)
        {
            case MenuButtonType.HeroPass:
                ui.OpenHeroPassPanel();
                break;
            case MenuButtonType.Rewards or MenuButtonType.Adventure or MenuButtonType.HallOfMight:
                ui.OpenRadialMenu(_subButtons[buttonType], buttonType);
                break;
            case MenuButtonType.WeeklyLogin:
                ui.OpenRewardTracksPanel(RewardTracksPanel.RewardTrackPanels.WeeklyLoginPanel);
                break;
            case MenuButtonType.MonthlyLogin:
                ui.OpenRewardTracksPanel(RewardTracksPanel.RewardTrackPanels.MonthlyLoginPanel);
                break;
            case MenuButtonType.GrowthFund:
                ui.OpenRewardTracksPanel(RewardTracksPanel.RewardTrackPanels.GrowthFund);
                break;
            case MenuButtonType.EternalRift:
                ui.OpenEternalRiftPanel(heroic: false);
                break;
            case MenuButtonType.Labyrinth:
                ui.OpenLabyrinthPanel();
                break;
            case MenuButtonType.TheTower:
                ui.OpenTheTowerPanel();
                break;
            case MenuButtonType.ProvingGrounds:
                ui.OpenProvingGroundsPanel();
                break;
            case MenuButtonType.Stables:
                ui.OpenStablesPanel();
                break;
            case MenuButtonType.Buildings:
                ui.OpenAllBuildingsPanel();
                break;
            case MenuButtonType.Jewels:
                ui.OpenJewelsPanel();
                break;
            case MenuButtonType.PathOfAscension:
                ui.OpenBigSkillTreePanel();
                break;
            case MenuButtonType.Professions:
                ui.OpenProfessionsPanel();
                break;
            case MenuButtonType.Tasks:
                ui.OpenTasksPanel();
                break;
            case MenuButtonType.Map:
                ST.MapManager.ShowWorldMap(true);
                break;
            case MenuButtonType.TeleportBook:
                ui.OpenTeleportBook();
                break;
            case MenuButtonType.Loadout:
                ui.OpenLoadoutPanel();
                break;
            case MenuButtonType.Leaderboard:
                ui.OpenLeaderboardHub();
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(buttonType), buttonType, null);
        }
    }
}
