using System.Numerics;

namespace Game;

// Visual effects for the auras that talents grant to their owner.
public partial class TalentAbilities
{
    // Keys of the auras in the aura tracker.
    public const string EnrageAuraKey = "Talent_9";
    public const string DarkPactAuraKey = "Talent_218";
    public const string MasterAssasinAuraKey = "Talent_87";
    public const string ValorAuraKey = "Talent_174";
    public const string FuryAuraKey = "Talent_175";
    public const string DefensiveStanceKey = "Talent_191";

    private readonly AuraVisual[] auraVisuals =
    [
        new("Enrage", "Enrage", EnrageAuraKey, 0.5f),
        new("MasterAssasinCritChance", "Shadows", MasterAssasinAuraKey, 0.5f),
        new("ValorAura", "ValorAura", ValorAuraKey, 0.05f),
        new("FuryAura", "FuryAura", FuryAuraKey, 0.05f),
        new("DefensiveStance", "DefensiveStance", DefensiveStanceKey, 1.2f),
        new("DarkPact", "DarkPact", DarkPactAuraKey, 0.5f) { isRecreated = true },
    ];

    private sealed class AuraVisual(string aura, string template, string hudKey, float height)
    {
        public readonly string aura = aura;
        public readonly string template = template;
        public readonly string hudKey = hudKey;
        public readonly Snapper snapper = new() { offset = Vector3.UnitY * height };

        /// <summary>Whether the visual effect is destroyed when the aura ends. Otherwise it is only hidden and reused.</summary>
        public bool isRecreated;

        public bool isOn;
    }

    public void ProcessAuraStart(string auraName)
    {
        if (Array.Find(auraVisuals, visual => visual.aura == auraName) is not { isOn: false } visual)
            return;
        visual.isOn = true;
        auraTracker.AddAuraTracker(AuraType.Buff, visual.hudKey);
        if (!visual.snapper.transform.Alive())
        {
            if (ST.MasteryManager.InstantiateTalentPrefab(visual.template, owner.Transform.Position) is not { } effect)
                return;
            SetDontDestroyOnLoad(effect);
            visual.snapper.transform = effect.Transform;
        }
        activeSnappers.Add(visual.snapper);
        Tweens.Stop(visual.snapper.transform);
        visual.snapper.transform.LocalScale = Vector3.One;
        visual.snapper.transform.Object.Active = true;
    }

    public void ProcessAuraEnd(string auraName)
    {
        if (Array.Find(auraVisuals, visual => visual.aura == auraName) is { } visual)
            End(visual);
    }

    /// <summary>Ends the visual effects. The auras themselves end with the talent effects that granted them.</summary>
    public void TalentsReset()
    {
        foreach (var visual in auraVisuals)
            End(visual);
    }

    private void End(AuraVisual visual)
    {
        if (!visual.isOn)
            return;
        visual.isOn = false;
        auraTracker.RemoveAuraTracker(visual.hudKey);
        activeSnappers.Remove(visual.snapper);
        if (!visual.snapper.transform.Alive())
            return;
        var effect = visual.snapper.transform.Object;
        if (visual.isRecreated)
        {
            effect.Destroy();
            // The destroyed object still exists until the end of the frame, and the aura could start again before then.
            visual.snapper.transform = null;
        }
        else
            effect.Transform.TweenScale(0, 0.2).OnEnd(() => effect.Active = false);
    }
}
