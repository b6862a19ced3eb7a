namespace Game;

// Vouchers that boost the guild.
public partial class GuildController
{
    private const int WeeklyVoucher = 1, MonthlyVoucher = 2;

    private QVInventory.QVConsumableItemData? lastAskedBoost;

    /// <summary>Those that the server was asked for; it may have given the boost, and its answer be lost.</summary>
    private static List<QVInventory.QVConsumableItemData> OpenBoosts =>
        Hub.player.inventory.GetConsumableInventory()?.FindAll(static item => item is { consumableType: ConsumableItemType.ClanBoost, useId: not null }) ?? [];

    /// <summary>The server reads in the save which voucher is meant, and with its answer that one is used up.</summary>
    public void AskForBoost(QVInventory.QVConsumableItemData voucher)
    {
        // All of a kind are alike: the one that may have been paid out already comes first.
        lastAskedBoost = OpenBoosts.Find(open => open.itemId == voucher.itemId) ?? voucher;
        lastAskedBoost.useId ??= Guid.NewGuid().ToString("N");
        var period = voucher.itemId == WeeklyVoucher ? GuildBoostPeriod.Weekly : GuildBoostPeriod.Monthly;
        ST.SaveManager.SaveBefore(() => Server.SendAddGuildBoost(period));
    }

    private static void OnGuildBoostSuccess(GuildBoostSuccessData data)
    {
        int kind = data.GuildBoostPeriod == GuildBoostPeriod.Weekly ? WeeklyVoucher : MonthlyVoucher;
        if (OpenBoosts.Find(open => open.itemId == kind) is not { } voucher)
            return;
        ST.IAPManager.ConsumablePurchaseClanBoost(data.GuildBoostPeriod);
        Hub.player.inventory.ConsumableUsed(voucher);
    }

    private void OnBoostRefused(ErrorData error)
    {
        if (error.Code != ErrorPacketCode.AddGuildBoostError)
            return;
        lastAskedBoost?.useId = null;
        ST.SaveManager.SavePlayerProgressData();
        ST.UIManager.ShowBasicPopUp(ST.Text("i_understand"), ST.Text("error"), ST.Text("clan_boost_failed", RichText.Literal(error.Message)));
    }
}
