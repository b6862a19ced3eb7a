using System.Collections;

namespace Game;

/// <summary>
/// The game's only door to the store. Screens ask for prices and start purchases; what is bought is granted here, recorded, reported to
/// the server and saved.
/// </summary>
public partial class ZavikIAPManager : Component, IStoreListener
{
    /// <summary>At most one a product.</summary>
    private readonly Dictionary<string, Action<bool>?> purchaseCallbacks = [];

    /// <summary>What the store has told of in this run.</summary>
    private readonly HashSet<string> toldTransactions = [];

    private IStoreController? controller;
    private GenericBlockerIndependent? activeBlocker;

    /// <summary>After every granted purchase and every used voucher.</summary>
    public static event Action? OnAnyPurchaseComplete;

    /// <summary>The start is over and the store answers.</summary>
    public static bool IsInitialized => isInitialized && Store is not null;

    internal static bool isInitialized { get; set; }

    private static IStoreController? Store => ST.IAPManager.OrNull()?.controller;

    private static ShopPurchaseHistory History => ST.SaveManager.playerAccountData.shopData.history;

    protected override void Created()
    {
        RootManager.iapManager = this;
        isInitialized = false;
        (_isHeroPassActive, _isHeroPassPlusActive, _isNoAdsActive) = (false, false, false);
    }

    /// <summary>Opens the store once the hero is there, and then looks at the passes.</summary>
    public IEnumerator TryStart()
    {
        yield return Wait.Until(() => ST.GameplayManager.gameInitialized && ST.GameplayManager.player.Alive());
        OutsideServices.Current.Store.Initialize(Catalogue(), this).Forget();
        yield return Wait.Until(() => controller is not null);
        isInitialized = true;
        History.KeepTransactions(toldTransactions);
        CheckIfSubscribed();
        // Who plays on past midnight has played on that day, too.
        this.WhenDayBegins(HandleBonuses, static _ => !IsInPeace);
    }

    /// <summary>A window with gifts would not come over his way, his enemies or a lesson. Where the menus are shown he is safe below it.</summary>
    private static bool IsInPeace => ST.UIManager is { uiHidden: false }
        && ST.GameplayManager is { gameMode: GameMode.OpenWorld, player: { inCombat: false, CanOperate: true, disabledByTutorial: false } };

    /// <summary>Starts a purchase; the answer tells whether it was made. A second one of the same product takes the first one's answer.</summary>
    /// <param name="order">What a price point pays for; it is granted here too.</param>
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
        // Whoever pays and loses the game at once would get nothing: the store knows only the price.
        if (order is not null)
            ST.SaveManager.SaveNow();
        store.StartPurchase(productId, transaction).Forget();
    }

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

    /// <summary>The store's own price text, or "error".</summary>
    public static string GetLocalizedPrice(string id) => GetProduct(id)?.LocalizedPriceText ?? "error";

    public static bool IsPurchased(string productId) => History.HasPurchasedProduct(productId);

    /// <summary>The store holds a receipt for it.</summary>
    public static bool IsProductPurchased(string productId) => Store?.Find(productId)?.HasReceipt == true;

    public static bool IsFirstPurchase(string productId) => !IsPurchased(productId);

    // What the store says.

    void IStoreListener.OnInitialized(IStoreController controller) => this.controller = controller;

    void IStoreListener.OnInitializeFailed(StoreFailureReason reason, string message) => Log.Error($"The store did not start: {reason} {message}");

    void IStoreListener.OnPurchaseFailed(StoreProduct product, PurchaseFailureDescription description) => EndFailedPurchase(product.Id);

    void IStoreListener.OnPurchaseFailed(StoreProduct product, PurchaseFailureReason reason) => EndFailedPurchase(product.Id);

    public PurchaseProcessing ProcessPurchase(StoreProduct? purchased)
    {
        if (purchased?.TransactionId is { } id)
            toldTransactions.Add(id);
        if (purchased is null)
            Log.Warning("IAPManager: The store reports a purchase without a product.");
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
        OnAnyPurchaseComplete?.Invoke();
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
