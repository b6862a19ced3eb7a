using System.Numerics;

namespace Game;

public sealed class QVWeaponIronGreatsword : QVMeleeWeapon
{
    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        bool isBackhand = animationEvent?.Number == 1;
        Vector3 forward = owner.Forward, position = OwnerPosition + Vector3.UnitY;
        Slash(position + forward * 0.25f, Rotations.Look(forward), 1.25f, isBackhand);
        if (isBackhand)
            PlaySound("BigBladeSwing", volume: 0.8f, lowestPitch: 0.95f, highestPitch: 0.95f);
        else
            PlaySound("BigBladeSwing", volume: 0.9f);
        if (Sweep(position + forward, SweepRadius(1)))
            PlaySound("bluntsharphit", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
    }
}
