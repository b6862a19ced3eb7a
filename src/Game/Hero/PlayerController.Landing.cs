using System.Collections;
using System.Numerics;

namespace Game;

// How the hero arrives in the world.
public partial class PlayerController
{
    private const float PortalHeight = 10;
    private const float PortalSize = 2.25f;
    private const double DustSeconds = 2;

    /// <summary>Drops the hero out of a portal in the sky. Must run as a routine of the hero.</summary>
    public IEnumerator HeroicLanding()
    {
        heroicLanding = true;
        HideHpBar(true);
        Disable(true);
        CancelAttacks();
        HoldInAir();
        bodyTransform.Object.Active = false;

        var sky = Transform.Position + Vector3.UnitY * PortalHeight;
        var portal = ST.ContentManager.InstantiatePrefabNonAsync("PlayerPortal", sky, Quaternion.Identity);
        if (portal is not null)
        {
            portal.Transform.LocalScale = Vector3.Zero;
            portal.Transform.TweenScale(PortalSize, 0.4).Ease(Ease.OutQuad);
        }
        bodyTransform.Position = sky;
        yield return Wait.Seconds(0.5);

        portal?.Transform.TweenScale(0, 0.5).Delay(0.35).Ease(Ease.OutQuad).OnEnd(portal.Destroy);
        bodyTransform.Object.Active = true;
        animator.PlayAnim("HeroicLanding", isForced: true);
        Tweens.Stop(bodyTransform);
        bodyTransform.TweenLocalY(0, 0.9).Ease(Ease.InBack, 3);
        bodyTransform.LocalScale = new(0.05f);
        bodyTransform.TweenScale(bodyScaleCache, 0.35);
        ST.AudioManager.PlaySound("HeroicJump");
        yield return Wait.Seconds(0.9);

        Land();
        yield return Wait.Seconds(0.3);

        bodyTransform.LocalRotation = Quaternion.Identity;
        bodyTransform.LocalPosition = Vector3.Zero;
        heroicLanding = false;
        Disable(false);
        StandAtEase();
        UpdateAnimatorSpeed(stats.GetActualStatCapped(Stat.MovementSpeed));
        HideHpBar(false);
        OnPlayerHeroicLand.Raise();
    }

    /// <summary>Shoots a line to a position and pulls the hero there. Must run as a routine of the hero.</summary>
    public IEnumerator LandOnPosition(Vector3 position)
    {
        Disable(true);
        heroicLanding = true;
        HoldInAir();
        var line = ST.ContentManager.InstantiatePrefabNonAsync("WebLineRenderer", Transform.Position, Quaternion.Identity);
        if (line?.Get<LineRenderer>() is { } web)
        {
            web.Points = [Transform.Position, Transform.Position];
            Tweens.To(web, () => web.Points[1], p => web.Points[1] = p, position, 0.15).Ease(Ease.InOutSine);
            Tweens.To(web, () => web.Points[0], p => web.Points[0] = p, position, 0.6).Delay(0.15).Ease(Ease.InBack, 2);
        }
        yield return Wait.Seconds(0.15);

        animator.PlayAnim("HeroicPull", isForced: true);
        rb.TweenPosition(position, 0.6).Ease(Ease.InBack, 2);
        ST.AudioManager.PlaySound("HeroicJump");
        yield return Wait.Seconds(0.6);

        Land();
        yield return Wait.Seconds(0.1);

        heroicLanding = false;
        Disable(false);
        StandAtEase();
        line?.Destroy();
    }

    /// <summary>Lets the hero stand on the ground, and ends the landing pose. Otherwise he would keep it until he runs.</summary>
    private void StandAtEase()
    {
        HoldBody(this, false);
        SwitchState(Standing);
        if (isDead || playerReviving)
            return;
        // If another landing has ended just before, the hero is already riding again.
        animator.PlayAnim(isUsingMountAnimations ? "MountSit" : "Idle", isForced: true);
        PlayWeaponIdleAnimation();
    }

    private void HoldInAir()
    {
        HideMount(true);
        TiltMarks(Quaternion.Identity);
        rb.Velocity = Vector3.Zero;
        HoldBody(this, true);
    }

    private void Land()
    {
        ST.ContentManager.InstantiatePrefabNonAsync("DustLand", Transform.Position, Quaternion.Identity)?.Destroy(DustSeconds);
        ST.CameraManager.TriggerShake(CameraShake.Small);
        ST.AudioManager.PlaySound("HeroLand");
    }
}
