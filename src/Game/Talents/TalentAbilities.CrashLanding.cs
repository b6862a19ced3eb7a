using System.Numerics;

namespace Game;

public partial class TalentAbilities
{
    private const string ShipModifier = "CapnSquawkCrashLanding";
    private const float ShipFlight = 2.5f;

    /// <summary>Below the ground, where the ship comes from.</summary>
    private const float ShipDepth = 5;

    private const float KrakenRadius = 9;

    /// <summary>A ship breaks out of the ground and runs over whoever stands before it. It can fire its cannons and wake a kraken.</summary>
    private void CrashLanding(TalentEffectParams parameters)
    {
        float bonus = GetTalentModifierValue(ShipModifier, 0), totalDamage = Raised(Damage(parameters.power), bonus);
        Vector3 forward = default;
        Vector3? goal = null, scorches = null;
        CrashLandingController? ship = null;
        QueueShot("DragonBlast", () => this.CallAfter(Land, RushDelay), Appear);

        void Appear(float charge)
        {
            forward = Forward;
            ST.AudioManager.PlaySound("CrashLandingSpawn");
            if (TargetsCenter is { } targets)
                (goal, scorches) = (targets + forward * 5, owner.Transform.Position + forward * 10);
            ship = ST.MasteryManager.InstantiateTalentPrefab(ShipModifier, owner.Transform.Position - forward * 7, Rotations.Look(forward))?.Get<CrashLandingController>();
            if (ship is not null)
            {
                ship.ship.TweenLocalY(0, charge).From(-ShipDepth).Ease(Ease.OutBack);
                ship.wave.TweenScale(new Vector3(0.5f, 0.5f, ship.wave.LocalScale.Z), charge).From(new Vector3(0, 0, ship.wave.LocalScale.Z)).Ease(Ease.OutBack);
            }
            GatherAtMuzzle("CapnSquawkCrashLandingCharge", charge);
        }

        void Land()
        {
            var (ahead, start) = (Forward, owner.Transform.Position);
            ScorchEarth("CapnSquawkAfterrain", scorches ?? start + ahead * 13, forward, 1.5f, bonus);
            if (ship.Alive())
                Sail(ship, goal ?? start + ahead * 11);
        }

        void Sail(CrashLandingController sailing, Vector3 goal)
        {
            var way = sailing.Transform;
            sailing.touchTriggerer.OnTouchTriggered += Ram;
            sailing.trail.Play();
            way.TweenRotation(Rotations.Look((goal - way.Position).Flat()), 0.5);
            if (IsTalentModifierExists("CapnSquawkCrashLandingBombard"))
                for (int i = 0; i < 3; i++)
                    this.CallAfter(() => FireBroadside(sailing), i * ShipFlight / 3);
            if (IsTalentModifierExists("CapnSquawkCrashLandingKraken"))
                this.CallAfter(() => WakeKraken(way), ShipFlight - 0.5f);
            way.TweenPosition(goal, ShipFlight).Ease(Ease.InOutSine).OnEnd(() =>
            {
                sailing.touchTriggerer.OnTouchTriggered -= Ram;
                sailing.ship.TweenLocalY(-ShipDepth, 0.35).Ease(Ease.InQuad);
                sailing.wave.TweenScale(new Vector3(0, 0, sailing.wave.LocalScale.Z), 0.35).Ease(Ease.InQuad);
                sailing.Object.Destroy(0.85);
            });
        }

        void Ram(QVActor met)
        {
            if (met.team != CharacterTeam.Player)
                Deal(met, Raised(Damage(parameters.power), bonus), parameters.talentId);
        }

        void FireBroadside(CrashLandingController sailing)
        {
            if (!sailing.Alive())
                return;
            sailing.cannons.Play();
            Bombard(
                sailing.Transform.Position + forward * 11 + Vector3.UnitY * 0.25f,
                ST.Percent(totalDamage, GetTalentModifierValue("CapnSquawkCrashLandingBombard", 0)), parameters.talentId);
        }

        void WakeKraken(Transform way)
        {
            if (!way.Alive())
                return;
            var place = way.Position - forward * 2 + Vector3.UnitY * 0.25f;
            ST.AudioManager.PlaySound("CrashLandingKraken");
            Show("CapnSquawkCrashLandingKraken", place, 2);
            this.CallAfter(() => Crush(place), 0.5f);
        }

        void Crush(Vector3 place)
        {
            ST.AudioManager.PlaySound("MeteorCrash");
            foreach (var enemy in EnemiesAround(place, KrakenRadius))
            {
                DragTo(enemy, place, 0.35f);
                Deal(enemy, ST.Percent(totalDamage, GetTalentModifierValue("CapnSquawkCrashLandingKraken", 0)), parameters.talentId);
            }
        }
    }
}
