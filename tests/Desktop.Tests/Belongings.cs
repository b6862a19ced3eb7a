using System.Text.RegularExpressions;

namespace Desktop.Tests;

/// <summary>
/// What the victim must own if nothing was lost and nothing came twice. Two lists beside his save remember, whatever becomes of the game,
/// which letters came and what was paid.
/// </summary>
internal sealed partial class Belongings
{
    public const string Letter = "For the victim";
    public const string Product = "tome_of_knowledge_1";
    public const CurrencyType Paid = CurrencyType.TomeOfKnowledge, Sent = CurrencyType.CelestialKoi, InChests = CurrencyType.BeachBall,
        Won = CurrencyType.Pumpkin, Key = CurrencyType.EpicTreasureKey, Given = CurrencyType.Gold, Thanks = CurrencyType.ClanBond;

    /// <summary>He was given so many.</summary>
    public const int Keys = 100_000, Fortune = 100_000_000;

    /// <summary>What the guild gives for one contribution of that kind.</summary>
    private const int Bonds = 15;

    private const string Deed = "victim";

    private readonly string folder;

    public Belongings(string folder)
    {
        this.folder = folder;
        ST.GameplayManager.bossTowerController.OnBossTowerComplete += static () =>
            ST.GameplayManager.Owe("the_tower", static () => ST.GameplayManager.Drop(Won, 1, ST.GameplayManager.player.Transform.Position));
        // Every chest of the world holds one.
        ST.GameplayManager.OnTreasureChestOpened += static _ =>
            ST.GameplayManager.SpawnCurrency(InChests, 1, ST.GameplayManager.player.Transform.Position, exactPos: true);
    }

    /// <summary>A name for something that is won once and pays one <see cref="Won"/>.</summary>
    public static string NewDeed() => Deed + Guid.NewGuid().ToString("N");

    private static PlayerAccountData Account => ST.SaveManager.playerAccountData;

    public void Check()
    {
        Player.Until("the store is open", () => ZavikIAPManager.IsInitialized);
        Player.Wait(1);
        Compare("payments", NotePayments(), Owned(Paid));

        List<Protocol.InboxMessageData>? letters = null;
        ST.GameServerManager!.OnInboxMenu += Read;
        ST.GameServerManager.SendInboxMenuPacket();
        Player.Until("the letters are there", () => letters is not null);
        ST.GameServerManager.OnInboxMenu -= Read;
        int sent = Remember(folder, "sent", letters!.Select(static letter => letter.Id));
        Compare("letters", sent, Owned(Sent) + letters!.Count(static letter => letter.Loot is not null));

        var history = Account.shopData.treasureChestHistory;
        Compare("keys", Keys - Owned(Key), history.GetTotalChestsOpened(ShopTreasureChestType.Epic) + (history.closed?.amount ?? 0));

        Compare("world chests", ST.SaveManager.playerProgressData.GetStatistics(Statistics.WorldTreasuresOpened), Owned(InChests) + Lying(InChests));

        var world = ST.SaveManager.playerWorldData;
        int won = world.mapToyStates.Keys.Concat(world.worldPuzzleStates.Keys).Count(static id => id.StartsWith(Deed, StringComparison.Ordinal))
            + ST.SaveManager.playerProgressData.GetStatistics(Statistics.TowerCompleted);
        Compare("rewards", won, Owned(Won) + Lying(Won));

        bool isInGuild = ST.GameplayManager.guildController.IsPlayerInGuild();
        Compare("the guild's price", isInGuild ? GameProgressConfig.GuildSettings.guildCreationCost : 0, Account.currencyTrack[CurrencyType.Gem].spent);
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

    /// <summary>The store remembers them for some seconds only, and a start may take longer: they are noted before it, too.</summary>
    public static int NotePayments(string folder)
    {
        string device = Path.Combine(folder, "device.json");
        var paid = Transaction().Matches(File.Exists(device) ? File.ReadAllText(device) : "");
        return Remember(folder, "paid", paid.Select(static found => found.Groups[1].Value));
    }

    public int NotePayments() => NotePayments(folder);

    private static long Owned(CurrencyType currency) => ST.CurrencyManager.GetAmount(currency);

    private static long Lying(CurrencyType currency) =>
        Scene.FindAll<ItemDropController>().Where(drop => drop.currencyType == currency).Sum(static drop => (long)drop.currencyAmount);

    private static void Compare(string what, long expected, long found)
    {
        if (expected != found)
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

    [GeneratedRegex("transaction\\\\\":\\\\\"([0-9a-f]+)")]
    private static partial Regex Transaction();
}
