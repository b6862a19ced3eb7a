using System.Globalization;

namespace Game;

public partial class GameplayManager
{
    /// <summary>Minimum hero power that is sent to the leaderboard.</summary>
    private const int LeaderboardPower = 5000;

    /// <summary>Recalculates the hero power after a number of seconds. Replaces the previous call if it is still waiting.</summary>
    public void CalculatePlayerPower(float seconds = 0) => this.OnceSoon(CalculateHeroPower, seconds);

    public string GetCachedAttackPowerText() => ((int)ST.SaveManager.playerAccountData.lastHeroPower).ToString("N0", CultureInfo.CurrentCulture);

    private void CalculateHeroPower()
    {
        if (!player.Alive() || !player.inventory.Alive())
            return;
        var account = ST.SaveManager.playerAccountData;
        int before = account.lastHeroPower, best = account.maxHeroPower;
        account.totalItemPower = player.inventory.activeEquipment.Values.Sum(item => item is null ? 0 : GameProgressConfig.CalculateItemPower(item));
        account.totalMountPower = playerMountController.GetTotalMountPowerContribution();
        account.totalBuildingPower = buildingsController.GetTotalBuildingHeroPowerContribution();
        account.totalProfessionPower = professionController.GetTotalProfessionHeroPowerContribution();
        account.totalClanPower = guildController.GetTotalClanHeroPowerContribution();
        int prestige = prestigeController.GetTotalPrestigePowerContribution();
        account.totalMasteryPower = ST.MasteryManager.GetTotalMasteryPowerContribution();
        account.totalPathOfAscensionPower = ST.SaveManager.playerProgressData.playerSkillTreeData.CalculateHeroPowerForActiveTree();
        account.totalJewelGlobalPower = jewelsController.CalculateGlobalJewelHeroPower();

        int power = account.totalItemPower + account.totalMountPower + account.totalBuildingPower + account.totalProfessionPower + account.totalClanPower
            + prestige + account.totalMasteryPower + account.totalPathOfAscensionPower + account.totalJewelGlobalPower;
        account.lastHeroPower = power;
        account.lastHealthPoint = (int)MathF.Round(player.stats.GetActualStatCapped(Stat.MaxHp));
        if (power > best)
        {
            account.maxHeroPower = power;
            if (power >= LeaderboardPower)
                ST.GameServerManager.OrNull()?.SendUpdateLeaderboardScore("PlayerHeroPower", power);
            // The record is 0 after a reset, for example because the player has left a guild. The first value after that isn't a success to celebrate.
            if (!gameJustLaunched && best > 0)
                ST.UIManager.ShowHeroPowerIncreased(power, best);
        }
        if (account.lastHealthPoint > account.maxHealthPoint)
            account.maxHealthPoint = account.lastHealthPoint;
        if (power != before)
            OnHeroPowerChange.Raise(before, power);
    }
}
