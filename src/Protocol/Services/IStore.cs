namespace Protocol;

public enum StoreProductType
{
    Consumable,
    NonConsumable,
    Subscription,
}

public enum PurchaseProcessing
{
    Complete,
    Pending,
}

public enum PurchaseFailureReason
{
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    UserCancelled,
    PaymentDeclined,
    Unknown,
}

public enum StoreFailureReason
{
    PurchasingUnavailable,
}

/// <summary>A product as the store offers it.</summary>
public sealed class StoreProduct(string id, StoreProductType type)
{
    public string Id { get; } = id;

    public StoreProductType Type { get; } = type;

    public string LocalizedTitle { get; init; } = "";

    /// <summary>Price with the currency symbol.</summary>
    public string LocalizedPriceText { get; init; } = "";

    public decimal LocalizedPrice { get; init; }

    /// <summary>Receipt (JSON) of the last purchase, or null if the store no longer keeps it.</summary>
    public string? Receipt { get; set; }

    /// <summary>Id of the last purchase. If the game was closed during a purchase, the store can report it again with the same id.</summary>
    public string? TransactionId { get; set; }

    public bool HasReceipt => !string.IsNullOrEmpty(Receipt);
}

public sealed record PurchaseFailureDescription(string ProductId, PurchaseFailureReason Reason, string Message);

/// <summary>The in-app purchase store.</summary>
public interface IStore
{
    /// <summary>Registers the products. The store tells the listener when it is ready, and reports every purchase to it.</summary>
    Task Initialize(IReadOnlyList<(string Id, StoreProductType Type)> catalogue, IStoreListener listener);
}

/// <summary>Gives access to the products of a store that is ready.</summary>
public interface IStoreController
{
    StoreProduct? Find(string productId);

    /// <param name="transaction">Id of the payment. The player is charged only once per id, even if the call is repeated.</param>
    Task StartPurchase(string productId, string transaction);
}

public interface IStoreListener
{
    void OnPurchaseFailed(StoreProduct product, PurchaseFailureDescription description);

    void OnInitializeFailed(StoreFailureReason reason, string message);

    PurchaseProcessing ProcessPurchase(StoreProduct? purchased);

    void OnPurchaseFailed(StoreProduct product, PurchaseFailureReason reason);

    void OnInitialized(IStoreController controller);
}
