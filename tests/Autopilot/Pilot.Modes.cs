namespace Autopilot;

// Entering game modes, and playing their runs.
internal sealed partial class Pilot
{
    private int riftRuns;

    private static EternalRiftController Rift => Hub.eternalRiftController;

    /// <summary>
    /// Returns the position of the nearest rift portal. When the hero is there, enters the suggested level and returns null. Also returns null if the hero has
    /// no entries left today.
    /// </summary>
    private Vector3? GoAndEnterRift(bool isHeroic = false)
    {
        if (EternalRiftController.EntriesLeft < 1)
            return null;
        var way = GoAndEnter(GameMode.EternalRift, Scene.FindAll<EternalRiftPortalController>().Where(portal => portal.openUiWithHeroicMode == isHeroic));
        if (Hub.gameMode == GameMode.EternalRift)
            riftRuns++;
        return way;
    }

    /// <summary>Returns the position of the nearest portal to the tower. When the hero is there, enters this level and returns null.</summary>
    /// <param name="level">The level that the game shows to the player.</param>
    private static Vector3? GoAndEnterTower(int level) => GoAndEnter(GameMode.BossTower, Scene.FindAll<BossTowerPortalController>(), level);

    private static Vector3? GoAndEnter(GameMode mode, IEnumerable<Component> portals, int level = 0)
    {
        // The menu also offers the game modes, for worlds without a portal.
        if (portals.MinBy(static portal => Vector3.Distance(portal.Transform.Position, Here)) is not { } portal)
            EnterFromMenu(mode, level);
        else if (GoAndAccept(portal.Transform.Position) is { } way)
            return way;
        else
            Enter(mode, level);
        return null;
    }

    /// <summary>Returns where to go to open a prompt at this position. When the prompt is open, clicks its first button and returns null.</summary>
    private static Vector3? GoAndAccept(Vector3 position)
    {
        // Farther away, the prompt may belong to a vendor next to the portal.
        const float promptDistance = 6;
        if (Vector3.Distance(position, Here) > promptDistance
            || Scene.FindAll<BottomPopUpController>().Find(static prompt => prompt is { isDone: false, canvasGroup.BlocksTouches: true }) is not { } prompt)
            return position;
        Hand.Click(() => prompt.buttonContainer.Object.GetAllInChildren<GenericButton>(includeInactive: false).FirstOrDefault());
        return null;
    }

    private static bool EnterFromMenu(GameMode mode, int level)
    {
        var button = mode switch
        {
            GameMode.EternalRift => MenuButtonType.EternalRift,
            GameMode.BossTower => MenuButtonType.TheTower,
            GameMode.Labyrinth => MenuButtonType.Labyrinth,
            _ => MenuButtonType.ProvingGrounds,
        };
        return Hand.OpenFromMenu(
                static () => ST.UIManager.MainMenuView!.GetButtonInstance(MenuButtonType.Adventure),
                static () => Scene.FindFirst<RadialMenuGenerator>() is not null)
            && Hand.Click(() => Scene.FindFirst<RadialMenuGenerator>()?.buttonContainer.Object.GetAllInChildren<MainMenuButton>()
                .Find(entry => entry.type == button))
            && Enter(mode, level);
    }

    /// <summary>Chooses a level on the page of a game mode, and enters it. Returns whether the hero has entered.</summary>
    /// <param name="level">The level that the game shows to the player, or 0 for the suggested one.</param>
    private static bool Enter(GameMode mode, int level)
    {
        const double loadingTime = 20;
        bool isEntered = mode switch
        {
            GameMode.EternalRift => Choose<EternalRiftInterfaceRework>(
                    static page => page.levelBoxesScroll.topmostIndex,
                    static (page, next) => page.levelBoxesScroll.visibleItems.Select(static item => item.Get<EternalRiftLevelBoxController>()!)
                        .First(box => box.level == next))
                // The game asks whether to continue an unfinished run.
                && Hand.Click(static () => ST.SaveManager.playerProgressData.eternalRiftData.lastSavedSession is null
                    ? Scene.FindFirst<EternalRiftInterfaceRework>()?.enterButton
                    : Hand.Open<GenericPopUp>()?.buttons[1]),
            GameMode.BossTower => Choose<BossTowerPanel>(
                    static page => page.currentlySelectedLevelInUI,
                    static (page, next) => page.levelSelectorScrollBar.Object.GetAllInChildren<InfiniteLevelSelectorLevelBox>()
                        .Find(box => box.CurrentLevel == next))
                && Hand.Click(static () => Scene.FindFirst<BossTowerPanel>()?.enterButton),
            GameMode.Labyrinth => Choose<LabyrinthInterfaceController>(
                    static page => page.selectedLevel, static (page, next) => next > page.selectedLevel ? page.rightArrow : page.leftArrow)
                && Hand.Click(static () => Scene.FindFirst<LabyrinthInterfaceController>()?.enterButton),
            _ => Hand.Click(static () => Scene.FindFirst<ProvingGroundsInterface>()?.enterButton),
        };
        if (isEntered && Hand.WaitFor(() => Hub.gameMode == mode, loadingTime))
            return true;
        Hand.Leave();
        return false;

        bool Choose<T>(Func<T, int> selected, Func<T, int, Component?> find) where T : Component
        {
            if (level == 0)
                return true;
            if (!Hand.WaitFor(static () => Scene.FindFirst<T>() is not null))
                return false;
            var page = Scene.FindFirst<T>()!;
            while (selected(page) is var current && current != level)
                if (!Hand.Click(() => find(page, current + Math.Sign(level - current))) || !Hand.WaitFor(() => selected(page) != current))
                    return false;
            return true;
        }
    }

    /// <summary>Returns where to go in the rift, or null to stand still.</summary>
    private static Vector3? RiftGoal()
    {
        if (!Rift.playerReady)
            return null;
        if (Nearest(static _ => true, 60) is { } enemy)
            return enemy;
        if (Rift.activeRiftEnded)
            return Scene.FindFirst<TreasureChestGroundPickUpController>() is { pickedUp: false } chest
                ? chest.Transform.Position + new Vector3(0, 0, Time.Now % 6 < 3 ? 2 : -2)
                : new(0, 0, Time.Now % 6 < 3 ? 9 : 7);
        // These positions are behind the foot of the stairs, because the hero stops slightly short of his goal.
        return Rift.activeFloorEnded ? new(0, 0, Time.Now % 6 < 3 ? 8 : 3) : null;
    }

    /// <summary>Returns where to go in the tower, or null to stand still.</summary>
    private static Vector3? TowerGoal()
    {
        // Returns a position behind an object, so that the hero walks through the object.
        static Vector3 Through(Transform thing) => thing.Position + (thing.Position - Here).Flat().Unit() * 3;

        var arena = Hub.bossTowerController.currentBossArenaReferences;
        if (!arena.Alive())
            return null;
        return arena.endPortal.Active ? Through(arena.endPortal.Transform)
            : arena.openTheGateTrigger.Object.Active ? Through(arena.openTheGateTrigger.Transform)
            : Nearest(static _ => true, 60)
            ?? (Scene.FindAll<TreasureChestGroundPickUpController>().Find(static chest => !chest.pickedUp) is { } chest
                ? Through(chest.Transform)
                : arena.bossSpawnPoint.Position);
    }

    /// <summary>
    /// Returns where to go in the labyrinth, or null to stand still. The hero is moved to the boss, and leaves the labyrinth after the victory.
    /// </summary>
    private static Vector3? LabyrinthGoal()
    {
        const float arenaSize = 40;
        var labyrinth = Hub.labyrinthController;
        if (labyrinth.bossKilled > 0)
            return Scene.FindFirst<WayHome>() is { } portal ? GoAndAccept(portal.Transform.Position) : null;
        if (!labyrinth.labyrinthStarted)
            return null;
        var arena = labyrinth.GetActiveLabyrinth()!.bossPosition + new Vector3(0, 0.5f, -14);
        if (Vector3.Distance(arena, Here) > arenaSize)
            Hero.Teleport(arena, isWithLoading: false);
        return Scene.FindFirst<EnemyBoss>()?.Transform.Position;
    }
}
