using System.Numerics;

namespace Game;

public partial class MagicStaffTalents
{
    private const int GlacialTempestTalent = 137;

    [NotAuthored] public TalentEffectParams glacialTempestParams;

    public void GlacialTempest(TalentEffectParams parameters) => glacialTempestParams = parameters;

    /// <summary>A storm hunts enemies, again and again; for some it is weaker, but stays around the owner for good.</summary>
    public void Blizzard(TalentEffectParams parameters) => new HuntingBlizzard(this, parameters).Prepare();

    /// <summary>All storms of one call, until the talents are applied anew.</summary>
    private sealed class HuntingBlizzard(MagicStaffTalents abilities, TalentEffectParams parameters)
    {
        // It looks for its first victim nearby, for the next ones a little farther. Squared.
        private const float Sight = 100;
        private const float FarSight = 175;

        private readonly QVActor owner = abilities.owner;
        private readonly string key = GetDamageSourceKey(parameters.talentId);

        /// <summary>Several follow one another while a cooldown is short; each ends by itself.</summary>
        private readonly List<FlamethrowerController> storms = [];

        /// <summary>Whether it stays around the owner.</summary>
        private bool isTempest;

        private QVActor? target;
        private Vector3 place;

        public void Prepare()
        {
            // Talents are often applied several times in a row.
            CallNext(Begin, 1);
            abilities.HearOfResets(Reset, alsoOfRebuilds: true);
        }

        /// <summary>One call waits at a time, whichever storm asked for it.</summary>
        private void CallNext(Action step, float seconds) => abilities.OnceSoon(nameof(Blizzard), step, seconds);

        private void Begin()
        {
            isTempest = owner.talents.IsTalentExists(GlacialTempestTalent);
            target = isTempest ? owner : ST.PickRandomEnemy(owner.Transform.Position, Sight);
            abilities.updateTick += Follow;
            Rage();
        }

        private void Rage()
        {
            // Each storm hunts where the owner is now, not whom he has left behind.
            if (target.Alive() && Vector3.DistanceSquared(target.Transform.Position, owner.Transform.Position) > FarSight)
                target = null;
            place = target.Alive()
                ? target.Transform.Position
                : owner.Transform.Position + owner.Transform.Forward * Rng.Between(-5, 5) + owner.Transform.Right * Rng.Between(-5, 5);
            ST.AudioManager.PlaySound("Blizzard");
            if (ST.MasteryManager.InstantiateTalentPrefab("Blizzard", place)?.Get<FlamethrowerController>() is not { } storm)
                return;
            SetDontDestroyOnLoad(storm.Object);
            storm.triggerInterval = Interval(parameters.everyXSeconds);
            storm.Transform.LocalScale = new(parameters.count + 1.5f, 1, parameters.count + 1.5f);
            storm.OnTriggersStay += Freeze;
            storms.Add(storm);
            if (isTempest)
            {
                // One shall still see the owner and the land.
                storm.Object.Find("Ground")?.Active = false;
                storm.vfx?.Hollow = 0.65f;
                return;
            }
            abilities.CallAfter(() => End(storm), parameters.duration);
            auraTracker.AddAuraTracker(AuraType.Cooldown, key, duration: parameters.cooldown);
            CallNext(Rage, parameters.cooldown);
        }

        private void Follow()
        {
            if (target.Alive())
                place = target.Transform.Position;
            else if (storms.Count > 0)
                target = ST.PickRandomEnemy(owner.Transform.Position, FarSight);
            foreach (var storm in storms)
                if (storm.Alive())
                    storm.Transform.Position = Vector3.Lerp(storm.Transform.Position, place + Vector3.UnitY * 0.1f, MathF.Min(1, Time.Step * 10));
        }

        private void Freeze(Collider met, FlamethrowerController _)
        {
            if (met.Get<QVActor>() is { team: CharacterTeam.Enemy } struck)
                abilities.Strike(
                    struck, isTempest ? ST.Percent(parameters.power, abilities.glacialTempestParams.power) : parameters.power, parameters.talentId);
        }

        private void End(FlamethrowerController storm)
        {
            if (!storms.Remove(storm) || !storm.Alive())
                return;
            storm.OnTriggersStay -= Freeze;
            storm.Object.Name = "BlizzardEnd";
            DieDown(storm.Transform, 3);
        }

        private void Reset()
        {
            abilities.StopHearingOfResets(Reset);
            abilities.StopCall(nameof(Blizzard));
            auraTracker.RemoveAuraTracker(key);
            abilities.updateTick -= Follow;
            while (storms.Count > 0)
                End(storms[^1]);
        }
    }
}
