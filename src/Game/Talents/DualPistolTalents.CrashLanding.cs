using System.Numerics;

namespace Game;

public partial class DualPistolTalents
{
    /// <summary>
    /// Replaces Dragon Blast if the owner has a certain pet: a ship rises from the ground and rams the enemies in its path. Higher ranks of the pet add cannon
    /// fire and a kraken.
    /// </summary>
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

        /// <summary>How deep below the ground the ship starts and ends.</summary>
        private const float Depth = 5;

        private const float KrakenRadius = 9;

        private readonly QVActor owner = abilities.owner;
        private readonly float bonus = abilities.GetTalentModifierValue(Modifier, 0);

        /// <summary>Base damage of the cannons and the kraken. Calculated when the ability is used, so later changes don't affect it.</summary>
        private readonly float baseDamage = IncreaseBy(abilities.Damage(parameters.power), abilities.GetTalentModifierValue(Modifier, 0));

        private Vector3 forward;

        // The ship's destination and the position of the burning ground. Null if there are no targets; the ship then sails straight ahead.
        private Vector3? destination;
        private Vector3? burningGround;
        private CrashLandingController? ship;

        /// <summary>Makes the ship rise behind the owner while he aims.</summary>
        public void Appear(float charge)
        {
            forward = abilities.Forward;
            ST.AudioManager.PlaySound("CrashLandingSpawn");
            if (abilities.TargetsCenter is { } targets)
                (destination, burningGround) = (targets + forward * 5, owner.Transform.Position + forward * 10);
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
            var (currentForward, start) = (abilities.Forward, owner.Transform.Position);
            abilities.ScorchEarth("CapnSquawkAfterrain", burningGround ?? start + currentForward * 13, forward, 1.5f, bonus);
            if (ship.Alive())
                Sail(ship, destination ?? start + currentForward * 11);
        }

        private void Sail(CrashLandingController movingShip, Vector3 end)
        {
            var shipTransform = movingShip.Transform;
            movingShip.touchTriggerer.OnTouchTriggered += OnShipTouch;
            movingShip.trail.Play();
            shipTransform.TweenRotation(Rotations.Look((end - shipTransform.Position).Flat()), 0.5);
            if (abilities.IsTalentModifierExists(Cannons))
                for (int i = 0; i < Broadsides; i++)
                    abilities.CallAfter(() => FireBroadside(movingShip), i * FlightSeconds / Broadsides);
            if (abilities.IsTalentModifierExists(Kraken))
                abilities.CallAfter(() => SummonKraken(shipTransform), FlightSeconds - 0.5f);
            shipTransform.TweenPosition(end, FlightSeconds).Ease(Ease.InOutSine).OnEnd(() => Sink(movingShip));
        }

        private void OnShipTouch(QVActor actor)
        {
            if (actor.team != CharacterTeam.Player)
                abilities.Deal(actor, IncreaseBy(abilities.Damage(parameters.power), bonus), parameters.talentId);
        }

        private void Sink(CrashLandingController movingShip)
        {
            movingShip.touchTriggerer.OnTouchTriggered -= OnShipTouch;
            movingShip.ship.TweenLocalY(-Depth, 0.35).Ease(Ease.InQuad);
            ScaleWave(movingShip.wave, 0, 0.35).Ease(Ease.InQuad);
            movingShip.Object.Destroy(0.85);
        }

        private static Tween ScaleWave(Transform wave, float size, double seconds) => wave.TweenScale(new Vector3(size, size, wave.LocalScale.Z), seconds);

        private void FireBroadside(CrashLandingController movingShip)
        {
            if (!movingShip.Alive())
                return;
            movingShip.cannons.Play();
            abilities.Bombard(
                movingShip.Transform.Position + forward * 11 + Vector3.UnitY * 0.25f, ST.Percent(baseDamage, abilities.GetTalentModifierValue(Cannons, 0)),
                parameters.talentId);
        }

        private void SummonKraken(Transform shipTransform)
        {
            if (!shipTransform.Alive())
                return;
            var position = shipTransform.Position - forward * 2 + Vector3.UnitY * 0.25f;
            ST.AudioManager.PlaySound("CrashLandingKraken");
            Show(Kraken, position, 2);
            abilities.CallAfter(() => Crush(position), 0.5f);
        }

        private void Crush(Vector3 position)
        {
            ST.AudioManager.PlaySound("MeteorCrash");
            foreach (var enemy in EnemiesAround(position, KrakenRadius))
            {
                abilities.DragTo(enemy, position, 0.35f);
                abilities.Deal(enemy, ST.Percent(baseDamage, abilities.GetTalentModifierValue(Kraken, 0)), parameters.talentId);
            }
        }
    }
}
