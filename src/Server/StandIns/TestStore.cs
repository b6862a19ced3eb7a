using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>
/// A store that takes play money: it asks, answers with a receipt, and keeps what is bought once or subscribed to. Several
/// players may share a device: each has his own money, and what he bought himself.
/// </summary>
internal sealed class TestStore(
    ServerContent content, DeviceFile device, IPlayerAccounts accounts, ITestDialogs dialogs, Faults faults, TimeProvider time, decimal savings)
    : IStore, IStoreController
{
    /// <summary>For each day on which he plays. It buys about as many gems as he finds on such a day.</summary>
    private const decimal Allowance = 2;

    private static readonly TimeSpan readyAfter = TimeSpan.FromSeconds(0.1);
    private static readonly TimeSpan lateBy = TimeSpan.FromSeconds(30);
    private static readonly TimeSpan settledAfter = TimeSpan.FromSeconds(20);

    private readonly Dictionary<string, StoreProduct> products = [];
    private readonly HashSet<string> asking = [];
    private IStoreListener? listener;

    public async Task Initialize(IReadOnlyList<(string Id, StoreProductType Type)> catalogue, IStoreListener listener)
    {
        this.listener = listener;
        await Task.Delay(readyAfter, time);
        if (faults.Has("store", "never-ready"))
            return;
        if (faults.TextOf("store", "initialization") is { } text)
        {
            listener.OnInitializeFailed(StoreFailureReason.PurchasingUnavailable, text);
            return;
        }
        var offers = content.Products.Value;
        foreach (var (id, type) in catalogue)
            if (offers.TryGetValue(id, out var offer))
                products[id] = new StoreProduct(id, type)
                {
                    LocalizedTitle = offer.Title,
                    LocalizedPriceText = offer.PriceText,
                    LocalizedPrice = offer.Price,
                    Receipt = device.Content.Receipts.GetValueOrDefault(KeyOf(id)),
                };
        CountDay();
        listener.OnInitialized(this);
        // The game ended before it had them.
        foreach (string receipt in device.Content.Unsettled.ToList())
            if (Find((string?)JObject.Parse(receipt)["product"] ?? "") is { } product)
                Deliver(product, receipt);
    }

    public StoreProduct? Find(string productId) => products.GetValueOrDefault(productId);

    public async Task StartPurchase(string productId)
    {
        if (Find(productId) is not { } product)
        {
            listener!.OnPurchaseFailed(new StoreProduct(productId, StoreProductType.Consumable), PurchaseFailureReason.ProductUnavailable);
            return;
        }
        if (!asking.Add(productId))
        {
            listener!.OnPurchaseFailed(product, PurchaseFailureReason.ExistingPurchasePending);
            return;
        }
        try
        {
            await Sell(product);
        }
        finally
        {
            asking.Remove(productId);
        }
    }

    private async Task Sell(StoreProduct product)
    {
        var buyer = listener!;
        if (faults.TextOf("store", "failed") is { } text)
        {
            buyer.OnPurchaseFailed(product, new PurchaseFailureDescription(product.Id, PurchaseFailureReason.PaymentDeclined, text));
            return;
        }
        var purse = CountDay();
        int daysToPlay = (int)Math.Ceiling(Math.Max(0, product.LocalizedPrice - MoneyIn(purse)) / Allowance);
        if (faults.Has("store", "cancelled") || !await dialogs.ConfirmPurchase(product, new(Written(MoneyIn(purse)), Written(Allowance), daysToPlay)))
        {
            buyer.OnPurchaseFailed(product, PurchaseFailureReason.UserCancelled);
            return;
        }
        if (MoneyIn(purse) < product.LocalizedPrice)
        {
            buyer.OnPurchaseFailed(product, PurchaseFailureReason.PaymentDeclined);
            return;
        }
        // It is paid: whatever happens to the game now, the next start hears of it.
        string receipt = ReceiptFor(product);
        device.Change(content =>
        {
            content.Unsettled.Add(receipt);
            purse.Spent += product.LocalizedPrice;
        });
        if (faults.Has("store", "late"))
            await Task.Delay(lateBy, time);
        Deliver(product, receipt);
    }

    private void Deliver(StoreProduct product, string receipt)
    {
        var written = JObject.Parse(receipt);
        // Somebody else plays now. It waits for the one who paid.
        if ((string?)written["player"] is { } owner && owner != accounts.PlayerId)
            return;
        var buyer = listener!;
        product.TransactionId = (string?)written["transaction"];
        product.Receipt = faults.Has("store", "broken-receipt") ? "no receipt" : receipt;
        if (product.Type != StoreProductType.Consumable)
            device.Change(content => content.Receipts[KeyOf(product.Id)] = product.Receipt);
        buyer.ProcessPurchase(product);
        if (faults.Has("store", "twice"))
            buyer.ProcessPurchase(product);
        if (product.Type == StoreProductType.Consumable)
            product.Receipt = null;
        _ = Settle(receipt);
    }

    /// <summary>By then the game has saved what it got.</summary>
    private async Task Settle(string receipt)
    {
        await Task.Delay(settledAfter, time);
        device.Change(content => content.Unsettled.Remove(receipt));
    }

    /// <summary>The player's purse, with today's money in it.</summary>
    private Purse CountDay()
    {
        string player = accounts.PlayerId ?? "";
        var purse = device.Content.Purses.GetValueOrDefault(player) ?? new();
        if (purse.Days.Add(DateOnly.FromDateTime(time.GetUtcNow().UtcDateTime)))
            device.Change(content => content.Purses[player] = purse);
        return purse;
    }

    private decimal MoneyIn(Purse purse) => savings + purse.Days.Count * Allowance - purse.Spent;

    private static string Written(decimal sum) => string.Create(CultureInfo.InvariantCulture, $"${sum:0.00}");

    private string KeyOf(string product) => $"{accounts.PlayerId}/{product}";

    private string ReceiptFor(StoreProduct product) => new JObject
    {
        ["product"] = product.Id,
        ["player"] = accounts.PlayerId,
        ["transaction"] = Guid.NewGuid().ToString("N"),
        ["date"] = time.GetUtcNow().UtcDateTime,
    }.ToString(Newtonsoft.Json.Formatting.None);
}
