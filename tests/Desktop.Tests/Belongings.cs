namespace Desktop.Tests;

/// <summary>
/// What the victim must own if nothing was lost and nothing came twice. Two lists beside his save remember, whatever becomes of the game,
/// which letters came and on which dates he got play money. For the rest two things must agree: what he has done or paid, and what he got for it.
/// </summary>
/// <remarks>
/// Others see to what he can't do, or what is done in one step: lessons of the first minutes (PlayTests), the story's last page (QuestTests), a raid's day
/// (the server's RaidTests), a worn item that moves to the stash (HeroTabTests), the second voucher of a mount (StablesTests).
/// </remarks>
internal sealed class Belongings
{
    public const string Letter = "For the victim";
    public const string Product = "tome_of_knowledge_1";
    public const CurrencyType Paid = CurrencyType.TomeOfKnowledge, Sent = CurrencyType.CelestialKoi, InChests = CurrencyType.BeachBall,
        Won = CurrencyType.Pumpkin, Key = CurrencyType.EpicTreasureKey, Given = CurrencyType.Gold, Thanks = CurrencyType.ClanBond;

    /// <summary>He was given so many.</summary>
    public const int Keys = 100_000, Fortune = 100_000_000;

    /// <summary>He goes through so many.</summary>
    public const int HairColors = 8;

    /// <summary>What the guild gives for one contribution of that kind.</summary>
    private const int Bonds = 15;

    private const string Deed = "victim";

    /// <summary>Counters of his save that nothing else moves.</summary>
    public const Statistics Tickets = Statistics.ItemAugmentedUp, Looks = Statistics.ItemAugmentedDown, Boosts = Statistics.ItemRefined;

    /// <summary>Pieces of rewards that he has won, and that have not come to him yet.</summary>
    private const Statistics Due = Statistics.JewelCarvings;

    private readonly string folder;
    private readonly Server.GameServer server;

    public Belongings(string folder, Server.GameServer server)
    {
        (this.folder, this.server) = (folder, server);
        var hub = ST.GameplayManager;
        hub.bossTowerController.OnBossTowerComplete += static () => Victim.Step("victory in the tower");
        hub.labyrinthController.OnLabyrinthCompleted += static () => Victim.Step("victory in the labyrinth");
        hub.eternalRiftController.OnEternalRiftComplete += static _ => Victim.Step("victory in the rift");
        ST.QuestManager.GetSpecificRewardsForQuestId(Victim.Quest)!.currencyRewards[Won] = 1;
        ST.QuestManager.OnQuestComplete += static quest =>
        {
            if (quest.id != Victim.Quest)
                return;
            ST.SaveManager.playerWorldData.mapToyStates[NewDeed()] = true;
            Victim.Step("quest");
        };
        hub.OnItemLoot += Take;
        hub.OnCurrencyLoot += Take;
        // Every chest of the world holds one.
        hub.OnTreasureChestOpened += _ => hub.SpawnCurrency(InChests, 1, hub.player.Transform.Position, exactPos: true);
    }

    /// <summary>A name for something that is won once and pays one <see cref="Won"/>.</summary>
    public static string NewDeed() => Deed + Guid.NewGuid().ToString("N");

    private static PlayerAccountData Account => ST.SaveManager.playerAccountData;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static int Rewards => ItemDropController.Lying.Concat(ST.GameplayManager.Owed).Count(static loot => loot.why is not null);

    /// <summary>To be called in the frame of the deed.</summary>
    public static void ExpectRewards() => Progress.ProgressStatistics(Due, Math.Max(0, Rewards - Progress.GetStatistics(Due)));

    public static void CheckRewards() => Compare("rewards on their way", Progress.GetStatistics(Due), Rewards);

    private static void Take(ItemDropController loot)
    {
        Progress.ProgressStatistics(Due, loot.why is null ? 0 : -1);
        // What he finds of these would blur the count.
        if (loot.dropType == ItemDropType.Currency && loot.currencyType.Value is Key or Paid)
            ST.CurrencyManager.RemoveAmount(loot.currencyType, loot.currencyAmount);
    }

    public void Check()
    {
        CheckRewards();
        Compare("first items", 8, Progress.inventoryData.Select(static item => item.itemId.Value).Distinct().Count(static id => id is 6 or (>= 36 and <= 42)));
        Compare("bosses", Progress.GetStatistics(Statistics.BossesKilled),
            Progress.GetStatistics(Statistics.TowerCompleted) + Progress.labyrinthData.completedLevels.Values.Sum());
        int runs = Progress.GetStatistics(Statistics.RiftsCompleted) + (Progress.eternalRiftData.lastSavedSession is null ? 0 : 1);
        // At midnight the entries come back.
        Compare("runs in the rift", Math.Max(runs, Progress.GetUsedLimit(LimitedUseageContent.EternalRift)), runs);
        Compare("tickets", Progress.GetStatistics(Tickets),
            Progress.consumableInventoryData.Count(static item => item.consumableType == ConsumableItemType.Customization));
        Compare("looks", Progress.GetStatistics(Looks) % HairColors, Account.outfitData.hairColorIndex);

        Player.Until("the store is open", () => ZavikIAPManager.IsInitialized);
        Player.Wait(1);
        string player = Protocol.OutsideServices.Current.Accounts.PlayerId!;
        var purse = server.Queue.Ask(() => server.Purses.Of(player)).GetAwaiter().GetResult();
        Compare("payments", purse.Spent / ZavikIAPManager.GetProduct(Product)!.LocalizedPrice, Owned(Paid));
        Compare("days of play money", Remember(folder, "days", purse.Days.Select(static day => $"{day:O}")), purse.Days.Count);

        List<Protocol.InboxMessageData>? letters = null;
        ST.GameServerManager!.OnInboxMenu += Read;
        ST.GameServerManager.SendInboxMenuPacket();
        Player.Until("the letters are there", () => letters is not null);
        ST.GameServerManager.OnInboxMenu -= Read;
        int sent = Remember(folder, "sent", letters!.Select(static letter => letter.Id));
        Compare("letters", sent, Owned(Sent) + letters!.Count(static letter => letter.Loot is not null));

        var history = Account.shopData.treasureChestHistory;
        Compare("keys", Keys - Owned(Key), history.GetTotalChestsOpened(ShopTreasureChestType.Epic) + (history.closed?.amount ?? 0));

        Compare("world chests", Progress.GetStatistics(Statistics.WorldTreasuresOpened), Owned(InChests) + Lying(InChests));

        var world = ST.SaveManager.playerWorldData;
        int won = world.mapToyStates.Keys.Concat(world.worldPuzzleStates.Keys).Count(static id => id.StartsWith(Deed, StringComparison.Ordinal));
        Compare("rewards", won, Owned(Won) + Lying(Won));

        bool isInGuild = ST.GameplayManager.guildController.IsPlayerInGuild();
        Compare("price of guild and boosts",
            (isInGuild ? GameProgressConfig.GuildSettings.guildCreationCost : 0)
                + Progress.GetStatistics(Boosts) * BossTowerController.BossTowerFeatureSettings.extraBossTowerSpeedBoostCost,
            Account.currencyTrack.GetValueOrDefault(CurrencyType.Gem)?.spent ?? 0);
        if (isInGuild)
            Compare("gifts", Bonds * ReadGifts(), Owned(Thanks));

        void Read(Protocol.InboxMenuData menu) => letters = menu.Messages.FindAll(static letter => letter.Title == Letter);
    }

    /// <summary>All contributions that the server has ever counted. The game reads them too, and settles what it did not know of.</summary>
    public int ReadGifts()
    {
        Protocol.GuildContributionsData? today = null;
        ST.GameServerManager!.OnViewGuildContribution += Read;
        ST.GameServerManager.SendViewGuildContribution();
        Player.Until("the gifts are known", () => today is not null);
        ST.GameServerManager.OnViewGuildContribution -= Read;
        uint count = today!.Contributions.Find(static offer => offer.ContributionCurrency == Given)!.PlayerContributionCount;
        return Remember(folder, "given", Enumerable.Range(1, (int)count).Select(number => $"{today.ContributionPeriod} {number}"));

        void Read(Protocol.GuildContributionsData data) => today = data;
    }

    private static long Owned(CurrencyType currency) => ST.CurrencyManager.GetAmount(currency);

    private static long Lying(CurrencyType currency) =>
        Scene.FindAll<ItemDropController>().Where(drop => drop.currencyType == currency).Sum(static drop => (long)drop.currencyAmount);

    public static void Compare<T>(string what, T expected, T found)
    {
        if (!Equals(expected, found))
            Console.WriteLine($"Wrong {what}: {expected} expected, {found} found");
    }

    private static int Remember(string folder, string list, IEnumerable<string> ids)
    {
        string path = Path.Combine(folder, list);
        var known = File.Exists(path) ? File.ReadAllLines(path).ToHashSet() : [];
        var added = ids.Where(known.Add).ToList();
        File.AppendAllLines(path, added);
        return known.Count;
    }
}
