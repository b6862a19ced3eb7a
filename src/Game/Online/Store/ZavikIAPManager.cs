using System.Collections;

namespace Game;

/// <summary>
/// The game's connection to the in-app purchase store. Provides prices, starts purchases, grants what has been bought, and reports it to the server.
/// </summary>
public partial class ZavikIAPManager : Component, IStoreListener
{
    /// <summary>Callbacks of purchases that haven't been completed yet, by product id.</summary>
    private readonly Dictionary<string, Action<bool>?> purchaseCallbacks = [];

    /// <summary>Ids of the transactions that the store has reported since the game was started.</summary>
    private readonly HashSet<string> reportedTransactions = [];

    private IStoreController? controller;
    private GenericBlockerIndependent? activeBlocker;

    /// <summary>Raised when a purchase has been granted, or when a voucher for anything but a hero pass has been used.</summary>
    public static Event OnAnyPurchaseComplete = new();

    /// <summary>Whether the store is ready for purchases.</summary>
    public static bool IsInitialized => isInitialized && Store is not null;

    internal static bool isInitialized { get; set; }

    private static IStoreController? Store => ST.IAPManager.OrNull()?.controller;

    private static ShopPurchaseHistory History => ST.SaveManager.playerAccountData.shopData.history;

    protected override void Created()
    {
        RootManager.iapManager = this;
        isInitialized = false;
        _isHeroPassActive = false;
        _isHeroPassPlusActive = false;
        _isNoAdsActive = false;
    }

    /// <summary>Connects to the store when the hero has spawned, and then activates the passes that the player owns.</summary>
    public IEnumerator TryStart()
    {
        yield return Wait.Until(() => ST.GameplayManager.gameInitialized && ST.GameplayManager.player.Alive());
        OutsideServices.Current.Store.Initialize(Catalogue(), this).Forget();
        yield return Wait.Until(() => controller is not null);
        isInitialized = true;
        History.RemoveOldTransactions(reportedTransactions);
        CheckIfSubscribed();
        // The passes also give their daily rewards if the player is still playing after midnight.
        this.WhenDayBegins(HandleBonuses, static _ => !CanShowRewards);
    }

    /// <summary>Whether a window with rewards can open without interrupting anything important, such as a fight or a tutorial.</summary>
    private static bool CanShowRewards => ST.UIManager.OrNull() is { uiHidden: false }
        && ST.GameplayManager.OrNull() is { gameMode: GameMode.OpenWorld, player: { inCombat: false, CanOperate: true, disabledByTutorial: false } };

    /// <summary>Starts a purchase. What the player buys is granted automatically.</summary>
    /// <param name="result">
    /// Receives whether the product was bought. If another purchase of the same product is started before the first one has been completed, only the second one
    /// gets an answer.
    /// </param>
    /// <param name="order">The pack that the player buys, if the product only defines the price of several packs.</param>
    public static void PerformPurchase(string productId, Action<bool>? result, PackOrder? order = null)
    {
        if (Store is not { } store)
        {
            Log.Error("IAP Manager not initialized.");
            result?.Invoke(false);
            return;
        }
        ST.IAPManager.ShowBlocker(ST.Text("processing_purchase"));
        ST.IAPManager.purchaseCallbacks[productId] = result;
        string transaction = History.GetPaymentNumber(productId, order);
        // Save the order first, because the store only knows the price. Otherwise a player would get nothing if the game were closed after the payment.
        if (order is not null)
            ST.SaveManager.SaveNow();
        store.StartPurchase(productId, transaction).Forget();
    }

    /// <summary>Not used by the game.</summary>
    public static void PerformSubscription(HeroPassType passType, Action<bool>? result) => PerformPurchase(ProductOf(passType), result);

    public static StoreProduct? GetProduct(string id)
    {
        if (Store is not { } store)
        {
            Log.Warning("IAPManager: Controller is null.");
            return null;
        }
        var product = store.Find(id);
        if (product is null)
            Log.Warning("IAPManager: Product is null.");
        return product;
    }

    /// <summary>Returns the price with its currency symbol, or "error" if the store doesn't have the product.</summary>
    public static string GetLocalizedPrice(string id) => GetProduct(id)?.LocalizedPriceText ?? "error";

    public static bool IsPurchased(string productId) => History.HasPurchasedProduct(productId);

    /// <summary>Returns whether the store has a receipt for the product.</summary>
    public static bool IsProductPurchased(string productId) => Store?.Find(productId)?.HasReceipt == true;

    public static bool IsFirstPurchase(string productId) => !IsPurchased(productId);

    void IStoreListener.OnInitialized(IStoreController controller) => this.controller = controller;

    void IStoreListener.OnInitializeFailed(StoreFailureReason reason, string message) => Log.Error($"The store couldn't be initialized: {reason} {message}");

    void IStoreListener.OnPurchaseFailed(StoreProduct product, PurchaseFailureDescription description) => EndFailedPurchase(product.Id);

    void IStoreListener.OnPurchaseFailed(StoreProduct product, PurchaseFailureReason reason) => EndFailedPurchase(product.Id);

    public PurchaseProcessing ProcessPurchase(StoreProduct? purchased)
    {
        if (purchased?.TransactionId is { } id)
            reportedTransactions.Add(id);
        if (purchased is null)
            Log.Warning("IAPManager: The store reported a purchase without a product.");
        else if (!History.AddTransaction(purchased.TransactionId) || !Grant(purchased.Id, History.TakeOrder(purchased.TransactionId, purchased.Id)))
            HideBlocker();
        else
            CompletePurchase(purchased);
        return PurchaseProcessing.Complete;
    }

    private void CompletePurchase(StoreProduct product)
    {
        Answer(product.Id, true);
        ST.AudioManager.PlaySound("ShopIAPSuccess");
        History.AddPurchaseRecord(product.Id);
        HideBlocker();
        ST.GameServerManager.OrNull()?.SendPurchaseEvent(product.Receipt ?? "");
        OnAnyPurchaseComplete.Raise();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private void EndFailedPurchase(string productId)
    {
        Answer(productId, false);
        HideBlocker();
    }

    private void Answer(string productId, bool isBought)
    {
        purchaseCallbacks.Remove(productId, out var callback);
        callback?.Invoke(isBought);
    }

    private void ShowBlocker(string message)
    {
        HideBlocker();
        activeBlocker = GenericBlockerIndependent.Show(message);
    }

    private void HideBlocker()
    {
        activeBlocker.OrNull()?.Object.Destroy();
        activeBlocker = null;
    }
}
