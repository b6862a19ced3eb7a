using System.Numerics;

namespace Game;

public partial class MagicStaffTalents
{
    private const int GlacialTempestTalent = 137;

    [NotAuthored] public TalentEffectParams glacialTempestParams;

    public void GlacialTempest(TalentEffectParams parameters) => glacialTempestParams = parameters;

    /// <summary>Regularly creates a blizzard that follows enemies. With Glacial Tempest, a weaker one permanently surrounds the owner instead.</summary>
    public void Blizzard(TalentEffectParams parameters) => new HuntingBlizzard(this, parameters).Prepare();

    /// <summary>All storms created by one use of the ability, which lasts until the talents are applied again.</summary>
    private sealed class HuntingBlizzard(MagicStaffTalents abilities, TalentEffectParams parameters)
    {
        // Squared distances within which the first target and later ones are chosen.
        private const float TargetRange = 100;
        private const float ExtendedTargetRange = 175;

        private readonly QVActor owner = abilities.owner;
        private readonly string key = GetDamageSourceKey(parameters.talentId);

        /// <summary>The active storms. There can be several if the cooldown is shorter than the duration.</summary>
        private readonly List<FlamethrowerController> storms = [];

        /// <summary>Whether the storm surrounds the owner instead of following enemies.</summary>
        private bool isTempest;

        private QVActor? target;
        private Vector3 position;
        private Call next;

        public void Prepare()
        {
            // Wait a moment, because talents are often applied several times in a row.
            ScheduleNext(Begin, 1);
            abilities.SubscribeToResets(Reset, includeRebuilds: true);
        }

        /// <summary>Schedules the next step. Replaces one that is still waiting.</summary>
        private void ScheduleNext(Action step, float seconds) => next = abilities.OnceSoon(step, seconds);

        private void Begin()
        {
            isTempest = owner.talents.IsTalentExists(GlacialTempestTalent);
            target = isTempest ? owner : ST.PickRandomEnemy(owner.Transform.Position, TargetRange);
            abilities.updateTick += Follow;
            StartStorm();
        }

        private void StartStorm()
        {
            // Give up the target if the owner has moved too far away from it.
            if (target.Alive() && Vector3.DistanceSquared(target.Transform.Position, owner.Transform.Position) > ExtendedTargetRange)
                target = null;
            position = target.Alive()
                ? target.Transform.Position
                : owner.Transform.Position + owner.Transform.Forward * Rng.Between(-5, 5) + owner.Transform.Right * Rng.Between(-5, 5);
            ST.AudioManager.PlaySound("Blizzard");
            if (ST.MasteryManager.InstantiateTalentPrefab("Blizzard", position)?.Get<FlamethrowerController>() is not { } storm)
                return;
            SetDontDestroyOnLoad(storm.Object);
            storm.triggerInterval = Interval(parameters.everyXSeconds);
            storm.Transform.LocalScale = new(parameters.count + 1.5f, 1, parameters.count + 1.5f);
            storm.OnTriggersStay += Freeze;
            storms.Add(storm);
            if (isTempest)
            {
                // Keep the owner and the ground visible.
                storm.Object.Find("Ground")?.Active = false;
                storm.vfx?.Hollow = 0.65f;
                return;
            }
            abilities.CallAfter(() => End(storm), parameters.duration);
            auraTracker.AddAuraTracker(AuraType.Cooldown, key, duration: parameters.cooldown);
            ScheduleNext(StartStorm, parameters.cooldown);
        }

        private void Follow()
        {
            if (target.Alive())
                position = target.Transform.Position;
            else if (storms.Count > 0)
                target = ST.PickRandomEnemy(owner.Transform.Position, ExtendedTargetRange);
            foreach (var storm in storms)
                if (storm.Alive())
                    storm.Transform.Position = Vector3.Lerp(storm.Transform.Position, position + Vector3.UnitY * 0.1f, MathF.Min(1, Time.Step * 10));
        }

        private void Freeze(Collider collider, FlamethrowerController _)
        {
            if (collider.Get<QVActor>() is { team: CharacterTeam.Enemy } hitActor)
                abilities.Strike(
                    hitActor, isTempest ? ST.Percent(parameters.power, abilities.glacialTempestParams.power) : parameters.power, parameters.talentId);
        }

        private void End(FlamethrowerController storm)
        {
            if (!storms.Remove(storm) || !storm.Alive())
                return;
            storm.OnTriggersStay -= Freeze;
            storm.Object.Name = "BlizzardEnd";
            ShrinkAndDestroy(storm.Transform, 3);
        }

        private void Reset()
        {
            next.Cancel();
            auraTracker.RemoveAuraTracker(key);
            abilities.updateTick -= Follow;
            while (storms.Count > 0)
                End(storms[^1]);
        }
    }
}
