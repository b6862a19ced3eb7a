namespace Game;

// Applies the learned talents to the hero. Every change removes all of them and adds them again.
public partial class MasteryManager
{
    private const float UpdateDelay = 0.1f;

    /// <summary>Applies the learned talents to the hero again. Waits if talent templates are still being loaded.</summary>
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
                OnActiveTalentsPreUpdate.Raise();
                var talents = ST.GameplayManager.player.talents;
                talents.ClearAllTalents();
                foreach (var (id, points) in GetTalentPoints())
                    if (points >= 1 && GetTalent(id) is { } talent)
                        talents.AddTalent(new() { data = talent.DeepCopy() }, points);
            });
            OnActiveTalentsUpdate.Raise();
        }
    }

    /// <summary>Applies the learned talents again after a short delay. Calls within that time are combined.</summary>
    public void ScheduleTalentUpdate() => this.OnceSoon(() => ApplyPlayerTalents(validateFirst: false), UpdateDelay);

    /// <summary>Applies the talents again when the stat that strengthens them has changed. Otherwise their effects would keep the old value.</summary>
    public void OnStatChange(Stat stat, float before, float after)
    {
        if (stat == Stat.TalentBenefitBoost)
            ScheduleTalentUpdate();
    }

    /// <summary>Ends the running abilities of talents. They start again the next time the talents are applied.</summary>
    public void ForceRebuildTalents() => OnTalentsReset.Raise();
}
