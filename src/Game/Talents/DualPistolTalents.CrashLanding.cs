using System.Numerics;

namespace Game;

public partial class DualPistolTalents
{
    /// <summary>A ship breaks out of the ground and runs over whoever stands before it. It can fire its cannons and wake a kraken.</summary>
    private void CrashLanding(TalentEffectParams parameters)
    {
        var landing = new ShipLanding(this, parameters);
        QueueShot("DragonBlast", () => this.CallAfter(landing.Launch, RushDelay), landing.Appear, countsAttacks: true);
    }

    private sealed class ShipLanding(DualPistolTalents abilities, TalentEffectParams parameters)
    {
        public const string Modifier = "CapnSquawkCrashLanding";
        private const string Cannons = "CapnSquawkCrashLandingBombard";
        private const string Kraken = "CapnSquawkCrashLandingKraken";

        private const float FlightSeconds = 2.5f;
        private const int Broadsides = 3;

        /// <summary>Below the ground, where the ship comes from and goes.</summary>
        private const float Depth = 5;

        private const float KrakenRadius = 9;

        private readonly QVActor owner = abilities.owner;
        private readonly float bonus = abilities.GetTalentModifierValue(Modifier, 0);

        /// <summary>Damage of cannons and kraken: it keeps the owner's strength from the moment of the call.</summary>
        private readonly float calledDamage = Raised(abilities.Damage(parameters.power), abilities.GetTalentModifierValue(Modifier, 0));

        private Vector3 forward;

        // None without targets: then it goes where the owner looks.
        private Vector3? goal;
        private Vector3? scorches;
        private CrashLandingController? ship;

        /// <summary>It rises behind the owner while he aims.</summary>
        public void Appear(float charge)
        {
            forward = abilities.Forward;
            ST.AudioManager.PlaySound("CrashLandingSpawn");
            if (abilities.TargetsCenter is { } targets)
                (goal, scorches) = (targets + forward * 5, owner.Transform.Position + forward * 10);
            ship = ST.MasteryManager.InstantiateTalentPrefab(
                Modifier, owner.Transform.Position - forward * 7, Rotations.Look(forward))?.Get<CrashLandingController>();
            if (ship is not null)
            {
                ship.ship.TweenLocalY(0, charge).From(-Depth).Ease(Ease.OutBack);
                ScaleWave(ship.wave, 0.5f, charge).From(new Vector3(0, 0, ship.wave.LocalScale.Z)).Ease(Ease.OutBack);
            }
            abilities.GatherAtMuzzle("CapnSquawkCrashLandingCharge", charge);
        }

        public void Launch()
        {
            var (ahead, start) = (abilities.Forward, owner.Transform.Position);
            abilities.ScorchEarth("CapnSquawkAfterrain", scorches ?? start + ahead * 13, forward, 1.5f, bonus);
            if (ship.Alive())
                Sail(ship, goal ?? start + ahead * 11);
        }

        private void Sail(CrashLandingController sailing, Vector3 harbour)
        {
            var way = sailing.Transform;
            sailing.touchTriggerer.OnTouchTriggered += Ram;
            sailing.trail.Play();
            way.TweenRotation(Rotations.Look((harbour - way.Position).Flat()), 0.5);
            if (abilities.IsTalentModifierExists(Cannons))
                for (int i = 0; i < Broadsides; i++)
                    abilities.CallAfter(() => FireBroadside(sailing), i * FlightSeconds / Broadsides);
            if (abilities.IsTalentModifierExists(Kraken))
                abilities.CallAfter(() => WakeKraken(way), FlightSeconds - 0.5f);
            way.TweenPosition(harbour, FlightSeconds).Ease(Ease.InOutSine).OnEnd(() => Sink(sailing));
        }

        private void Ram(QVActor met)
        {
            if (met.team != CharacterTeam.Player)
                abilities.Deal(met, Raised(abilities.Damage(parameters.power), bonus), parameters.talentId);
        }

        private void Sink(CrashLandingController sailing)
        {
            sailing.touchTriggerer.OnTouchTriggered -= Ram;
            sailing.ship.TweenLocalY(-Depth, 0.35).Ease(Ease.InQuad);
            ScaleWave(sailing.wave, 0, 0.35).Ease(Ease.InQuad);
            sailing.Object.Destroy(0.85);
        }

        private static Tween ScaleWave(Transform wave, float size, double seconds) => wave.TweenScale(new Vector3(size, size, wave.LocalScale.Z), seconds);

        private void FireBroadside(CrashLandingController sailing)
        {
            if (!sailing.Alive())
                return;
            sailing.cannons.Play();
            abilities.Bombard(
                sailing.Transform.Position + forward * 11 + Vector3.UnitY * 0.25f, ST.Percent(calledDamage, abilities.GetTalentModifierValue(Cannons, 0)),
                parameters.talentId);
        }

        private void WakeKraken(Transform way)
        {
            if (!way.Alive())
                return;
            var place = way.Position - forward * 2 + Vector3.UnitY * 0.25f;
            ST.AudioManager.PlaySound("CrashLandingKraken");
            Show(Kraken, place, 2);
            abilities.CallAfter(() => Crush(place), 0.5f);
        }

        private void Crush(Vector3 place)
        {
            ST.AudioManager.PlaySound("MeteorCrash");
            foreach (var enemy in EnemiesAround(place, KrakenRadius))
            {
                abilities.DragTo(enemy, place, 0.35f);
                abilities.Deal(enemy, ST.Percent(calledDamage, abilities.GetTalentModifierValue(Kraken, 0)), parameters.talentId);
            }
        }
    }
}
