using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>
/// A store that takes play money. It asks for confirmation, returns a receipt, and remembers permanent purchases and subscriptions. The
/// server keeps the money, and also the receipts until a save contains them. Players who share a device each have their own purchases.
/// </summary>
internal sealed class TestStore(
    ServerContent content, ServiceClient services, DeviceFile device, PlayerAccounts accounts, ITestDialogs dialogs, Faults faults, TimeProvider time,
    decimal savings)
    : IStore, IStoreController
{
    private static readonly TimeSpan startDelay = TimeSpan.FromSeconds(0.1);
    private static readonly TimeSpan lateDelay = TimeSpan.FromSeconds(30);
    private static readonly TimeSpan settleDelay = TimeSpan.FromSeconds(20);
    private static readonly TimeSpan retryDelay = TimeSpan.FromSeconds(2);

    /// <summary>
    /// Time after which an unanswered payment request isn't repeated anymore. If the payment was made after all, its receipt is delivered
    /// later.
    /// </summary>
    private static readonly TimeSpan paymentTimeout = TimeSpan.FromSeconds(10);

    private readonly Dictionary<string, StoreProduct> products = [];
    private readonly HashSet<string> asking = [];
    private IStoreListener? listener;

    public async Task Initialize(IReadOnlyList<(string Id, StoreProductType Type)> catalogue, IStoreListener listener)
    {
        this.listener = listener;
        await Task.Delay(startDelay, time);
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
        var purse = await OpenPurse();
        listener.OnInitialized(this);
        // Another person's server can be unreachable for a while, so keep trying.
        for (; purse is null; purse = await OpenPurse())
            await Task.Delay(lateDelay, time);
        // Deliver products that were paid for, but not received before the game ended.
        foreach (string receipt in (string[])[.. device.Content.Unsettled, .. purse["receipts"]!.Values<string>()!])
            if (Find((string?)JObject.Parse(receipt)["product"] ?? "") is { } product)
                Deliver(product, receipt);
    }

    public StoreProduct? Find(string productId) => products.GetValueOrDefault(productId);

    public async Task StartPurchase(string productId, string transaction)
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
            await Sell(product, transaction);
        }
        finally
        {
            asking.Remove(productId);
        }
    }

    private async Task Sell(StoreProduct product, string transaction)
    {
        var buyer = listener!;
        if (faults.TextOf("store", "failed") is { } text)
        {
            buyer.OnPurchaseFailed(product, new PurchaseFailureDescription(product.Id, PurchaseFailureReason.PaymentDeclined, text));
            return;
        }
        if (await OpenPurse() is not { } opened)
        {
            buyer.OnPurchaseFailed(product, PurchaseFailureReason.PurchasingUnavailable);
            return;
        }
        // If the player has already paid and only the answer was lost, deliver the product now.
        if (opened["receipts"]!.Values<string>().FirstOrDefault(receipt => (string?)JObject.Parse(receipt!)["transaction"] == transaction) is { } earlier)
        {
            Deliver(product, earlier);
            return;
        }
        decimal money = savings + opened["purse"]!.ToObject<Purse>()!.Money;
        int daysToPlay = (int)Math.Ceiling(Math.Max(0, product.LocalizedPrice - money) / Purse.Allowance);
        if (faults.Has("store", "cancelled") || !await dialogs.ConfirmPurchase(product, new(FormatPrice(money), FormatPrice(Purse.Allowance), daysToPlay)))
        {
            buyer.OnPurchaseFailed(product, PurchaseFailureReason.UserCancelled);
            return;
        }
        var answer = await Pay(product, transaction);
        if ((string?)answer?["receipt"] is not { } receipt)
        {
            buyer.OnPurchaseFailed(product, answer is null ? PurchaseFailureReason.Unknown : PurchaseFailureReason.PaymentDeclined);
            return;
        }
        // If the game ends now, the next start delivers the product.
        if (faults.Has("store", "late"))
            await Task.Delay(lateDelay, time);
        Deliver(product, receipt);
    }

    private void Deliver(StoreProduct product, string receipt)
    {
        var json = JObject.Parse(receipt);
        // If the receipt belongs to another player of this device, that player gets the product later.
        if ((string?)json["player"] is { } owner && owner != accounts.PlayerId)
            return;
        var buyer = listener!;
        product.TransactionId = (string?)json["transaction"];
        product.Receipt = faults.Has("store", "broken-receipt") ? "no receipt" : receipt;
        if (product.Type != StoreProductType.Consumable)
            device.Change(content => content.Receipts[KeyOf(product.Id)] = product.Receipt);
        buyer.ProcessPurchase(product);
        if (faults.Has("store", "twice"))
            buyer.ProcessPurchase(product);
        if (product.Type == StoreProductType.Consumable)
            product.Receipt = null;
        if (device.Content.Unsettled.Contains(receipt))
            _ = Settle(receipt);
    }

    /// <summary>
    /// Removes an old receipt after the game has had time to save the product. Remove this method together with <see
    /// cref="DeviceContent.Unsettled"/>.
    /// </summary>
    private async Task Settle(string receipt)
    {
        await Task.Delay(settleDelay, time);
        device.Change(content => content.Unsettled.Remove(receipt));
    }

    /// <summary>Returns the player's play money, including today's allowance, and undelivered receipts. Returns null if there is no answer.</summary>
    private Task<JObject?> OpenPurse() => Ask("store/purse", new JObject
    {
        ["copy"] = device.Content.Purses.GetValueOrDefault(accounts.PlayerId ?? "") is { } copy ? JObject.FromObject(copy) : null,
    });

    /// <summary>
    /// Pays for a product. Repeats the request if there is no answer, because only the server knows whether the payment was made. The
    /// player is charged only once per transaction. Returns null if there is still no answer.
    /// </summary>
    private async Task<JObject?> Pay(StoreProduct product, string transaction)
    {
        for (long began = time.GetTimestamp(); ; await Task.Delay(retryDelay, time))
        {
            var answer = await Ask("store/payment", new JObject { ["product"] = product.Id, ["transaction"] = transaction, ["savings"] = savings });
            if (answer is not null || time.GetElapsedTime(began) + retryDelay >= paymentTimeout)
                return answer;
        }
    }

    private async Task<JObject?> Ask(string operation, JObject arguments)
    {
        string player = accounts.PlayerId ?? "";
        try
        {
            var answer = await services.Ask(operation, await accounts.Signed(arguments));
            var purse = answer["purse"]!.ToObject<Purse>()!;
            if (device.Content.Purses.GetValueOrDefault(player) is not { } copy || (copy.Days.Count, copy.Spent) != (purse.Days.Count, purse.Spent))
                device.Change(content => content.Purses[player] = purse);
            return answer;
        }
        catch (ServiceException)
        {
            return null;
        }
    }

    private static string FormatPrice(decimal sum) => string.Create(CultureInfo.InvariantCulture, $"${sum:0.00}");

    private string KeyOf(string product) => $"{accounts.PlayerId}/{product}";
}
