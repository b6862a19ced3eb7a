using System.Numerics;

namespace Desktop.Tests;

public sealed class PlayTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("play").FullName;

    /// <summary>Earlier position of the hero, and angle by which he deviates from the direct path to get around an obstacle.</summary>
    private static (Vector3 Position, float Degrees) walk;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>
    /// Plays like a new player: clicks through tutorials and dialogs, follows the quests, fights the enemies that they require, and revives after a death.
    /// </summary>
    [Fact]
    public void New_player_reaches_fourth_quest_and_continues_after_restart()
    {
        using (var player = new Player(folder))
        {
            Player.SignIn();
            Player.Click("DoneButton");
            Player.Click("ConfirmButton");
            Player.WaitUntil("the hero has landed", () => ST.GameplayManager.gameState == GameState.InGame);
            // In the third quest, the hero can die for the first time. That rarely happens by itself.
            Player.WaitUntil("the hero fights for the third quest", () =>
            {
                PlayFrame();
                return ST.QuestManager.GetActiveQuestById(3)?.objectives[0].activeAmount > 0;
            }, 600);
            ST.GameplayManager.player.InstantDeath();
            Player.WaitUntil("the fourth quest is active", () =>
            {
                PlayFrame();
                return ST.QuestManager.IsQuestActive(4);
            }, 600);
            // A tutorial hides the arrows until the player has read it.
            Player.WaitUntil("an arrow shows the way", () =>
            {
                PlayFrame();
                return ST.QuestManager.GetPointerArrowForQuestId(4)?.Object.ActiveInHierarchy == true;
            }, 20);
            TestInput.HoldStick(default);
            // The last seconds before the game ends aren't always saved. In this test, time passes faster than the game can save, so wait for the save.
            Player.WaitUntil("the fourth quest is saved", IsFourthQuestSaved);
            Assert.Equal("", Player.Errors);
        }

        using var again = new Player(folder);
        Player.SignIn();
        Player.WaitUntil("the fourth quest is active again", () => ST.QuestManager.IsQuestActive(4), 20);
        Assert.Equal("", Player.Errors);
    }

    /// <summary>Nothing in the first minutes may depend on being done in a single session.</summary>
    [Fact]
    public void New_player_misses_nothing_after_closing_game_early()
    {
        using (new Player(folder))
            Player.WaitUntil("the first world is loading", () =>
            {
                if (Player.CanClick("GuestLoginButton"))
                    TestInput.Click("GuestLoginButton");
                return ST.GameplayManager.OrNull() is not null;
            });
        using (new Player(folder))
        {
            Player.StartAtQuest(2, 1);
            Assert.Equal([6, 36, 37, 38, 39, 40, 41, 42], ST.SaveManager.playerProgressData.inventoryData.Select(static item => item.itemId.Value).Order());
            // The third quest has started, but its tutorial is still waiting for another one to finish.
            var quest = ST.QuestManager.GetQuestById(2)!;
            quest.state = QuestState.InProgress;
            ST.SaveManager.playerProgressData.questSaveData.activeQuests.Add(quest);
        }
        using (new Player(folder))
        {
            Player.ContinueGame();
            Player.WaitUntil(
                "the dummies have appeared", () => ST.EnemyManager.activeEnemies.Count(static enemy => enemy.type == EnemyType.TargetDummy) == 2, 20);
            Assert.Equal("", Player.Errors);
        }
    }

    private static bool IsFourthQuestSaved() =>
        SaveManager.GetDevicePrefs<SaveManager.CombinedPlayerSaveData>(SaveManager.GetPlayerLocalSaveKey(), OutsideServices.Current.Accounts.PlayerId!)
            ?.playerProgressData.questSaveData.activeQuests.Exists(static quest => quest.id == 4) == true;

    private static void PlayFrame()
    {
        var tutorials = ST.TutorialManager;
        if (tutorials.tutorialActive && Time.Frame % 40 == 0)
            TestInput.Click(tutorials.focusArea.ToScreen(tutorials.focusArea.Area.Center));
        foreach (string button in (string[])["acceptButton", "claimButton", "closeButton"])
            if (Time.Frame % 20 == 0 && Player.CanClick(button))
                TestInput.Click(button);

        var hero = ST.GameplayManager.player;
        if (hero.IsDead && Time.Frame % 20 == 0 && Player.CanClick("StandardButton"))
            TestInput.Click("StandardButton");
        // A tutorial may have opened a page or a window. Close it.
        if (!hero.CanOperate && !tutorials.tutorialActive && Time.Frame % 60 == 0)
            foreach (string exit in (string[])["WorldTab", "BgButton"])
                if (Player.CanClick(exit))
                {
                    TestInput.Click(exit);
                    break;
                }
        var direction = (Destination() - hero.Transform.Position).Flat();
        if (direction.Length() < 2)
        {
            TestInput.HoldStick(default);
            return;
        }
        // If the hero is stuck, try to walk around the obstacle.
        if (Time.Frame % 90 == 0)
        {
            float detour = Vector3.Distance(walk.Position, hero.Transform.Position) > 1.5f ? 0 : walk.Degrees == 0 ? 70 : -walk.Degrees * 1.3f;
            walk = (hero.Transform.Position, detour);
        }
        direction = Vector3.Transform(direction, Rotations.FromEuler(0, walk.Degrees, 0));
        var camera = GameCamera.World!.Transform;
        var forward = camera.Forward.Flat().Unit();
        TestInput.HoldStick(new(Vector3.Dot(direction, camera.Right.Flat().Unit()), Vector3.Dot(direction, forward)));
    }

    /// <summary>Returns the position to which the current quest leads, or the hero's own position while he is fighting.</summary>
    private static Vector3 Destination()
    {
        var quests = ST.QuestManager;
        var here = ST.GameplayManager.player.Transform.Position;
        if (quests.GetPlayerQuestSaveData().activeQuests is not [var quest, ..])
            return quests.availableQuestsForTaking.FirstOrDefault() is { } offer ? quests.GetQuestStartPosition(offer.id) : here;
        if (quests.IsQuestObjectivesComplete(quest.id))
            return quests.GetQuestEndPosition(quest.id);
        var target = ST.EnemyManager.activeEnemies
            .Where(enemy => enemy.Alive() && !enemy.IsDead && quest.objectives.Exists(o => o.targetEnemyType == enemy.type))
            .MinBy(enemy => Vector3.Distance(enemy.Transform.Position, here));
        // If the hero can't hit the enemy, something may be between them, so he must go closer.
        bool isAttacking = ST.GameplayManager.player.targeter is { activeTargets.Count: > 0 };
        return target is null ? quests.GetQuestEndPosition(quest.id)
            : isAttacking && Vector3.Distance(target.Transform.Position, here) < 4 ? here
            : target.Transform.Position;
    }
}
