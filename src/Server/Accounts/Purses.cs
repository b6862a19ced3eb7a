using System.Text.Json;
using Newtonsoft.Json;

namespace Server;

/// <summary>
/// Play money: each date on which he has played brings the same sum, once, so that a clock which is wrong for a while neither gives nor takes.
/// </summary>
internal sealed class Purse
{
    /// <summary>Buys about as many gems as he finds on a day.</summary>
    public const decimal Allowance = 2;

    public HashSet<DateOnly> Days { get; set => field = value ?? []; } = [];

    public decimal Spent { get; set; }

    [JsonIgnore]
    public decimal Money => Days.Count * Allowance - Spent;

    /// <summary>Both only ever grow: however often a copy comes, and however old it is, nothing is lost or counted twice.</summary>
    public void TakeIn(Purse copy, int mostDays)
    {
        foreach (var day in copy.Days)
            if (Days.Count < mostDays)
                Days.Add(day);
        Spent = Math.Max(Spent, copy.Spent);
    }
}

/// <summary>What the players have of play money, and what they have paid for.</summary>
internal sealed class Purses(Database data)
{
    /// <summary>Receipts of what a save holds. On a slow line one may be asked for once more; no line outlives this run.</summary>
    private readonly Dictionary<(string Player, string Transaction), string> closed = [];

    public Purse Of(string player) =>
        data.First("SELECT record FROM purse WHERE player = $1", row => JsonConvert.DeserializeObject<Purse>(row.GetString(0)), player) ?? new();

    public void Set(string player, Purse purse) =>
        data.Run("INSERT OR REPLACE INTO purse (player, record) VALUES ($1, $2)", player, JsonConvert.SerializeObject(purse));

    /// <summary>A date on which he has played: also one that began while he did.</summary>
    public void NoteDay(string player, DateOnly day)
    {
        var purse = Of(player);
        if (purse.Days.Add(day))
            Set(player, purse);
    }

    /// <summary>Receipts of what no save holds yet.</summary>
    public List<string> Open(string player) => data.All("SELECT receipt FROM payment WHERE player = $1 ORDER BY rowid", row => row.GetString(0), player);

    public string? Receipt(string player, string transaction) =>
        data.First("SELECT receipt FROM payment WHERE player = $1 AND id = $2", row => row.GetString(0), player, transaction)
        ?? closed.GetValueOrDefault((player, transaction));

    public void Keep(string player, string transaction, string receipt) =>
        data.Run("INSERT INTO payment (player, id, receipt) VALUES ($1, $2, $3)", player, transaction, receipt);

    /// <summary>A save has come: what it holds is his.</summary>
    public void Close(string player, JsonElement save)
    {
        var open = data.All("SELECT id, receipt FROM payment WHERE player = $1", row => (Id: row.GetString(0), Receipt: row.GetString(1)), player);
        if (open.Count == 0)
            return;
        var held = new SavePart(save)["playerAccountData"]["shopData"]["history"]["transactions"].Items.Select(transaction => transaction.Text).ToHashSet();
        foreach (var (id, receipt) in open.Where(payment => held.Contains(payment.Id)))
        {
            closed[(player, id)] = receipt;
            data.Run("DELETE FROM payment WHERE player = $1 AND id = $2", player, id);
        }
    }
}
