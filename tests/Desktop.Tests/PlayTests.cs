using System.Numerics;

namespace Desktop.Tests;

public sealed class PlayTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("play").FullName;

    /// <summary>Where the hero was a little ago, and by how many degrees he leaves the straight way.</summary>
    private static (Vector3 Place, float Degrees) walk;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>By what a player sees: taps lessons and buttons away, walks where the quest leads, and fights what it names.</summary>
    [Fact]
    public void A_new_player_plays_to_the_fourth_quest_and_finds_it_again()
    {
        using (var player = new Player(folder))
        {
            Player.SignIn();
            Player.Click("DoneButton");
            Player.Click("ConfirmButton");
            Player.Until("the hero has landed", () => ST.GameplayManager.gameState == GameState.InGame);
            Player.Until("the fourth quest runs", () =>
            {
                PlayOn();
                return ST.QuestManager.IsQuestActive(4);
            }, 600);
            // A lesson hides the arrows until it has been read.
            Player.Until("an arrow leads on", () =>
            {
                PlayOn();
                return ST.QuestManager.GetPointerArrowForQuestId(4)?.Object.ActiveInHierarchy == true;
            }, 20);
            TestInput.HoldStick(default);
            // Whoever ends the game at once may lose the last seconds. Here they pass faster than the save is written.
            Player.Until("the device has kept the fourth quest", IsFourthQuestKept);
            Assert.Equal("", Player.Errors);
        }

        using var again = new Player(folder);
        Player.SignIn();
        Player.Until("the fourth quest runs again", () => ST.QuestManager.IsQuestActive(4), 20);
        Assert.Equal("", Player.Errors);
    }

    /// <summary>Nothing of the first minutes may hang on the session in which it began.</summary>
    [Fact]
    public void Who_closes_the_game_in_his_first_minutes_misses_nothing()
    {
        using (new Player(folder))
            Player.Until("the first world loads", () =>
            {
                if (Player.CanClick("GuestLoginButton"))
                    TestInput.Click("GuestLoginButton");
                return ST.GameplayManager.OrNull() is not null;
            });
        using (new Player(folder))
        {
            Player.BeginAt(2, 1);
            Assert.Equal([6, 36, 37, 38, 39, 40, 41, 42], ST.SaveManager.playerProgressData.inventoryData.Select(static item => item.itemId.Value).Order());
            // The third quest has begun, and its lesson still waits for another one.
            var quest = ST.QuestManager.GetQuestById(2)!;
            quest.state = QuestState.InProgress;
            ST.SaveManager.playerProgressData.questSaveData.activeQuests.Add(quest);
        }
        using (new Player(folder))
        {
            Player.GoOn();
            Player.Until("the dummies are there", () => ST.EnemyManager.activeEnemies.Count(static enemy => enemy.type == EnemyType.TargetDummy) == 2, 20);
            Assert.Equal("", Player.Errors);
        }
    }

    private static bool IsFourthQuestKept() =>
        SaveManager.GetDevicePrefs<SaveManager.CombinedPlayerSaveData>(SaveManager.GetPlayerLocalSaveKey(), OutsideServices.Current.Accounts.PlayerId!)
            ?.playerProgressData.questSaveData.activeQuests.Exists(static quest => quest.id == 4) == true;

    private static void PlayOn()
    {
        var lessons = ST.TutorialManager;
        if (lessons.tutorialActive && Time.Frame % 40 == 0)
            TestInput.Click(lessons.focusArea.ToScreen(lessons.focusArea.Area.Center));
        foreach (string button in (string[])["acceptButton", "claimButton", "closeButton"])
            if (Time.Frame % 20 == 0 && Player.CanClick(button))
                TestInput.Click(button);

        var hero = ST.GameplayManager.player;
        // A lesson has led into a page, or to a thing on it.
        if (!hero.CanOperate && !lessons.tutorialActive && Time.Frame % 60 == 0)
            foreach (string exit in (string[])["WorldTab", "BgButton"])
                if (Player.CanClick(exit))
                {
                    TestInput.Click(exit);
                    break;
                }
        var way = (Aim() - hero.Transform.Position).Flat();
        if (way.Length() < 2)
        {
            TestInput.HoldStick(default);
            return;
        }
        // Whoever comes no further goes around what stands in the way.
        if (Time.Frame % 90 == 0)
        {
            float detour = Vector3.Distance(walk.Place, hero.Transform.Position) > 1.5f ? 0 : walk.Degrees == 0 ? 70 : -walk.Degrees * 1.3f;
            walk = (hero.Transform.Position, detour);
        }
        way = Vector3.Transform(way, Rotations.FromEuler(0, walk.Degrees, 0));
        var camera = GameCamera.World!.Transform;
        var forward = camera.Forward.Flat().Unit();
        TestInput.HoldStick(new(Vector3.Dot(way, camera.Right.Flat().Unit()), Vector3.Dot(way, forward)));
    }

    /// <summary>Where the quest leads now; the own place while there is somebody to fight.</summary>
    private static Vector3 Aim()
    {
        var quests = ST.QuestManager;
        var here = ST.GameplayManager.player.Transform.Position;
        if (quests.GetPlayerQuestSaveData().activeQuests is not [var quest, ..])
            return quests.availableQuestsForTaking.FirstOrDefault() is { } offered ? quests.GetQuestStartPosition(offered.id) : here;
        if (quests.IsQuestObjectivesComplete(quest.id))
            return quests.GetQuestEndPosition(quest.id);
        var prey = ST.EnemyManager.activeEnemies
            .Where(enemy => enemy.Alive() && !enemy.IsDead && quest.objectives.Exists(o => o.targetEnemyType == enemy.type))
            .MinBy(enemy => Vector3.Distance(enemy.Transform.Position, here));
        // Something may stand between them.
        bool isStriking = ST.GameplayManager.player.targeter is { activeTargets.Count: > 0 };
        return prey is null ? quests.GetQuestEndPosition(quest.id)
            : isStriking && Vector3.Distance(prey.Transform.Position, here) < 4 ? here
            : prey.Transform.Position;
    }
}
