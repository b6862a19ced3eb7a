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
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown,
}

public enum StoreFailureReason
{
    PurchasingUnavailable,
    NoProductsAvailable,
    AppNotKnown,
}

/// <summary>One product as the store offers it.</summary>
public sealed class StoreProduct(string id, StoreProductType type)
{
    public string Id { get; } = id;

    public StoreProductType Type { get; } = type;

    public string LocalizedTitle { get; init; } = "";

    /// <summary>With the currency's sign.</summary>
    public string LocalizedPriceText { get; init; } = "";

    public decimal LocalizedPrice { get; init; }

    /// <summary>The JSON text of the last purchase that the store still holds for this product.</summary>
    public string? Receipt { get; set; }

    /// <summary>Of the last purchase. The store may tell of one again when the game ended in the middle of it.</summary>
    public string? TransactionId { get; set; }

    public bool HasReceipt => !string.IsNullOrEmpty(Receipt);
}

public sealed record PurchaseFailureDescription(string ProductId, PurchaseFailureReason Reason, string Message);

/// <summary>The in-app purchase store.</summary>
public interface IStore
{
    /// <summary>Registers the catalogue; the listener hears when the store is ready, and of every purchase.</summary>
    Task Initialize(IReadOnlyList<(string Id, StoreProductType Type)> catalogue, IStoreListener listener);
}

/// <summary>What a ready store offers.</summary>
public interface IStoreController
{
    StoreProduct? Find(string productId);

    /// <param name="transaction">The payment's number. However often it is asked for, it is made once.</param>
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
