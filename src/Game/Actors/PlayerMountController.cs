using System.Collections;

namespace Game;

/// <summary>The player's mounts: the one he rides, and what all that he owns give him.</summary>
public partial class PlayerMountController : Component
{
    private const int ResetTag = 717534;

    [NotAuthored] public readonly Dictionary<Stat, float> appliedStablesBonus = [];
    [NotAuthored] public bool stablesBonusApplied;

    public event Action? OnMountUp;
    public event Action? OnDismount;

    private static PlayerController Player => ST.GameplayManager.player;

    private static PlayerMountData mountData => ST.SaveManager.playerProgressData.mountData;

    protected override void Started() => this.WhenHeroIsHere(HeroStep.Strength, JoinHero);

    private void JoinHero()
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
        // Whoever has put away the one before rides again, also at the next start.
        (mountData.lastMountType, mountData.isMountHiddenByChoice) = (mountType, false);
        OnMountUp?.Invoke();
    }

    public void Dismount()
    {
        Player.Dismount();
        mountData.lastMountType = null;
        OnDismount?.Invoke();
    }

    /// <summary>At the start of the game. A mount that was put away stays so.</summary>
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

    // What the stables give.

    /// <summary>What one mount gives at its rank and level, in the order of its ranks.</summary>
    public static IEnumerable<(Stat Stat, float Amount)> GetBonusesOf(MountType mountType, MountProgressData progress)
    {
        foreach (var (rank, bonus) in ST.ContentManager.GetMountData(mountType).ItemRankBonus)
            if (progress.rank.Value >= rank)
                yield return (bonus.stat, GameProgressConfig.MountSettings.GetMountStatBonus(bonus.bonus, progress.level));
    }

    public void ApplyStablesBonus()
    {
        if (stablesBonusApplied || mountData.mountProgress.Count == 0)
            return;
        foreach (var (mount, progress) in mountData.mountProgress)
            foreach (var (stat, amount) in GetBonusesOf(mount, progress))
            {
                Player.stats.AddStat(stat, amount);
                appliedStablesBonus[stat] = appliedStablesBonus.GetValueOrDefault(stat) + amount;
            }
        stablesBonusApplied = true;
    }

    public void RemoveStablesBonus()
    {
        if (!stablesBonusApplied)
            return;
        foreach (var (stat, amount) in appliedStablesBonus)
            if (amount > 0)
                Player.stats.RemoveStat(stat, amount);
        appliedStablesBonus.Clear();
        stablesBonusApplied = false;
    }

    /// <summary>Once for all changes of a frame.</summary>
    public void ResetStablesBonus()
    {
        this.OnceSoon(ResetTag, () => Run(Renew()));

        IEnumerator Renew()
        {
            RemoveStablesBonus();
            yield return Wait.EndOfFrame;
            ApplyStablesBonus();
        }
    }

    /// <summary>The part of all mounts in the hero's power.</summary>
    public int GetTotalMountPowerContribution() =>
        mountData.mountProgress.Sum(
            static mount => GameProgressConfig.CalculateMountPower(mount.Value, ST.ContentManager.GetMountData(mount.Key).baseHeroPower));
}
