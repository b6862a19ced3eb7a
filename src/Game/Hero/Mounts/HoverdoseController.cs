namespace Game;

/// <summary>Special ability of the mount Hoverdose at its highest rank: raises the hero's speed limit and converts his speed into Overkill.</summary>
public class HoverdoseController : Component
{
    private const float movementSpeedCapIncrease = 75;
    private const float overkillBuffPerMovementSpeed = 10;
    private const float overkillBuffAmountPerMovementSpeed = 1.25f;
    private const string AuraKey = "Hoverdose Overkill$$IconFrom++Mount_Hoverdose";

    public MountController? mountController;

    [NotAuthored] public float addedCapAmount;
    [NotAuthored] public float addedOverkillAmount;
    [NotAuthored] public bool applied;
    [NotAuthored] public bool overkillApplied;

    private PlayerMountData? mountData;
    private PlayerController? rider;

    protected override void FirstFrame()
    {
        if (mountController.OrNull()?.isDummy == true)
        {
            this.Remove();
            return;
        }
        (mountData, rider) = (ST.SaveManager.playerProgressData.mountData, ST.GameplayManager.player);
        mountData.OnMountRankUp += Check;
        Check();
    }

    protected override void Activated()
    {
        if (mountData is not null)
            Check();
    }

    protected override void Deactivated() => RemoveBenefits();

    private void Check()
    {
        if (mountData!.GetMountData(MountType.Hoverdose)?.rank.Value > ItemRank.Celestial3)
            Apply();
        else
            RemoveBenefits();
    }

    private void Apply()
    {
        if (applied)
            return;
        applied = true;
        addedCapAmount = movementSpeedCapIncrease;
        rider!.stats.AddStat(Stat.MovementSpeedCapExceed, addedCapAmount);
        rider.stats.OnStatChange += StatChanged;
        ScheduleOverkill();
    }

    private void RemoveBenefits()
    {
        if (!applied)
            return;
        applied = false;
        if (!rider.Alive())
            return;
        rider.stats.OnStatChange -= StatChanged;
        rider.stats.RemoveStat(Stat.MovementSpeedCapExceed, addedCapAmount);
        addedCapAmount = 0;
        SetOverkill(0);
        ST.GameplayManager.auraTrackerController.RemoveAuraTracker(AuraKey);
    }

    private void StatChanged(Stat stat, float before, float now)
    {
        if (stat is Stat.MovementSpeed or Stat.MovementSpeedCapExceed)
            ScheduleOverkill();
    }

    /// <summary>Updates the Overkill bonus. Calls within the same frame are combined.</summary>
    private void ScheduleOverkill() => this.OnceSoon(UpdateOverkill);

    private void UpdateOverkill()
    {
        if (!applied)
            return;
        SetOverkill(rider!.stats.GetActualStatCapped(Stat.MovementSpeed) / overkillBuffPerMovementSpeed * overkillBuffAmountPerMovementSpeed);
        ST.GameplayManager.auraTrackerController.AddAuraTracker(AuraType.Buff, AuraKey, (int)addedOverkillAmount);
    }

    /// <summary>Replaces the Overkill bonus. Also recalculates the hero's damage, because no stat event is raised.</summary>
    private void SetOverkill(float amount)
    {
        if (overkillApplied)
            rider!.stats.RemoveStat(Stat.Overkill, addedOverkillAmount, fireEvent: false);
        overkillApplied = amount > 0;
        addedOverkillAmount = overkillApplied ? amount : 0;
        if (overkillApplied)
            rider!.stats.AddStat(Stat.Overkill, addedOverkillAmount, fireEvent: false);
        rider!.CalculateDamage();
    }
}
