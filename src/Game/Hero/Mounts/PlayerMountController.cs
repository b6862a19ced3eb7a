namespace Game;

/// <summary>Manages the mount that the hero rides, and the bonuses of all mounts that the player owns.</summary>
public class PlayerMountController : Component
{
    [NotAuthored] public readonly Dictionary<Stat, float> appliedStablesBonus = [];

    public Event OnMountUp = new();
    public Event OnDismount = new();

    private static PlayerController Player => ST.GameplayManager.player;

    private static PlayerMountData mountData => ST.SaveManager.playerProgressData.mountData;

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Strength, OnHeroSpawned);

    private void OnHeroSpawned()
    {
        mountData.OnMountUnlocked += ResetStablesBonus;
        mountData.OnMountRankUp += ResetStablesBonus;
        mountData.OnMountLevelUp += ResetStablesBonus;
        ResetStablesBonus();
        RideLastMount();
    }

    public void MountUp(MountType mountType)
    {
        if (Player.isMountActive)
            Dismount();
        Player.MountUp(mountType).Forget();
        // If the player has hidden the previous mount, show the new one anyway, even after the game has been restarted.
        mountData.lastMountType = mountType;
        mountData.isMountHiddenByChoice = false;
        OnMountUp.Raise();
    }

    public void Dismount()
    {
        Player.Dismount();
        mountData.lastMountType = null;
        OnDismount.Raise();
    }

    /// <summary>Seats the hero on his last mount after the start of the game. If the player has hidden the mount, it stays hidden.</summary>
    public void RideLastMount()
    {
        if (mountData.lastMountType is { } last)
            Ride(last).Forget();

        static async Task Ride(MountType mount)
        {
            var player = Player;
            if (await player.MountUp(mount) && mountData.isMountHiddenByChoice)
                player.HideMountByChoice(true);
        }
    }

    /// <summary>Returns the stat bonuses of a mount at its current rank and level, ordered by rank.</summary>
    public static IEnumerable<(Stat Stat, float Amount)> GetBonusesOf(MountType mountType, MountProgressData progress)
    {
        foreach (var (rank, bonus) in ST.ContentManager.GetMountData(mountType).ItemRankBonus)
            if (progress.rank.Value >= rank)
                yield return (bonus.stat, GameProgressConfig.MountSettings.GetMountStatBonus(bonus.bonus, progress.level));
    }

    public void ApplyStablesBonus()
    {
        RemoveStablesBonus();
        foreach (var (mount, progress) in mountData.mountProgress)
            foreach (var (stat, amount) in GetBonusesOf(mount, progress))
                Player.stats.AddBonus(stat, amount, appliedStablesBonus);
    }

    public void RemoveStablesBonus() => Player.stats.RemoveBonuses(appliedStablesBonus);

    /// <summary>Recalculates the bonuses of all mounts. Calls within the same frame are combined.</summary>
    public void ResetStablesBonus() => this.OnceSoon(ApplyStablesBonus);

    /// <summary>Returns the hero power that all mounts give together.</summary>
    public int GetTotalMountPowerContribution() =>
        mountData.mountProgress.Sum(
            static mount => GameProgressConfig.CalculateMountPower(mount.Value, ST.ContentManager.GetMountData(mount.Key).baseHeroPower));
}
