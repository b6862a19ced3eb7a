using System.Numerics;

namespace Game;

public partial class DualPistolTalents
{
    private const int SecondEyeTalent = 114;

    [NotAuthored] public bool eyeInTheSkyOnCooldown;

    /// <summary>Somebody above watches over the owner and burns one enemy after the other; some have two such friends.</summary>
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
        // The first one hangs to the left of the camera, the second to its right.
        int side = isDuoBeam ? 1 : -1;
        var offset = (view.Up - view.Forward + view.Right * side) * 1.5f;
        var eye = Make(isDuoBeam ? "EyeInTheSkyDuo" : "EyeInTheSky", view.Position + offset).Transform;
        SetDontDestroyOnLoad(eye.Object);
        new WatchingEye(this, parameters, eye, new() { transform = eye, snapTo = view, offset = offset, isLerpPosition = true }).Open(side);
    }

    private sealed class WatchingEye(DualPistolTalents abilities, TalentEffectParams parameters, Transform eye, Snapper snapper)
    {
        private const float BeamRadius = 2;

        /// <summary>Seconds that it looks at one enemy.</summary>
        private const float Patience = 1;

        // Squared.
        private const float Range = 100;
        private const float FarRange = 175;

        private readonly QVActor owner = abilities.owner;
        private readonly float interval = Interval(parameters.everyXSeconds);
        private readonly LineRenderer? beam = eye.Object.GetInChildren<LineRenderer>();
        private readonly Transform? mark = eye.Object.Find("Aim")?.Transform;
        private float sinceStrike;
        private float sinceChoice;
        private Enemy? target;
        private Vector3 seen;

        public void Open(int side)
        {
            ST.AudioManager.PlaySound("EyeInTheSky");
            target = ST.PickRandomEnemy(owner.Transform.Position, Range);
            seen = target?.Transform.Position ?? owner.Transform.Position - owner.Transform.Forward * 5 + owner.Transform.Right * (5 * side);
            eye.LookAt(seen);
            abilities.activeSnappers.Add(snapper);
            abilities.updateTick += Watch;
            abilities.CallAfter(Close, parameters.duration);
        }

        private void Watch()
        {
            if (target.Alive())
                seen = target.Transform.Position;
            else
            {
                // It closes when nobody is left.
                target = ST.PickRandomEnemy(owner.Transform.Position, FarRange);
                if (eye.Alive())
                    eye.Object.Active = target is not null;
            }
            if (eye.Alive())
                Point(seen - eye.Position);
            if (IsOver(ref sinceStrike, interval))
                abilities.StrikeArea(seen, BeamRadius, parameters.power, parameters.talentId);
            if (IsOver(ref sinceChoice, Patience))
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

        private void Point(Vector3 way)
        {
            eye.Rotation = Quaternion.Slerp(eye.Rotation, Rotations.Look(way), MathF.Min(1, 2 * Time.Step));
            beam?.SetPoints(Vector3.Zero, Vector3.UnitZ * way.Length());
            if (mark is not null)
                (mark.Position, mark.Rotation) = (eye.Position + eye.Forward * way.Length(), Quaternion.Identity);
        }

        private void Close()
        {
            abilities.updateTick -= Watch;
            abilities.activeSnappers.Remove(snapper);
            DieDown(eye, 2);
        }
    }
}
