using System.Diagnostics;
using System.Globalization;
using Server;

namespace Desktop.Tests;

/// <summary>
/// A simulated player in a separate process, which <see cref="KilledGame"/> kills at random moments. The player earns points all the time and performs
/// random actions that could go wrong then: collects letters, pays, opens chests, travels, enters game modes and earns rewards that are given later. At each
/// start, the process prints what is missing.
/// </summary>
internal static partial class Victim
{
    private static readonly Random random = new();

    private static readonly (string Name, Action Do)[] actions =
    [
        ("letter", EmptyLetter), ("payment", Pay), ("shop chests", () => OpenShopChests(isOne: false)), ("risen chest", () => OpenShopChests(isOne: true)),
        ("world chest", OpenWorldChest), ("journey", Travel), ("mode", EnterMode),
        ("contribution", ContributeToGuild), ("ball", ScoreGoal), ("puzzle", SolvePuzzle), ("goblin", CatchGoblin), ("quest", HandInQuest),
        ("found item", LeaveFoundItem),
        ("look", ChangeLook), ("turning back", TurnBack), ("tower", WinInTower), ("labyrinth", WinInLabyrinth), ("rift", WinInRift),
    ];

    /// <summary>Quest that the player completes again and again. Its reward is changed for this test.</summary>
    public const int Quest = 18;

    /// <summary>Id of the item that fills the bag, and of the one that the player finds when the bag is full.</summary>
    private const int FillerItem = 24, FoundItem = 41;

    private static ServerConsole console = null!;
    private static Belongings belongings = null!;

    private static GameplayManager Hub => ST.GameplayManager;

    private static ShopTreasureChestHistory History => ST.SaveManager.playerAccountData.shopData.treasureChestHistory;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    /// <summary>
    /// Plays in a folder until the process is killed. Further arguments select another mode:
    /// <list type="bullet">
    /// <item>A number kills the game that many times. The test does so only five times. A second number limits the seconds of each game (default: 7).</item>
    /// <item>"steps" kills the game after each step of each action, or only of the actions that are listed after it.</item>
    /// <item>"monkey" and a number of minutes lets the <see cref="Monkey"/> play.</item>
    /// <item>"shaders" instead of the folder compiles all shaders (see <see cref="ShaderTests"/>).</item>
    /// </list>
    /// </summary>
    public static int Main(string[] arguments)
    {
        if (arguments is ["shaders", .. var features])
            return ShaderTests.CompileAll(features);
        string folder = arguments[0];
        if (arguments is [_, "monkey", var minutes, .. var seed])
            return Monkey.Play(
                folder, double.Parse(minutes, CultureInfo.InvariantCulture), seed is [var given] ? int.Parse(given, CultureInfo.InvariantCulture) : 1);
        if (arguments is [_, "steps", .. var steps])
            return KilledGame.KillAfterEachStep(folder, steps.Length > 0 ? steps : actions.Select(static action => action.Name));
        string? first = arguments is [_, "begins", var actionToStartWith] ? actionToStartWith : null;
        if (first is null && arguments.Length > 1)
            return KilledGame.KillRepeatedly(
                folder, int.Parse(arguments[1], CultureInfo.InvariantCulture),
                arguments.Length > 2 ? int.Parse(arguments[2], CultureInfo.InvariantCulture) : 7);
        Log.Written += (level, text) => Console.WriteLine(level == LogLevel.Error ? $"Error {text}" : text);
        var server = GameSession.StartServer(folder);
        using var player = new Player(folder, server);
        console = new(server.Result);
        string startedBefore = Path.Combine(folder, "started");
        Player.SignIn();
        belongings = new(folder, server.Result);
        if (File.Exists(startedBefore))
            Player.ContinueGame();
        else
        {
            Player.StartAtQuest(18, 50);
            ST.CurrencyManager.SetAmount(Belongings.KeyCurrency, Belongings.Keys, triggerEvent: true);
            ST.CurrencyManager.SetAmount(Belongings.ContributedCurrency, Belongings.InitialAmount, triggerEvent: true);
            ST.CurrencyManager.SetAmount(CurrencyType.Gem, Belongings.InitialAmount, triggerEvent: true);
            ST.SaveManager.playerAccountData.outfitData.hairColorIndex = 0;
            Player.Wait(5);
            File.WriteAllText(startedBefore, "");
        }
        RemoveFillerItems();
        SaveManager.options.confirmationOnGemSpend = false;
        var chests = GameProgressConfig.ShopSettings.ShopTreasureChest.itemChests;
        chests[ShopTreasureChestType.Epic] = chests[ShopTreasureChestType.Epic] with { upgradeChance = 1 };
        Hub.player.immunity.Set("victim", true);
        belongings.Check();
        Console.WriteLine($"Found {Progress.GetStatistics(Statistics.ItemForged)}");
        SceneObject.Create("Earner").Add<Earner>().Object.SurvivesSceneLoads = true;
        while (true)
        {
            // Close everything that the start or the last action has opened.
            foreach (var window in Scene.FindAll<Game.Window>())
                window.Close();
            ST.TutorialManager.ForceFinishActiveTutorialSequence();
            Player.Wait(1);
            Belongings.CheckRewards();
            var (name, action) = first is null ? actions[random.Next(actions.Length)] : Array.Find(actions, action => action.Name == first);
            first = null;
            Console.WriteLine($"Begins {name}");
            try
            {
                action();
                Console.WriteLine($"Did {name}");
            }
            catch (Exception e) when (e is TimeoutException or InvalidOperationException)
            {
                Console.WriteLine($"Gave up {name}: {e.Message}");
                // The hero may be stuck in a game mode.
                Hub.TurnBack();
                Player.Wait(5);
            }
            Player.Wait(random.NextDouble() * 2);
        }
    }

    /// <summary>
    /// Reports a moment after which a killed game could lose something, such as a payment or a victory. Call this in the same frame.
    /// <see cref="KilledGame"/> kills half of the games that get here within 1.5 seconds.
    /// </summary>
    internal static void Step(string name)
    {
        Belongings.ExpectRewards();
        Console.WriteLine($"Step {name}");
    }

    private static void EmptyLetter()
    {
        string letter = Path.GetTempFileName();
        File.WriteAllText(letter, $$"""{ "title": "{{Belongings.Letter}}", "currencies": { "{{Belongings.LetterCurrency}}": 1 } }""");
        var sent = console.Execute($"mail {OutsideServices.Current.Accounts.PlayerId} {letter}");
        Player.WaitUntil("the letter is sent", () => sent.IsCompleted);
        File.Delete(letter);
        ST.UIManager.OpenMailbox();
        MailListItemUI? row = null;
        Player.WaitUntil(
            "the letter has arrived", () => (row = Scene.FindAll<MailListItemUI>().FirstOrDefault(static row => row.mail?.Loot is not null)) is not null, 10);
        TestInput.ScrollTo(row!.Object);
        Player.Wait(1);
        TestInput.Click(row.selfButton.Object);
        Player.Click("ClaimButton");
    }

    private static void Pay()
    {
        ZavikIAPManager.PerformPurchase(Belongings.Product, result: null);
        Player.Wait(0.5);
        TestInput.Click(Scene.FindFirst<TestPurchaseWindow>()!.buy.Object);
        Step("payment");
        Player.WaitUntil("the purchase window is closed", static () => Scene.FindFirst<TestPurchaseWindow>() is null, 5);
        Player.Wait(0.5);
    }

    /// <summary>Opens chests from the shop. A single chest is upgraded to a better type first.</summary>
    private static void OpenShopChests(bool isOne)
    {
        ST.UIManager.RedirectToShopTab(ShopTabType.Treasures);
        ShopItemContainerTreasureChest? chest = null;
        Player.WaitUntil(
            "the shop shows the chests",
            () => (chest = Scene.FindAll<ShopItemContainerTreasureChest>().Find(static container => container.assignedChestType == ShopTreasureChestType.Epic))
                is not null,
            10);
        Player.Wait(1);
        // The window may already show chests that weren't opened in the last game.
        if (Scene.FindFirst<ShopTreasureChestInterface>() is null)
        {
            if (isOne)
            {
                ST.CurrencyManager.RemoveAmount(Belongings.KeyCurrency, 1);
                chest!.RewardChest(1, countTowardsReset: false);
            }
            else
            {
                TestInput.ScrollTo(chest!.buttonPayWithKey.Object);
                TestInput.Click(chest.buttonPayWithKey.Object);
            }
        }
        Player.WaitUntil("the chest window is open", () => Scene.FindFirst<ShopTreasureChestInterface>() is not null, 10);
        Step("chest");
        string? kind = null;
        Player.WaitUntil("the chest is open", () =>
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
        Player.WaitUntil("the chest is open", () => chest.pickedUp, 5);
        Player.Wait(3);
    }

    private static void CatchGoblin()
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.LootGoblin]);
        Player.WaitUntil("the goblin has loaded", () => loading.IsCompleted);
        ST.EnemyManager.InstantiateEnemy(
            EnemyType.LootGoblin, Hub.player.Transform.Position + 3 * System.Numerics.Vector3.UnitX, System.Numerics.Quaternion.Identity, parent: null, 30,
            chanceToSpawnGoblin: false).Die();
        Step("goblin");
        Player.Wait(3);
    }

    /// <summary>Completes the same quest each time, then moves the hero away before he can pick up the reward.</summary>
    private static void HandInQuest()
    {
        if (Hub.GetWorldLevel() != 1)
            Travel();
        var quest = ST.QuestManager.GetQuestById(Quest)!;
        Progress.questSaveData.completedQuestIds.Remove(Quest);
        Progress.questSaveData.activeQuests.RemoveAll(static quest => quest.id == Quest);
        quest.state = QuestState.ReadyToTurn;
        if (ST.QuestManager.GetExistingQuestNpc(Quest)?.holdingQuest is { } offer)
            ST.QuestManager.RemoveQuestNpcForQuest(offer);
        Progress.questSaveData.activeQuests.Add(quest);
        var position = ST.QuestManager.GetQuestEndPosition(Quest);
        Player.WaitUntil("the quest is completed", () =>
        {
            Hub.player.rb.Position = position + System.Numerics.Vector3.UnitY;
            return ST.QuestManager.IsQuestCompleted(Quest);
        }, 10);
        Hub.player.rb.Position = position + new System.Numerics.Vector3(-14, 1, 0);
        Player.Wait(3);
    }

    /// <summary>
    /// Travels away from an item that the hero can't pick up, because his bag is full and the item is locked. The first item in the game is also locked, until
    /// its tutorial is over.
    /// </summary>
    private static void LeaveFoundItem()
    {
        var bag = Hub.player.inventory;
        while (!bag.IsInventoryFull())
            bag.AddItemToInventory(FillerItem, ItemRank.Basic, 1, ItemRefinementQuality.Poor, alsoEquip: false);
        var item = Hub.SpawnItem(FoundItem, Hub.player.Transform.Position, ItemRank.Rare);
        item.why = "quests";
        item.cantBeLooted = true;
        Step("found item");
        Player.Wait(random.NextDouble() * 2);
        Travel();
        RemoveFillerItems();
    }

    private static void RemoveFillerItems()
    {
        foreach (var item in Hub.player.inventory.GetInventory().Where(static item => item.itemId == FillerItem).ToArray())
            Hub.player.inventory.RemoveItem(item);
    }

    /// <summary>Changes the hero's look with a ticket, which is used up when the player has finished.</summary>
    private static void ChangeLook()
    {
        var outfit = ST.SaveManager.playerAccountData.outfitData;
        var ticket = new QVInventory.QVConsumableItemData(ConsumableItemType.Customization, 0);
        Progress.ProgressStatistics(Belongings.Tickets, 1);
        Hub.player.inventory.AddConsumableItemToInventory(ticket);
        Hub.StartCustomization(ticket);
        Player.WaitUntil("the editor is open", () => Player.CanClick("DoneButton"), 20);
        outfit.hairColorIndex = (outfit.hairColorIndex + 1) % Belongings.HairColors;
        Step("new look");
        Player.Wait(1);
        Progress.ProgressStatistics(Belongings.Tickets, -1);
        Progress.ProgressStatistics(Belongings.LookChanges, 1);
        Hub.EndCustomization();
        Step("ticket");
        WaitForOpenWorld();
    }

    private static void Travel()
    {
        int world = Hub.GetWorldLevel() == 1 ? 2 : 1;
        Hub.player.Teleport(ST.QuestManager.GetQuestStartPosition(world == 1 ? 18 : 38), worldIndex: world);
        WaitForArrival(() => Hub.GetWorldLevel() == world);
    }

    /// <summary>Waits until the hero has arrived. Declines quests that are offered there.</summary>
    private static void WaitForArrival(Func<bool> isThere) => Player.WaitUntil("the hero has arrived", () =>
    {
        if (Time.Frame % 20 == 0 && Player.CanClick("declineButton"))
            TestInput.Click("declineButton");
        return isThere() && Hub.player.CanOperate;
    }, 20);

    private static void ScoreGoal()
    {
        var toy = Templates.Get("BallToy")!.Instantiate(Hub.player.Transform.Position).GetInChildren<BallSystem>()!;
        toy.uniqueID = Belongings.NewRewardId();
        toy.rewards = new() { [Belongings.RewardCurrency] = 1 };
        Player.Wait(1);
        toy.Reward();
        Step("goal");
        Player.Wait(2);
    }

    /// <summary>Solves the same puzzle each time, but with a new id. Half of the time, the hero doesn't open its chest.</summary>
    private static void SolvePuzzle()
    {
        var puzzle = Scene.FindAll<WorldPuzzleController>()[0];
        puzzle.puzzleId = Belongings.NewRewardId();
        puzzle.puzzleState = PuzzleState.Unlocked;
        puzzle.rewards = new() { [Belongings.RewardCurrency] = 1 };
        puzzle.SetState(PuzzleState.Completed, triggerSave: true);
        Step("puzzle");
        Player.Wait(3);
        if (random.Next(2) == 0)
            return;
        Hub.player.rb.Position = puzzle.treasureSpawnPoint.Position + System.Numerics.Vector3.UnitY;
        Player.Wait(3);
    }

    /// <summary>Contributes to the guild, which accepts this five times per day.</summary>
    private static void ContributeToGuild()
    {
        var guild = Hub.guildController;
        if (!guild.IsPlayerInGuild())
        {
            guild.FoundGuild("Victims", "VIC", "", 0, 0, IngameLanguage.English);
            Step("founding");
        }
        Player.WaitUntil("the guild exists", guild.IsPlayerInGuild, 10);
        belongings.ReadContributions();
        Player.Wait(0.1);
        ST.GameServerManager!.SendGuildContribution(Belongings.ContributedCurrency);
    }

    /// <summary>Earns a point every frame, so that the next start can determine how much time was lost.</summary>
    private sealed class Earner : Component
    {
        private readonly double began = Time.RealNow;
        private readonly Stopwatch clock = Stopwatch.StartNew();

        protected override void Frame()
        {
            // While the game is paused, it isn't saved automatically, so points earned then would be lost.
            if (Time.Step > 0)
            {
                Progress.ProgressStatistics(Statistics.ItemForged, 1);
                Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"Earned {Progress.GetStatistics(Statistics.ItemForged)} {Time.Now}"));
            }
            // Don't let the game run faster than real time, because the disk and the server can't keep up.
            if (Time.RealNow - began - clock.Elapsed.TotalSeconds is > 0 and var ahead)
                Thread.Sleep(TimeSpan.FromSeconds(ahead));
        }
    }
}
