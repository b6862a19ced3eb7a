namespace Game;

// The hero's talents are always rebuilt as a whole.
public partial class MasteryManager
{
    /// <summary>Shared by all requests, so that a burst of them gives one rebuild.</summary>
    private const string UpdateTag = "058451101";

    private const float UpdateDelay = 0.1f;

    /// <summary>Gives the hero the learned talents anew, as soon as no templates are being loaded.</summary>
    public void ApplyPlayerTalents(bool validateFirst)
    {
        Rebuild().Forget();

        async Task Rebuild()
        {
            while (loadingMastery)
                await Later.Milliseconds(100, realTime: true);
            if (!this.Alive() || !ST.GameplayManager.player.Alive())
                return;
            if (validateFirst)
                ValidateTalentPoints();
            ST.GameplayManager.player.stats.KeepHealthThrough(() =>
            {
                ApplyMasteryBonuses();
                OnActiveTalentsPreUpdate?.Invoke();
                var talents = ST.GameplayManager.player.talents;
                talents.ClearAllTalents();
                foreach (var (id, points) in GetTalentPoints())
                    if (points >= 1 && GetTalent(id) is { } talent)
                        talents.AddTalent(new() { data = talent.DeepCopy() }, points);
            });
            OnActiveTalentsUpdate?.Invoke();
        }
    }

    /// <summary>Applies the learned talents anew a moment later, once for all requests.</summary>
    public void ScheduleTalentUpdate() => this.OnceSoon(UpdateTag, () => ApplyPlayerTalents(false), UpdateDelay);

    /// <summary>The effects of talents grow with this stat, but keep what they were applied with.</summary>
    public void OnStatChange(Stat stat, float before, float after)
    {
        if (stat == Stat.TalentBenefitBoost)
            ScheduleTalentUpdate();
    }

    /// <summary>Only tells the abilities to begin anew.</summary>
    public void ForceRebuildTalents() => OnTalentsReset?.Invoke();
}
