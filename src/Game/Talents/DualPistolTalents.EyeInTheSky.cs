using System.Numerics;

namespace Game;

public partial class DualPistolTalents
{
    private const int SecondEyeTalent = 114;

    [NotAuthored] public bool eyeInTheSkyOnCooldown;

    /// <summary>Summons an eye in the sky whose beam burns one enemy after another. Another talent adds a second eye.</summary>
    public void EyeInTheSky(TalentEffectParams parameters)
    {
        if (eyeInTheSkyOnCooldown)
            return;
        eyeInTheSkyOnCooldown = true;
        auraTracker.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey(parameters.talentId), duration: parameters.cooldown);
        this.CallAfter(() => eyeInTheSkyOnCooldown = false, parameters.cooldown);
        SpawnEyeInTheSky(parameters, isDuoBeam: false);
        if (owner.talents.IsTalentExists(SecondEyeTalent))
            this.CallAfter(() => SpawnEyeInTheSky(parameters with { talentId = SecondEyeTalent }, isDuoBeam: true), 0.25f);
    }

    private void SpawnEyeInTheSky(TalentEffectParams parameters, bool isDuoBeam)
    {
        if (GameCamera.World.OrNull()?.Transform is not { } view)
            return;
        // The first eye is to the left of the camera, the second to its right.
        int side = isDuoBeam ? 1 : -1;
        var offset = (view.Up - view.Forward + view.Right * side) * 1.5f;
        var eye = CreateObject(isDuoBeam ? "EyeInTheSkyDuo" : "EyeInTheSky", view.Position + offset).Transform;
        SetDontDestroyOnLoad(eye.Object);
        new WatchingEye(this, parameters, eye, new() { transform = eye, snapTo = view, offset = offset, isLerpPosition = true }).Open(side);
    }

    private sealed class WatchingEye(DualPistolTalents abilities, TalentEffectParams parameters, Transform eye, Snapper snapper)
    {
        private const float BeamRadius = 2;

        /// <summary>Seconds between changes of target.</summary>
        private const float TargetSeconds = 1;

        // Squared distances within which the eye finds enemies. `ExtendedRange` applies when its target has died or disappeared.
        private const float Range = 100;
        private const float ExtendedRange = 175;

        private readonly QVActor owner = abilities.owner;
        private readonly float interval = Interval(parameters.everyXSeconds);
        private readonly LineRenderer? beam = eye.Object.GetInChildren<LineRenderer>();
        private readonly Transform? aimMarker = eye.Object.Find("Aim")?.Transform;
        private float sinceHit;
        private float sinceChoice;
        private Enemy? target;
        private Vector3 aimPosition;

        public void Open(int side)
        {
            ST.AudioManager.PlaySound("EyeInTheSky");
            target = ST.PickRandomEnemy(owner.Transform.Position, Range);
            aimPosition = target?.Transform.Position ?? owner.Transform.Position - owner.Transform.Forward * 5 + owner.Transform.Right * (5 * side);
            eye.LookAt(aimPosition);
            abilities.activeSnappers.Add(snapper);
            abilities.updateTick += Watch;
            abilities.CallAfter(Close, parameters.duration);
        }

        private void Watch()
        {
            if (target.Alive())
                aimPosition = target.Transform.Position;
            else
            {
                // The target is gone. Choose another one, and hide the eye while there is none.
                target = ST.PickRandomEnemy(owner.Transform.Position, ExtendedRange);
                if (eye.Alive())
                    eye.Object.Active = target is not null;
            }
            if (eye.Alive())
                Point(aimPosition - eye.Position);
            if (IsOver(ref sinceHit, interval))
                abilities.StrikeArea(aimPosition, BeamRadius, parameters.power, parameters.talentId);
            if (IsOver(ref sinceChoice, TargetSeconds))
                target = ST.PickRandomEnemy(owner.Transform.Position, Range);
        }

        private static bool IsOver(ref float elapsed, float seconds)
        {
            elapsed += Time.Step;
            if (elapsed < seconds)
                return false;
            elapsed = 0;
            return true;
        }

        private void Point(Vector3 direction)
        {
            eye.Rotation = Quaternion.Slerp(eye.Rotation, Rotations.Look(direction), MathF.Min(1, 2 * Time.Step));
            beam?.SetPoints(Vector3.Zero, Vector3.UnitZ * direction.Length());
            if (aimMarker is not null)
            {
                aimMarker.Position = eye.Position + eye.Forward * direction.Length();
                aimMarker.Rotation = Quaternion.Identity;
            }
        }

        private void Close()
        {
            abilities.updateTick -= Watch;
            abilities.activeSnappers.Remove(snapper);
            ShrinkAndDestroy(eye, 2);
        }
    }
}
