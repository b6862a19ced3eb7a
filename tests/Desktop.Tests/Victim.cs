using System.Diagnostics;
using System.Globalization;
using Server;

namespace Desktop.Tests;

/// <summary>
/// A player in a process of his own who earns all the time, and does by chance what can go wrong: empties letters, pays, opens chests,
/// travels, enters modes, wins what is paid out only later. He is there to be killed, and tells at each start what he misses.
/// </summary>
internal static partial class Victim
{
    private static readonly Random random = new();

    private static readonly (string Name, Action Do)[] deeds =
    [
        ("letter", EmptyLetter), ("payment", Pay), ("shop chests", () => OpenShopChests(isOne: false)), ("risen chest", () => OpenShopChests(isOne: true)),
        ("world chest", OpenWorldChest), ("journey", Travel), ("mode", EnterMode),
        ("gift", GiveToGuild), ("ball", ScoreGoal), ("puzzle", SolvePuzzle), ("goblin", CatchGoblin), ("quest", HandInQuest), ("find", LeaveFind),
        ("look", ChangeLook), ("turning back", TurnBack), ("tower", WinInTower), ("labyrinth", WinInLabyrinth), ("rift", WinInRift),
    ];

    /// <summary>Its reward is another one here.</summary>
    public const int Quest = 18;

    /// <summary>Ids of items.</summary>
    private const int Ballast = 24, Find = 41;

    private static ServerConsole console = null!;
    private static Belongings belongings = null!;

    private static GameplayManager Hub => ST.GameplayManager;

    private static ShopTreasureChestHistory History => ST.SaveManager.playerAccountData.shopData.treasureChestHistory;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    /// <summary>
    /// With a number behind the folder he is killed so many times, for those who want to know more than the test does; a second number says
    /// after how many seconds at most (7). With "steps" he is killed after each step of each deed, or of those that are named behind it. With "monkey"
    /// and a number of minutes the <see cref="Monkey"/> plays instead.
    /// </summary>
    public static int Main(string[] arguments)
    {
        string folder = arguments[0];
        if (arguments is [_, "monkey", var minutes, .. var seed])
            return Monkey.Play(
                folder, double.Parse(minutes, CultureInfo.InvariantCulture), seed is [var given] ? int.Parse(given, CultureInfo.InvariantCulture) : 1);
        if (arguments is [_, "steps", .. var wanted])
            return KilledGame.AllSteps(folder, wanted.Length > 0 ? wanted : deeds.Select(static deed => deed.Name));
        string? first = arguments is [_, "begins", var deedToBeginWith] ? deedToBeginWith : null;
        if (first is null && arguments.Length > 1)
            return KilledGame.Series(
                folder, int.Parse(arguments[1], CultureInfo.InvariantCulture),
                arguments.Length > 2 ? int.Parse(arguments[2], CultureInfo.InvariantCulture) : 7);
        Log.Written += (level, text) => Console.WriteLine(level == LogLevel.Error ? $"Error {text}" : text);
        var server = GameSession.StartServer(folder);
        using var player = new Player(folder, server);
        console = new(server.Result);
        string born = Path.Combine(folder, "born");
        Player.SignIn();
        belongings = new(folder, server.Result);
        if (File.Exists(born))
            Player.GoOn();
        else
        {
            Player.BeginAt(18, 50);
            ST.CurrencyManager.SetAmount(Belongings.Key, Belongings.Keys, true);
            ST.CurrencyManager.SetAmount(Belongings.Given, Belongings.Fortune, true);
            ST.CurrencyManager.SetAmount(CurrencyType.Gem, Belongings.Fortune, true);
            ST.SaveManager.playerAccountData.outfitData.hairColorIndex = 0;
            Player.Wait(5);
            File.WriteAllText(born, "");
        }
        DropBallast();
        SaveManager.options.confirmationOnGemSpend = false;
        var chests = GameProgressConfig.ShopSettings.ShopTreasureChest.itemChests;
        chests[ShopTreasureChestType.Epic] = chests[ShopTreasureChestType.Epic] with { upgradeChance = 1 };
        Hub.player.immunity.Set("victim", true);
        belongings.Check();
        Console.WriteLine($"Found {Progress.GetStatistics(Statistics.ItemForged)}");
        SceneObject.Create("Earner").Add<Earner>().Object.SurvivesSceneLoads = true;
        while (true)
        {
            // Whatever the start or the last deed has opened.
            foreach (var window in Scene.FindAll<Game.Window>())
                window.Close();
            ST.TutorialManager.ForceFinishActiveTutorialSequence();
            Player.Wait(1);
            Belongings.CheckRewards();
            var (name, deed) = first is null ? deeds[random.Next(deeds.Length)] : Array.Find(deeds, deed => deed.Name == first);
            first = null;
            Console.WriteLine($"Begins {name}");
            try
            {
                deed();
                Console.WriteLine($"Did {name}");
            }
            catch (Exception e) when (e is TimeoutException or InvalidOperationException)
            {
                Console.WriteLine($"Gave up {name}: {e.Message}");
                // Out of the mode in which he is stuck.
                Hub.TurnBack();
                Player.Wait(5);
            }
            Player.Wait(random.NextDouble() * 2);
        }
    }

    /// <summary>Something counts from now on, and what he gets for it comes later: half of the games that get here end within a second and a half.</summary>
    internal static void Step(string name)
    {
        Belongings.ExpectRewards();
        Console.WriteLine($"Step {name}");
    }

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
        Step("payment");
        Player.Until("the store is content", static () => Scene.FindFirst<TestPurchaseWindow>() is null, 5);
        Player.Wait(0.5);
    }

    /// <summary>One alone rises to a better kind.</summary>
    private static void OpenShopChests(bool isOne)
    {
        ST.UIManager.RedirectToShopTab(ShopTabType.Treasures);
        ShopItemContainerTreasureChest? chest = null;
        Player.Until(
            "the shelf is there",
            () => (chest = Scene.FindAll<ShopItemContainerTreasureChest>().Find(static known => known.assignedChestType == ShopTreasureChestType.Epic))
                is not null,
            10);
        Player.Wait(1);
        // One may still wait from the last game.
        if (Scene.FindFirst<ShopTreasureChestInterface>() is null)
        {
            if (isOne)
            {
                ST.CurrencyManager.RemoveAmount(Belongings.Key, 1);
                chest!.RewardChest(1, false);
            }
            else
            {
                TestInput.ScrollTo(chest!.buttonPayWithKey.Object);
                TestInput.Click(chest.buttonPayWithKey.Object);
            }
        }
        Player.Until("the chest is there", () => Scene.FindFirst<ShopTreasureChestInterface>() is not null, 10);
        Step("chest");
        string? kind = null;
        Player.Until("the chest is open", () =>
        {
            if (Scene.FindFirst<ShopTreasureChestInterface>() is not { } open || History.closed is not { } closed)
                return History.closed is null;
            if (kind != open.title.Text && kind is not null)
                Step("risen chest");
            kind = open.title.Text;
            var expected = closed.risenTo == ShopTreasureChestType.None ? closed.type : closed.risenTo;
            Belongings.Compare("kind of chest", ST.Text($"chest_{expected.ToString().ToLowerInvariant()}"), kind);
            if (Time.Frame % 10 == 0)
                open.ProcessTap();
            return false;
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

    private static void CatchGoblin()
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.LootGoblin]);
        Player.Until("it can come", () => loading.IsCompleted);
        ST.EnemyManager.InstantiateEnemy(
            EnemyType.LootGoblin, Hub.player.Transform.Position + 3 * System.Numerics.Vector3.UnitX, System.Numerics.Quaternion.Identity, null, 30,
            chanceToSpawnGoblin: false).Die();
        Step("goblin");
        Player.Wait(3);
    }

    /// <summary>The same one again and again, and he doesn't wait for its reward.</summary>
    private static void HandInQuest()
    {
        if (Hub.GetWorldLevel() != 1)
            Travel();
        var quest = ST.QuestManager.GetQuestById(Quest)!;
        Progress.questSaveData.completedQuestIds.Remove(Quest);
        Progress.questSaveData.activeQuests.RemoveAll(static known => known.id == Quest);
        quest.state = QuestState.ReadyToTurn;
        if (ST.QuestManager.GetExistingQuestNpc(Quest)?.holdingQuest is { } offered)
            ST.QuestManager.RemoveQuestNpcForQuest(offered);
        Progress.questSaveData.activeQuests.Add(quest);
        var place = ST.QuestManager.GetQuestEndPosition(Quest);
        Player.Until("it is handed in", () =>
        {
            Hub.player.rb.Position = place + System.Numerics.Vector3.UnitY;
            return ST.QuestManager.IsQuestCompleted(Quest);
        }, 10);
        Hub.player.rb.Position = place + new System.Numerics.Vector3(-14, 1, 0);
        Player.Wait(3);
    }

    /// <summary>It can't be picked up yet, like the first one during its lesson; the bag is full, and he goes away.</summary>
    private static void LeaveFind()
    {
        var bag = Hub.player.inventory;
        while (!bag.IsInventoryFull())
            bag.AddItemToInventory(Ballast, ItemRank.Basic, 1, ItemRefinementQuality.Poor, alsoEquip: false);
        var find = Hub.SpawnItem(Find, Hub.player.Transform.Position, ItemRank.Rare);
        (find.why, find.cantBeLooted) = ("quests", true);
        Step("find");
        Player.Wait(random.NextDouble() * 2);
        Travel();
        DropBallast();
    }

    private static void DropBallast()
    {
        foreach (var item in Hub.player.inventory.GetInventory().Where(static item => item.itemId == Ballast).ToArray())
            Hub.player.inventory.RemoveItem(item);
    }

    /// <summary>He closes the editor by "Done"; only then the ticket is used up.</summary>
    private static void ChangeLook()
    {
        var outfit = ST.SaveManager.playerAccountData.outfitData;
        var ticket = new QVInventory.QVConsumableItemData(ConsumableItemType.Customization, 0);
        Progress.ProgressStatistics(Belongings.Tickets, 1);
        Hub.player.inventory.AddConsumableItemToInventory(ticket);
        Hub.StartCustomization(ticket);
        Player.Until("the editor is open", () => Player.CanClick("DoneButton"), 20);
        outfit.hairColorIndex = (outfit.hairColorIndex + 1) % Belongings.HairColors;
        Step("new look");
        Player.Wait(1);
        Progress.ProgressStatistics(Belongings.Tickets, -1);
        Progress.ProgressStatistics(Belongings.Looks, 1);
        Hub.EndCustomization();
        Step("ticket");
        ComeHome();
    }

    private static void Travel()
    {
        int world = Hub.GetWorldLevel() == 1 ? 2 : 1;
        Hub.player.Teleport(ST.QuestManager.GetQuestStartPosition(world == 1 ? 18 : 38), worldIndex: world);
        Arrive(() => Hub.GetWorldLevel() == world);
    }

    /// <summary>Who waits there with a quest is told to wait.</summary>
    private static void Arrive(Func<bool> isThere) => Player.Until("he has arrived", () =>
    {
        if (Time.Frame % 20 == 0 && Player.CanClick("declineButton"))
            TestInput.Click("declineButton");
        return isThere() && Hub.player.CanOperate;
    }, 20);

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

    /// <summary>Five times a day; then the guild declines.</summary>
    private static void GiveToGuild()
    {
        var guild = Hub.guildController;
        if (!guild.IsPlayerInGuild())
        {
            guild.Found("Victims", "VIC", "", 0, 0, IngameLanguage.English);
            Step("founding");
        }
        Player.Until("there is a guild", guild.IsPlayerInGuild, 10);
        belongings.ReadGifts();
        Player.Wait(0.1);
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
                Progress.ProgressStatistics(Statistics.ItemForged, 1);
                Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"Earned {Progress.GetStatistics(Statistics.ItemForged)} {Time.Now}"));
            }
            // Disk and server take the time that they take: he may not live faster than they.
            if (Time.RealNow - began - clock.Elapsed.TotalSeconds is > 0 and var ahead)
                Thread.Sleep(TimeSpan.FromSeconds(ahead));
        }
    }
}
