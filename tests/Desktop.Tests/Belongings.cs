namespace Desktop.Tests;

/// <summary>
/// Checks at each start of the <see cref="Victim"/> that nothing has been lost or given twice. For most things, it compares what the player has done or paid
/// with what they have received for it. Letters, contributions and days with play money are listed in files next to the save.
/// </summary>
/// <remarks>
/// Other tests cover what the victim can't do or what takes only one step: tutorials in the first minutes (PlayTests), the last page of the story
/// (QuestTests), the daily raid (RaidTests of the server), equipped items that move to the stash (HeroTabTests), and a second voucher for a mount
/// (StablesTests).
/// </remarks>
internal sealed class Belongings
{
    public const string Letter = "For the victim";
    public const string Product = "tome_of_knowledge_1";

    // Except for gold, each of these currencies is used for only one purpose, so that its amount can be checked.
    public const CurrencyType BoughtCurrency = CurrencyType.TomeOfKnowledge, LetterCurrency = CurrencyType.CelestialKoi, ChestCurrency = CurrencyType.BeachBall,
        RewardCurrency = CurrencyType.Pumpkin, KeyCurrency = CurrencyType.EpicTreasureKey, ContributedCurrency = CurrencyType.Gold,
        GuildCurrency = CurrencyType.ClanBond;

    /// <summary>Number of keys, and amount of gems and of <see cref="ContributedCurrency"/>, that the player has at the beginning.</summary>
    public const int Keys = 100_000, InitialAmount = 100_000_000;

    /// <summary>Number of hair colors that the victim uses in turn.</summary>
    public const int HairColors = 8;

    /// <summary>Amount of <see cref="GuildCurrency"/> that the player gets for one contribution.</summary>
    private const int BondsPerContribution = 15;

    private const string IdPrefix = "victim";

    /// <summary>Statistics that this test uses to count customization tickets, changes of the hero's look, and boosts. Nothing else changes them.</summary>
    public const Statistics Tickets = Statistics.ItemAugmentedUp, LookChanges = Statistics.ItemAugmentedDown, Boosts = Statistics.ItemRefined;

    /// <summary>Statistic that this test uses to count the rewards that the player has earned, but not picked up yet.</summary>
    private const Statistics PendingLoot = Statistics.JewelCarvings;

    private readonly string folder;
    private readonly Server.GameServer server;

    public Belongings(string folder, Server.GameServer server)
    {
        this.folder = folder;
        this.server = server;
        var hub = ST.GameplayManager;
        hub.bossTowerController.OnBossTowerComplete += static () => Victim.Step("victory in the tower");
        hub.labyrinthController.OnLabyrinthCompleted += static () => Victim.Step("victory in the labyrinth");
        hub.eternalRiftController.OnEternalRiftComplete += static _ => Victim.Step("victory in the rift");
        ST.QuestManager.GetSpecificRewardsForQuestId(Victim.Quest)!.currencyRewards[RewardCurrency] = 1;
        ST.QuestManager.OnQuestComplete += static quest =>
        {
            if (quest.id != Victim.Quest)
                return;
            ST.SaveManager.playerWorldData.mapToyStates[NewRewardId()] = true;
            Victim.Step("quest");
        };
        hub.OnItemLoot += OnLootCollected;
        hub.OnCurrencyLoot += OnLootCollected;
        // Add one ChestCurrency to the loot of every chest in the open world.
        hub.OnTreasureChestOpened += _ => hub.SpawnCurrency(ChestCurrency, 1, hub.player.Transform.Position, exactPos: true);
    }

    /// <summary>Returns a new id for something that rewards the player once, with one <see cref="RewardCurrency"/>.</summary>
    public static string NewRewardId() => IdPrefix + Guid.NewGuid().ToString("N");

    private static PlayerAccountData Account => ST.SaveManager.playerAccountData;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static int UncollectedLoot => ItemDropController.UncollectedLoot.Concat(ST.GameplayManager.Owed).Count(static loot => loot.why is not null);

    /// <summary>Counts the loot that the player has just earned. Call this in the same frame.</summary>
    public static void ExpectRewards() => Progress.ProgressStatistics(PendingLoot, Math.Max(0, UncollectedLoot - Progress.GetStatistics(PendingLoot)));

    public static void CheckRewards() => Compare("uncollected rewards", Progress.GetStatistics(PendingLoot), UncollectedLoot);

    private static void OnLootCollected(ItemDropController loot)
    {
        Progress.ProgressStatistics(PendingLoot, loot.why is null ? 0 : -1);
        // Loot can also contain currencies that the checks compare with what the player has done or paid. Remove these again.
        if (loot.dropType == ItemDropType.Currency && loot.currencyType.Value is KeyCurrency or BoughtCurrency)
            ST.CurrencyManager.RemoveAmount(loot.currencyType, loot.currencyAmount);
    }

    public void Check()
    {
        CheckRewards();
        Compare("first items", 8, Progress.inventoryData.Select(static item => item.itemId.Value).Distinct().Count(static id => id is 6 or (>= 36 and <= 42)));
        Compare("bosses", Progress.GetStatistics(Statistics.BossesKilled),
            Progress.GetStatistics(Statistics.TowerCompleted) + Progress.labyrinthData.completedLevels.Values.Sum());
        int runs = Progress.GetStatistics(Statistics.RiftsCompleted) + (Progress.eternalRiftData.lastSavedSession is null ? 0 : 1);
        // The number of used entries is reset at midnight, so it can be lower.
        Compare("runs in the rift", Math.Max(runs, Progress.GetUsedLimit(LimitedUseageContent.EternalRift)), runs);
        Compare("tickets", Progress.GetStatistics(Tickets),
            Progress.consumableInventoryData.Count(static item => item.consumableType == ConsumableItemType.Customization));
        Compare("looks", Progress.GetStatistics(LookChanges) % HairColors, Account.outfitData.hairColorIndex);

        Player.WaitUntil("the store is ready", () => ZavikIAPManager.IsInitialized);
        Player.Wait(1);
        string player = Protocol.OutsideServices.Current.Accounts.PlayerId!;
        var purse = server.Queue.Ask(() => server.Purses.Of(player)).GetAwaiter().GetResult();
        Compare("payments", purse.Spent / ZavikIAPManager.GetProduct(Product)!.LocalizedPrice, Owned(BoughtCurrency));
        Compare("days of play money", Remember(folder, "days", purse.Days.Select(static day => $"{day:O}")), purse.Days.Count);

        List<Protocol.InboxMessageData>? letters = null;
        ST.GameServerManager!.OnInboxMenu += Read;
        ST.GameServerManager.SendInboxMenuPacket();
        Player.WaitUntil("the letters have arrived", () => letters is not null);
        ST.GameServerManager.OnInboxMenu -= Read;
        int sent = Remember(folder, "sent", letters!.Select(static letter => letter.Id));
        Compare("letters", sent, Owned(LetterCurrency) + letters!.Count(static letter => letter.Loot is not null));

        var history = Account.shopData.treasureChestHistory;
        Compare("keys", Keys - Owned(KeyCurrency), history.GetTotalChestsOpened(ShopTreasureChestType.Epic) + (history.closed?.amount ?? 0));

        Compare("world chests", Progress.GetStatistics(Statistics.WorldTreasuresOpened), Owned(ChestCurrency) + OnGround(ChestCurrency));

        var world = ST.SaveManager.playerWorldData;
        int won = world.mapToyStates.Keys.Concat(world.worldPuzzleStates.Keys).Count(static id => id.StartsWith(IdPrefix, StringComparison.Ordinal));
        Compare("rewards", won, Owned(RewardCurrency) + OnGround(RewardCurrency));

        bool isInGuild = ST.GameplayManager.guildController.IsPlayerInGuild();
        Compare("price of guild and boosts",
            (isInGuild ? GameProgressConfig.GuildSettings.guildCreationCost : 0)
                + Progress.GetStatistics(Boosts) * BossTowerController.BossTowerFeatureSettings.extraBossTowerSpeedBoostCost,
            Account.currencyTrack.GetValueOrDefault(CurrencyType.Gem)?.spent ?? 0);
        if (isInGuild)
            Compare("guild bonds", BondsPerContribution * ReadContributions(), Owned(GuildCurrency));

        void Read(Protocol.InboxMenuData menu) => letters = menu.Messages.FindAll(static letter => letter.Title == Letter);
    }

    /// <summary>
    /// Returns the number of contributions that the server has counted on all days. The game receives the same message, and pays for contributions that it
    /// didn't know of.
    /// </summary>
    public int ReadContributions()
    {
        Protocol.GuildContributionsData? today = null;
        ST.GameServerManager!.OnViewGuildContribution += Read;
        ST.GameServerManager.SendViewGuildContribution();
        Player.WaitUntil("the contributions have arrived", () => today is not null);
        ST.GameServerManager.OnViewGuildContribution -= Read;
        uint count = today!.Contributions.Find(static offer => offer.ContributionCurrency == ContributedCurrency)!.PlayerContributionCount;
        return Remember(folder, "given", Enumerable.Range(1, (int)count).Select(number => $"{today.ContributionPeriod} {number}"));

        void Read(Protocol.GuildContributionsData data) => today = data;
    }

    private static long Owned(CurrencyType currency) => ST.CurrencyManager.GetAmount(currency);

    private static long OnGround(CurrencyType currency) =>
        Scene.FindAll<ItemDropController>().Where(drop => drop.currencyType == currency).Sum(static drop => (long)drop.currencyAmount);

    public static void Compare<T>(string what, T expected, T found)
    {
        if (!Equals(expected, found))
            Console.WriteLine($"Wrong {what}: {expected} expected, {found} found");
    }

    /// <summary>Adds new ids to a list in a file. Returns the number of ids in the list.</summary>
    private static int Remember(string folder, string list, IEnumerable<string> ids)
    {
        string path = Path.Combine(folder, list);
        var lines = File.Exists(path) ? File.ReadAllLines(path).ToHashSet() : [];
        var added = ids.Where(lines.Add).ToList();
        File.AppendAllLines(path, added);
        return lines.Count;
    }
}
