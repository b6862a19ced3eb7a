using System.Diagnostics;
using System.Globalization;
using Server;

namespace Desktop.Tests;

/// <summary>
/// A player in a process of his own who earns all the time, and does by chance what can go wrong: empties letters, pays, opens chests,
/// travels, enters modes, wins what is paid out only later. He is there to be killed, and tells at each start what he misses.
/// </summary>
internal static class Victim
{
    private static readonly Random random = new();

    private static readonly (string Name, Action Do)[] deeds =
    [
        ("letter", EmptyLetter), ("payment", Pay), ("shop chest", OpenShopChest), ("world chest", OpenWorldChest), ("journey", Travel), ("mode", EnterMode),
        ("gift", GiveToGuild), ("ball", ScoreGoal), ("puzzle", SolvePuzzle), ("victory", WinInTower),
    ];

    private static ServerConsole console = null!;
    private static Belongings belongings = null!;

    private static GameplayManager Hub => ST.GameplayManager;

    /// <summary>
    /// With a number behind the folder he is killed so many times, for those who want to know more than the test does; a second number says
    /// after how many seconds at most (7). With "monkey" and a number of minutes the <see cref="Monkey"/> plays instead.
    /// </summary>
    public static int Main(string[] arguments)
    {
        string folder = arguments[0];
        if (arguments is [_, "monkey", var minutes, .. var seed])
            return Monkey.Play(
                folder, double.Parse(minutes, CultureInfo.InvariantCulture), seed is [var given] ? int.Parse(given, CultureInfo.InvariantCulture) : 1);
        if (arguments.Length > 1)
            return KilledGame.Series(
                folder, int.Parse(arguments[1], CultureInfo.InvariantCulture),
                arguments.Length > 2 ? int.Parse(arguments[2], CultureInfo.InvariantCulture) : 7);
        Log.Written += (level, text) => Console.WriteLine(level == LogLevel.Error ? $"Error {text}" : text);
        var server = GameSession.StartServer(folder);
        using var player = new Player(folder, server);
        Belongings.NotePayments(folder);
        console = new(server.Result);
        string born = Path.Combine(folder, "born");
        if (File.Exists(born))
            Player.GoOn();
        else
        {
            Player.BeginAt(18, 50);
            ST.CurrencyManager.AddAmount(Belongings.Key, Belongings.Keys);
            ST.CurrencyManager.AddAmount(Belongings.Given, Belongings.Fortune);
            ST.CurrencyManager.AddAmount(CurrencyType.Gem, GameProgressConfig.GuildSettings.guildCreationCost);
            Player.Wait(5);
            File.WriteAllText(born, "");
        }
        belongings = new(folder);
        belongings.Check();
        Console.WriteLine($"Found {ST.SaveManager.playerProgressData.GetStatistics(Statistics.ItemForged)}");
        SceneObject.Create("Earner").Add<Earner>().Object.SurvivesSceneLoads = true;
        while (true)
        {
            var (name, deed) = deeds[random.Next(deeds.Length)];
            Console.WriteLine($"Begins {name}");
            try
            {
                deed();
                Console.WriteLine($"Did {name}");
            }
            catch (Exception e) when (e is TimeoutException or InvalidOperationException)
            {
                Console.WriteLine($"Gave up {name}: {e.Message.Split('\n')[0]}");
            }
            Player.Wait(random.NextDouble() * 2);
            foreach (var window in Scene.FindAll<Game.Window>())
                window.Close();
            ST.TutorialManager.ForceFinishActiveTutorialSequence();
            Player.Wait(1);
        }
    }

    /// <summary>Something counts from now on, and what he gets for it comes later: half of the games that get here end within a second and a half.</summary>
    private static void Step(string name) => Console.WriteLine($"Step {name}");

    private static void EmptyLetter()
    {
        string letter = Path.GetTempFileName();
        File.WriteAllText(letter, $$"""{ "title": "{{Belongings.Letter}}", "currencies": { "{{Belongings.Sent}}": 1 } }""");
        var sent = console.Execute($"mail {OutsideServices.Current.Accounts.PlayerId} {letter}");
        Player.Until("the letter is sent", () => sent.IsCompleted);
        File.Delete(letter);
        ST.UIManager.OpenMailbox();
        MailListItemUI? row = null;
        Player.Until(
            "the letter has come", () => (row = Scene.FindAll<MailListItemUI>().FirstOrDefault(static row => row.mail?.Loot is not null)) is not null, 10);
        TestInput.ScrollTo(row!.Object);
        Player.Wait(1);
        TestInput.Click(row.selfButton.Object);
        Player.Click("ClaimButton");
    }

    private static void Pay()
    {
        ZavikIAPManager.PerformPurchase(Belongings.Product, null);
        Player.Wait(0.5);
        TestInput.Click(Scene.FindFirst<TestPurchaseWindow>()!.buy.Object);
        Player.Until("the store is content", static () => Scene.FindFirst<TestPurchaseWindow>() is null, 5);
        Player.Wait(0.5);
        belongings.NotePayments();
    }

    private static void OpenShopChest()
    {
        ST.UIManager.RedirectToShopTab(ShopTabType.Treasures);
        Player.Wait(1);
        // One may still wait from the last game.
        if (Scene.FindFirst<ShopTreasureChestInterface>() is null)
        {
            var chest = Scene.FindAll<ShopItemContainerTreasureChest>().First(static chest => chest.assignedChestType == ShopTreasureChestType.Epic);
            TestInput.ScrollTo(chest.buttonPayWithKey.Object);
            TestInput.Click(chest.buttonPayWithKey.Object);
        }
        Player.Until("the chest is there", () => Scene.FindFirst<ShopTreasureChestInterface>() is not null, 10);
        Player.Until("the chest is open", () =>
        {
            if (Time.Frame % 10 == 0 && Scene.FindFirst<ShopTreasureChestInterface>() is { } open)
                open.ProcessTap();
            return ST.SaveManager.playerAccountData.shopData.treasureChestHistory.closed is null;
        }, 20);
        ST.UIManager.footer!.RedirectToGameplay();
    }

    private static void OpenWorldChest()
    {
        var chest = Scene.FindAll<TreasureChestGroundPickUpController>()
            .Where(static chest => !chest.onCooldown && chest.treasureType < WorldTreasureType.Legendary).OrderBy(_ => random.Next()).First();
        Hub.player.rb.Position = chest.Transform.Position + System.Numerics.Vector3.UnitY;
        Player.Until("the chest is open", () => chest.pickedUp, 5);
        Player.Wait(3);
    }

    private static void Travel()
    {
        int world = Hub.GetWorldLevel() == 1 ? 2 : 1;
        Hub.player.Teleport(ST.QuestManager.GetQuestStartPosition(world == 1 ? 18 : 38), worldIndex: world);
        Player.Until("he has arrived", () =>
        {
            if (Time.Frame % 20 == 0 && Player.CanClick("declineButton"))
                TestInput.Click("declineButton");
            return Hub.GetWorldLevel() == world && Hub.player.CanOperate;
        }, 20);
    }

    private static void ScoreGoal()
    {
        var toy = Templates.Get("BallToy")!.Instantiate(Hub.player.Transform.Position).GetInChildren<BallSystem>()!;
        toy.uniqueID = Belongings.NewDeed();
        toy.rewards = new() { [Belongings.Won] = 1 };
        Player.Wait(1);
        toy.Reward();
        Step("goal");
        Player.Wait(2);
    }

    /// <summary>The same one again and again, under another name. He leaves some of its chests closed.</summary>
    private static void SolvePuzzle()
    {
        var puzzle = Scene.FindAll<WorldPuzzleController>()[0];
        (puzzle.puzzleId, puzzle.puzzleState) = (Belongings.NewDeed(), PuzzleState.Unlocked);
        puzzle.rewards = new() { [Belongings.Won] = 1 };
        puzzle.SetState(PuzzleState.Completed, true);
        Step("puzzle");
        Player.Wait(3);
        if (random.Next(2) == 0)
            return;
        Hub.player.rb.Position = puzzle.treasureSpawnPoint.Position + System.Numerics.Vector3.UnitY;
        Player.Wait(3);
    }

    private static void WinInTower()
    {
        ST.SaveManager.playerProgressData.SetUsedLimit(LimitedUseageContent.BossTower, 0);
        ST.UIManager.OpenTheTowerPanel();
        Player.Wait(0.5);
        Player.Click("EnterButton");
        Player.Click("ReadyButton");
        Player.Wait(1);
        Hub.bossTowerController.currentBoss!.DieInstantly();
        Step("victory");
        Player.Click("ContinueButton");
        // The chests fall, and he opens none.
        Player.Wait(random.NextDouble() * 4);
        Hub.EndBossTower(null);
        Player.Until("he is back", static () => Hub.gameMode == GameMode.OpenWorld && Hub.player.CanOperate, 20);
    }

    private static void EnterMode()
    {
        var progress = ST.SaveManager.playerProgressData;
        bool isTower = random.Next(2) == 0
            || progress.GetUsedLimit(LimitedUseageContent.Labyrinth) >= GameProgressConfig.LabyrinthSettings.dailyFreeLabyrinth;
        if (isTower)
            ST.UIManager.OpenTheTowerPanel();
        else
            ST.UIManager.OpenLabyrinthPanel();
        Player.Wait(0.5);
        Player.Click("EnterButton");
        Player.Click("ReadyButton");
        Player.Wait(1);
        if (isTower)
            Hub.EndBossTower(null);
        else
            Hub.EndLabyrinth(null);
        Player.Until("he is back", static () => Hub.gameMode == GameMode.OpenWorld && Hub.player.CanOperate, 20);
    }

    /// <summary>Five times a day; then the guild declines.</summary>
    private static void GiveToGuild()
    {
        var guild = Hub.guildController;
        if (!guild.IsPlayerInGuild())
            guild.Found("Victims", "VIC", "", 0, 0, IngameLanguage.English);
        Player.Until("there is a guild", guild.IsPlayerInGuild, 10);
        belongings.ReadGifts();
        ST.GameServerManager!.SendGuildContribution(Belongings.Given);
    }

    private sealed class Earner : Component
    {
        private readonly double began = Time.RealNow;
        private readonly Stopwatch clock = Stopwatch.StartNew();

        protected override void Frame()
        {
            // While the game stands still there is nothing to earn, and nothing is saved by itself.
            if (Time.Step > 0)
            {
                var progress = ST.SaveManager.playerProgressData;
                progress.ProgressStatistics(Statistics.ItemForged, 1);
                Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"Earned {progress.GetStatistics(Statistics.ItemForged)} {Time.Now}"));
            }
            // Disk and server take the time that they take: he may not live faster than they.
            if (Time.RealNow - began - clock.Elapsed.TotalSeconds is > 0 and var ahead)
                Thread.Sleep(TimeSpan.FromSeconds(ahead));
        }
    }
}
