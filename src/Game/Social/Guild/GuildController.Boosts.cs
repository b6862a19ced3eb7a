namespace Game;

// Exchanges vouchers for a guild boost.
public partial class GuildController
{
    private const int WeeklyVoucher = 1, MonthlyVoucher = 2;

    /// <summary>Vouchers that the server has been asked to exchange. The server may have granted the boost even if its answer was lost.</summary>
    private static List<QVInventory.QVConsumableItemData> PendingVouchers =>
        Hub.player.inventory.GetConsumableInventory()?.FindAll(static item => item is { consumableType: ConsumableItemType.ClanBoost, useId: not null }) ?? [];

    /// <summary>Asks the server to exchange a voucher. The server finds the voucher in the save, and the voucher is removed when the answer arrives.</summary>
    /// <param name="showWaiting">See <see cref="GameServerManager.Ask"/>. The wait includes saving.</param>
    public void AskForBoost(QVInventory.QVConsumableItemData voucher, Action<bool>? showWaiting = null)
    {
        // Vouchers of the same kind are identical. Prefer one that may already have been exchanged.
        var pendingVoucher = PendingVouchers.Find(pending => pending.itemId == voucher.itemId);
        voucher = pendingVoucher ?? voucher;
        voucher.useId ??= Guid.NewGuid().ToString("N");
        var period = voucher.itemId == WeeklyVoucher ? GuildBoostPeriod.Weekly : GuildBoostPeriod.Monthly;
        showWaiting?.Invoke(true);
        ST.SaveManager.SaveBefore(Send, GiveUp);

        void Send() => Server.Ask(this, server => server.SendAddGuildBoost(period), refused: OnRefused, showWaiting: showWaiting);

        void GiveUp()
        {
            showWaiting?.Invoke(false);
            // The server was never asked to exchange this voucher. With an id, it would be exchanged at the next start.
            if (pendingVoucher is null)
                voucher.useId = null;
        }

        void OnRefused(ErrorData error)
        {
            // If the server is slow, the player may have asked twice. The first request has then already used the voucher.
            if (!PendingVouchers.Contains(voucher))
                return;
            voucher.useId = null;
            ST.SaveManager.SavePlayerProgressData();
            ST.UIManager.ShowBasicPopUp(ST.Text("i_understand"), ST.Text("error"), ST.Text("clan_boost_failed", RichText.Literal(error.Message)));
        }
    }

    private static void OnGuildBoostSuccess(GuildBoostSuccessData data)
    {
        int kind = data.GuildBoostPeriod == GuildBoostPeriod.Weekly ? WeeklyVoucher : MonthlyVoucher;
        if (PendingVouchers.Find(pending => pending.itemId == kind) is not { } voucher)
            return;
        ST.IAPManager.ConsumablePurchaseClanBoost(data.GuildBoostPeriod);
        Hub.player.inventory.ConsumableUsed(voucher);
    }
}
