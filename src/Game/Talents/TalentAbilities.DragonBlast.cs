using System.Numerics;

namespace Game;

public partial class TalentAbilities
{
    private const int ScorchedEarthTalent = 113;

    private const float DragonAlpha = 0.625f;

    /// <summary>Seconds between the shot and the rush.</summary>
    private const float RushDelay = 0.15f;

    private const float DragonFlight = 0.35f;
    private const float ShipFlight = 2.5f;

    /// <summary>Below the ground, where the ship comes from.</summary>
    private const float ShipDepth = 5;

    private const float KrakenRadius = 9;

    /// <summary>
    /// A dragon of flames gathers behind the owner and rushes ahead; for some the ground burns where it ends. A pet sends a ship instead, which can
    /// fire its cannons and wake a kraken.
    /// </summary>
    public void DragonBlast(TalentEffectParams parameters)
    {
        bool isShip = IsTalentModifierExists("CapnSquawkCrashLanding");
        float shipBonus = GetTalentModifierValue("CapnSquawkCrashLanding", 0);
        float totalDamage = WithShip(Damage(parameters.power));
        Vector3 forward = default;
        Vector3? shipGoal = null, shipScorches = null;
        DragonBlastDragon? dragon = null;
        CrashLandingController? ship = null;
        Snapper? dragonSnapper = null;
        QueueShot("DragonBlast", Shoot, Appear);

        float WithShip(float damage) => damage + ST.Percent(damage, shipBonus);

        void Appear(float charge)
        {
            forward = Forward;
            if (isShip)
                RaiseShip(charge);
            else
                CallDragon(charge);
            var muzzle = Muzzle;
            var place = muzzle is null ? Center + owner.Transform.Forward * 1.25f : muzzle.Position + muzzle.Forward * 1.25f;
            if (ST.MasteryManager.InstantiateTalentPrefab(isShip ? "CapnSquawkCrashLandingCharge" : "DragonBlastCharge", place, parent: muzzle ?? owner.Transform) is not { } gathering)
                return;
            gathering.Transform.TweenScale(gathering.Transform.LocalScale, charge).From(new Vector3(0.01f));
            gathering.Destroy(charge);
        }

        void RaiseShip(float charge)
        {
            ST.AudioManager.PlaySound("CrashLandingSpawn");
            if (TargetsCenter is { } targets)
                (shipGoal, shipScorches) = (targets + forward * 5, owner.Transform.Position + forward * 10);
            ship = ST.MasteryManager.InstantiateTalentPrefab("CapnSquawkCrashLanding", owner.Transform.Position - forward * 7, Rotations.Look(forward))?.Get<CrashLandingController>();
            if (ship is null)
                return;
            ship.ship.TweenLocalY(0, charge).From(-ShipDepth).Ease(Ease.OutBack);
            ship.wave.TweenScale(new Vector3(0.5f, 0.5f, ship.wave.LocalScale.Z), charge).From(new Vector3(0, 0, ship.wave.LocalScale.Z)).Ease(Ease.OutBack);
        }

        void CallDragon(float charge)
        {
            ST.AudioManager.PlaySound("DragonBlastAppear");
            dragon = ST.MasteryManager.InstantiateTalentPrefab("DragonBlast", Center - forward * 6, owner.Transform.Rotation)?.Get<DragonBlastDragon>();
            if (dragon is null)
                return;
            dragon.skinnedMeshRenderer.OwnMaterial().TweenAlpha(DragonAlpha, 1).From(0);
            dragon.Transform.TweenScale(dragon.Transform.LocalScale, charge).From(new Vector3(0.5f)).Ease(Ease.OutQuad);
            dragon.animator.Speed = AttackPace;
            dragonSnapper = new() { transform = dragon.Transform, matchRotate = true, offset = Vector3.UnitY, backOffset = -6 };
            activeSnappers.Add(dragonSnapper);
            if (!SaveManager.options.sfxOn)
                return;
            dragon.audioSource.Play();
            dragon.audioSource.TweenVolume(0, 0.1).Delay(charge);
        }

        void Shoot()
        {
            if (!isShip)
                ShowAtMuzzle("DragonBlastFire");
            this.CallAfter(Rush, RushDelay);
        }

        void Rush()
        {
            var (ahead, start) = (Forward, owner.Transform.Position);
            var goal = shipGoal ?? start + ahead * 11;
            var scorches = shipScorches ?? start + ahead * 13;
            if (owner.talents.IsTalentExists(ScorchedEarthTalent))
                this.CallAfter(() => Scorch(scorches, isShip ? forward : ahead), isShip ? 1.5f : 0.1f);
            if (isShip)
            {
                if (ship.Alive())
                    Sail(ship, goal);
                return;
            }
            ST.AudioManager.PlaySound("DragonBlastFire");
            Show("DragonBlastGround", start + ahead * 1.5f, 4, Rotations.Look(ahead));
            this.CallAfter(Burst, 0.175f);
            if (dragon.Alive())
                Fly(dragon, goal);
        }

        void Burst()
        {
            var middle = owner.Transform.Position + owner.Transform.Forward * 4.5f;
            foreach (var struck in ST.GameplayManager.GetEnemiesInBox(middle, new(4.25f, 5, 12), owner.Transform.Rotation))
                Strike(struck, parameters.power, parameters.talentId);
            ST.CameraManager.TriggerShake(CameraShake.Medium);
        }

        void Fly(DragonBlastDragon rushing, Vector3 goal)
        {
            rushing.animator.Speed = 1;
            rushing.animator.Play("Rush");
            rushing.vfx.Object.Active = true;
            activeSnappers.Remove(dragonSnapper!);
            rushing.Transform.TweenPosition(goal, DragonFlight).Ease(Ease.OutQuad).OnEnd(() =>
            {
                rushing.vfx.SetParent(null);
                rushing.vfx.Object.Destroy(4);
                rushing.skinnedMeshRenderer.OwnMaterial().TweenAlpha(0, 0.2);
                rushing.Object.Destroy(0.2);
            });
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
                Deal(met, WithShip(Damage(parameters.power)), parameters.talentId);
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
            float damage = ST.Percent(totalDamage, GetTalentModifierValue("CapnSquawkCrashLandingKraken", 0));
            ST.AudioManager.PlaySound("CrashLandingKraken");
            Show("CapnSquawkCrashLandingKraken", place, 2);
            this.CallAfter(
                () =>
                {
                    ST.AudioManager.PlaySound("MeteorCrash");
                    foreach (var enemy in EnemiesAround(place, KrakenRadius))
                    {
                        DragTo(enemy, place, 0.35f);
                        Deal(enemy, damage, parameters.talentId);
                    }
                },
                0.5f);
        }

        void Scorch(Vector3 place, Vector3 ahead)
        {
            if (ST.MasteryManager.InstantiateTalentPrefab(isShip ? "CapnSquawkAfterrain" : "ScorchedEarth", place, Rotations.Look(ahead))?.Get<FlamethrowerController>() is not { } burning)
                return;
            SetDontDestroyOnLoad(burning.Object);
            burning.triggerInterval = Interval(scorchedEarthParams.everyXSeconds);
            burning.OnTriggersStay += Burn;
            this.CallAfter(
                () =>
                {
                    burning.OnTriggersStay -= Burn;
                    DieDown(burning.Transform, 0.4);
                },
                scorchedEarthParams.duration);
        }

        void Burn(Collider met, FlamethrowerController _)
        {
            if (met.Get<QVActor>() is { team: CharacterTeam.Enemy } struck)
                Deal(struck, WithShip(Damage(scorchedEarthParams.power)), ScorchedEarthTalent);
        }
    }
}
