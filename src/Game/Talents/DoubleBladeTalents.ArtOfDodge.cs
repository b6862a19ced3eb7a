namespace Game;

public partial class DoubleBladeTalents
{
    [NotAuthored] public bool artOfDodgeInitialized;

    private TalentEffectParams artOfDodgeParams;

    /// <summary>
    /// The next blow misses for sure, then again after a rest. Every dodge raises a stat for a while. Called again it only changes its strength.
    /// </summary>
    public void ArtOfDodgeEnable(TalentEffectParams parameters)
    {
        artOfDodgeParams = parameters;
        if (!artOfDodgeInitialized)
            new DodgeArt(this).Enable();
    }

    /// <summary>From its first dodge until the talents are reset.</summary>
    private sealed class DodgeArt(DoubleBladeTalents abilities)
    {
        // Entries in the panel of buffs.
        private const int Ready = 0;
        private const int Resting = 1;
        private const int RaisedStat = 2;

        private readonly QVActor owner = abilities.owner;
        private readonly string key = GetDamageSourceKey(abilities.artOfDodgeParams.talentId);
        private bool isGuaranteed;
        private bool isRaised;
        private SceneObject? wisps;

        private TalentEffectParams parameters => abilities.artOfDodgeParams;

        public void Enable()
        {
            abilities.artOfDodgeInitialized = true;
            abilities.HearOfResets(Disable);
            owner.coreAbilities.OnStatAbilityTrigger += OnDodge;
            Guarantee();
        }

        private void Disable()
        {
            if (isGuaranteed)
                TakeBack();
            abilities.artOfDodgeInitialized = false;
            abilities.StopCall(nameof(ArtOfDodgeEnable));
            owner.coreAbilities.OnStatAbilityTrigger -= OnDodge;
            abilities.StopHearingOfResets(Disable);
        }

        private void Guarantee()
        {
            isGuaranteed = owner.coreAbilities.guaranteedDodge = true;
            auraTracker.AddAuraTracker(AuraType.Buff, key, index: Ready);
            wisps = ShowOnOwner("ArtOfDodge");
        }

        private void TakeBack()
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
                TakeBack();
                auraTracker.AddAuraTracker(AuraType.Cooldown, key, duration: parameters.cooldown, index: Resting);
                abilities.CallAfterStringTag(GuaranteeAgain, parameters.cooldown, nameof(ArtOfDodgeEnable));
            }
            if (!isRaised)
                Raise();
        }

        private void GuaranteeAgain()
        {
            ST.AudioManager.PlaySound("ArtOfDodge");
            Guarantee();
        }

        private void Raise()
        {
            isRaised = true;
            ST.AudioManager.PlaySound("DodgeBuff");
            var effect = ShowOnOwner("DodgeBuff");
            auraTracker.AddAuraTracker(
                AuraType.Buff, key, (int)parameters.power, parameters.duration,
                ContentDatabase.GetFormattedStatBonusText(parameters.stat, parameters.power, false),
                RaisedStat);
            abilities.LendStat(parameters.stat, parameters.power, parameters.duration, () =>
            {
                isRaised = false;
                auraTracker.RemoveAuraTracker(key, RaisedStat);
                FadeOut(effect);
            });
        }

        private SceneObject? ShowOnOwner(string template) =>
            ST.MasteryManager.InstantiateTalentPrefab(template, owner.Transform.Position, owner.Transform.Rotation, owner.Transform);

        /// <summary>Nothing new comes out of it, and a moment later it is gone.</summary>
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
