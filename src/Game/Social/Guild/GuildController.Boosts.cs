namespace Game;

// Exchanges vouchers for a guild boost.
public partial class GuildController
{
    private const int WeeklyVoucher = 1, MonthlyVoucher = 2;

    private QVInventory.QVConsumableItemData? requestedVoucher;

    /// <summary>Vouchers that the server has been asked to exchange. The server may have granted the boost even if its answer was lost.</summary>
    private static List<QVInventory.QVConsumableItemData> PendingVouchers =>
        Hub.player.inventory.GetConsumableInventory()?.FindAll(static item => item is { consumableType: ConsumableItemType.ClanBoost, useId: not null }) ?? [];

    /// <summary>Asks the server to exchange a voucher. The server finds the voucher in the save, and the voucher is removed when the answer arrives.</summary>
    public void AskForBoost(QVInventory.QVConsumableItemData voucher)
    {
        // Vouchers of the same kind are identical. Prefer one that may already have been exchanged.
        var pendingVoucher = PendingVouchers.Find(pending => pending.itemId == voucher.itemId);
        requestedVoucher = pendingVoucher ?? voucher;
        requestedVoucher.useId ??= Guid.NewGuid().ToString("N");
        var period = voucher.itemId == WeeklyVoucher ? GuildBoostPeriod.Weekly : GuildBoostPeriod.Monthly;
        ST.SaveManager.SaveBefore(() => Server.SendAddGuildBoost(period), giveUp: () =>
        {
            // The server was never asked to exchange this voucher. With an id, it would be exchanged at the next start.
            if (pendingVoucher is null)
                voucher.useId = null;
        });
    }

    private static void OnGuildBoostSuccess(GuildBoostSuccessData data)
    {
        int kind = data.GuildBoostPeriod == GuildBoostPeriod.Weekly ? WeeklyVoucher : MonthlyVoucher;
        if (PendingVouchers.Find(pending => pending.itemId == kind) is not { } voucher)
            return;
        ST.IAPManager.ConsumablePurchaseClanBoost(data.GuildBoostPeriod);
        Hub.player.inventory.ConsumableUsed(voucher);
    }

    private void OnBoostRefused(ErrorData error)
    {
        if (error.Code != ErrorPacketCode.AddGuildBoostError)
            return;
        requestedVoucher?.useId = null;
        ST.SaveManager.SavePlayerProgressData();
        ST.UIManager.ShowBasicPopUp(ST.Text("i_understand"), ST.Text("error"), ST.Text("clan_boost_failed", RichText.Literal(error.Message)));
    }
}
