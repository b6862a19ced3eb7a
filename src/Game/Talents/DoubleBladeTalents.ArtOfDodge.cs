namespace Game;

public partial class DoubleBladeTalents
{
    [NotAuthored] public bool artOfDodgeInitialized;

    private TalentEffectParams artOfDodgeParams;

    /// <summary>
    /// Guarantees that the owner dodges the next hit, and again after each cooldown. Each dodge also increases a stat for a while. If called again, only
    /// updates the values.
    /// </summary>
    public void ArtOfDodgeEnable(TalentEffectParams parameters)
    {
        artOfDodgeParams = parameters;
        if (!artOfDodgeInitialized)
            new DodgeArt(this).Enable();
    }

    /// <summary>The running ability, which lasts until the talents are reset.</summary>
    private sealed class DodgeArt(DoubleBladeTalents abilities)
    {
        // Indices of the ability's entries in the aura tracker.
        private const int Ready = 0;
        private const int Cooldown = 1;
        private const int StatBonus = 2;

        private readonly QVActor owner = abilities.owner;
        private readonly string key = GetDamageSourceKey(abilities.artOfDodgeParams.talentId);
        private bool isGuaranteed;
        private bool isBonusActive;
        private SceneObject? wisps;

        private TalentEffectParams parameters => abilities.artOfDodgeParams;

        public void Enable()
        {
            abilities.artOfDodgeInitialized = true;
            abilities.SubscribeToResets(Disable);
            owner.coreAbilities.OnStatAbilityTrigger += OnDodge;
            Guarantee();
        }

        private void Disable()
        {
            if (isGuaranteed)
                RevokeGuarantee();
            abilities.artOfDodgeInitialized = false;
            abilities.StopCall(nameof(ArtOfDodgeEnable));
            owner.coreAbilities.OnStatAbilityTrigger -= OnDodge;
        }

        private void Guarantee()
        {
            isGuaranteed = owner.coreAbilities.guaranteedDodge = true;
            auraTracker.AddAuraTracker(AuraType.Buff, key, index: Ready);
            wisps = ShowOnOwner("ArtOfDodge");
        }

        private void RevokeGuarantee()
        {
            isGuaranteed = owner.coreAbilities.guaranteedDodge = false;
            auraTracker.RemoveAuraTracker(key, Ready);
            FadeOut(wisps);
        }

        private void OnDodge(string ability)
        {
            if (ability != "Dodge")
                return;
            if (isGuaranteed)
            {
                RevokeGuarantee();
                auraTracker.AddAuraTracker(AuraType.Cooldown, key, duration: parameters.cooldown, index: Cooldown);
                abilities.CallAfterStringTag(GuaranteeAgain, parameters.cooldown, nameof(ArtOfDodgeEnable));
            }
            if (!isBonusActive)
                AddBonus();
        }

        private void GuaranteeAgain()
        {
            ST.AudioManager.PlaySound("ArtOfDodge");
            Guarantee();
        }

        private void AddBonus()
        {
            isBonusActive = true;
            ST.AudioManager.PlaySound("DodgeBuff");
            var effect = ShowOnOwner("DodgeBuff");
            auraTracker.AddAuraTracker(
                AuraType.Buff, key, (int)parameters.power, parameters.duration,
                ContentDatabase.GetFormattedStatBonusText(parameters.stat, parameters.power, includeIcon: false),
                StatBonus);
            owner.stats.AddTemporaryBonus(parameters.stat, parameters.power, parameters.duration, () =>
            {
                isBonusActive = false;
                auraTracker.RemoveAuraTracker(key, StatBonus);
                FadeOut(effect);
            });
        }

        private SceneObject? ShowOnOwner(string template) =>
            ST.MasteryManager.InstantiateTalentPrefab(template, owner.Transform.Position, owner.Transform.Rotation, owner.Transform);

        /// <summary>Stops the particles of an effect and destroys it a second later.</summary>
        private static void FadeOut(SceneObject? effect)
        {
            if (!effect.Alive())
                return;
            foreach (var particles in effect.GetAllInChildren<ParticleSystem>())
                particles.StopEmitting();
            effect.Destroy(1);
        }
    }
}
