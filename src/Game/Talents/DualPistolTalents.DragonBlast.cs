using System.Numerics;

namespace Game;

// Dragon Blast. A pet can replace its dragon with a ship: see DualPistolTalents.CrashLanding.cs.
public partial class DualPistolTalents
{
    private const int ScorchedEarthTalent = 113;

    /// <summary>Seconds between the shot and the rush.</summary>
    private const float RushDelay = 0.15f;

    /// <summary>Summons a flaming dragon that rushes through the enemies in front of the owner. Another talent sets the ground on fire.</summary>
    public void DragonBlast(TalentEffectParams parameters)
    {
        if (IsTalentModifierExists(ShipLanding.Modifier))
        {
            CrashLanding(parameters);
            return;
        }
        var dragon = new RushingDragon(this, parameters);
        QueueShot("DragonBlast", dragon.Shoot, dragon.Appear, countsAttacks: true);
    }

    private sealed class RushingDragon(DualPistolTalents abilities, TalentEffectParams parameters)
    {
        private const float Alpha = 0.625f;
        private const float FlightSeconds = 0.35f;

        private readonly QVActor owner = abilities.owner;
        private readonly Snapper snapper = new() { matchRotate = true, offset = Vector3.UnitY, backOffset = -6 };
        private DragonBlastDragon? dragon;

        /// <summary>Makes the dragon appear behind the owner while he aims.</summary>
        public void Appear(float charge)
        {
            ST.AudioManager.PlaySound("DragonBlastAppear");
            dragon = ST.MasteryManager.InstantiateTalentPrefab(
                "DragonBlast", abilities.Center - abilities.Forward * 6, owner.Transform.Rotation)?.Get<DragonBlastDragon>();
            if (dragon is not null)
                Follow(dragon, charge);
            abilities.GatherAtMuzzle("DragonBlastCharge", charge);
        }

        private void Follow(DragonBlastDragon gathering, float charge)
        {
            gathering.skinnedMeshRenderer.OwnMaterial().TweenAlpha(Alpha, 1).From(0);
            gathering.Transform.TweenScale(gathering.Transform.LocalScale, charge).From(new Vector3(0.5f)).Ease(Ease.OutQuad);
            gathering.animator.Speed = abilities.AttackSpeedFactor;
            snapper.transform = gathering.Transform;
            abilities.activeSnappers.Add(snapper);
            if (!SaveManager.options.sfxOn)
                return;
            gathering.audioSource.Volume = AudioManager.EffectVolume;
            gathering.audioSource.Play();
            gathering.audioSource.TweenVolume(0, 0.1).Delay(charge);
        }

        public void Shoot()
        {
            abilities.ShowAtMuzzle("DragonBlastFire");
            abilities.CallAfter(Rush, RushDelay);
        }

        private void Rush()
        {
            var (forward, start) = (abilities.Forward, owner.Transform.Position);
            abilities.ScorchEarth("ScorchedEarth", start + forward * 13, forward, 0.1f);
            ST.AudioManager.PlaySound("DragonBlastFire");
            Show("DragonBlastGround", start + forward * 1.5f, 4, Rotations.Look(forward));
            abilities.CallAfter(Burst, 0.175f);
            if (dragon.Alive())
                Fly(dragon, start + forward * 11);
        }

        private void Burst()
        {
            var middle = owner.Transform.Position + owner.Transform.Forward * 4.5f;
            foreach (var hitActor in ST.GameplayManager.GetEnemiesInBox(middle, new(4.25f, 5, 12), owner.Transform.Rotation))
                abilities.Strike(hitActor, parameters.power, parameters.talentId);
            ST.CameraManager.TriggerShake(CameraShake.Medium);
        }

        private void Fly(DragonBlastDragon rushing, Vector3 destination)
        {
            rushing.animator.Speed = 1;
            rushing.animator.Play("Rush");
            rushing.vfx.Object.Active = true;
            abilities.activeSnappers.Remove(snapper);
            rushing.Transform.TweenPosition(destination, FlightSeconds).Ease(Ease.OutQuad).OnEnd(() =>
            {
                rushing.vfx.SetParent(null);
                rushing.vfx.Object.Destroy(4);
                rushing.skinnedMeshRenderer.OwnMaterial().TweenAlpha(0, 0.2);
                rushing.Object.Destroy(0.2);
            });
        }
    }

    /// <summary>Shows a light that grows in front of the pistols until the shot.</summary>
    private void GatherAtMuzzle(string template, float charge)
    {
        var muzzle = Muzzle;
        var position = muzzle is null ? Center + owner.Transform.Forward * 1.25f : muzzle.Position + muzzle.Forward * 1.25f;
        if (ST.MasteryManager.InstantiateTalentPrefab(template, position, parent: muzzle ?? owner.Transform) is not { } gathering)
            return;
        gathering.Transform.TweenScale(gathering.Transform.LocalScale, charge).From(new Vector3(0.01f));
        gathering.Destroy(charge);
    }

    /// <summary>Sets the ground on fire after a delay, if the owner has learned the talent for it.</summary>
    /// <param name="bonus">Damage bonus in percent.</param>
    private void ScorchEarth(string template, Vector3 position, Vector3 forward, float delay, float bonus = 0)
    {
        if (owner.talents.IsTalentExists(ScorchedEarthTalent))
            this.CallAfter(Scorch, delay);

        void Scorch()
        {
            if (ST.MasteryManager.InstantiateTalentPrefab(template, position, Rotations.Look(forward))?.Get<FlamethrowerController>() is not { } burning)
                return;
            SetDontDestroyOnLoad(burning.Object);
            burning.triggerInterval = Interval(scorchedEarthParams.everyXSeconds);
            burning.OnTriggersStay += Burn;
            this.CallAfter(
                () =>
                {
                    burning.OnTriggersStay -= Burn;
                    ShrinkAndDestroy(burning.Transform, 0.4);
                },
                scorchedEarthParams.duration);
        }

        void Burn(Collider collider, FlamethrowerController _)
        {
            if (collider.Get<QVActor>() is { team: CharacterTeam.Enemy } hitActor)
                Deal(hitActor, IncreaseBy(Damage(scorchedEarthParams.power), bonus), ScorchedEarthTalent);
        }
    }
}
