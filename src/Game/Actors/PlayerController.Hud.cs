using System.Numerics;

namespace Game;

// What shows the hero's condition: his bar, the red edges, the attack ring, the feel of a hit, notices above him.
public partial class PlayerController
{
    private const float BarHeight = 4;
    private const float BarHeightOnMount = 6.25f;
    private const float BarDepth = -3;
    private const float BarScaleBelow = 1.25f;
    private const float VignetteStart = 0.45f;

    private static readonly Color calmRing = new(0.65f, 1, 0.65f, 0.075f);
    private static readonly Color combatRing = new(1, 0.65f, 0.65f, 0.075f);

    public override void AddHpBar()
    {
        if (!this.Alive() || hpBar.Alive()
            || ST.ContentManager.InstantiatePrefabNonAsync("HpBar", Transform.Position, Quaternion.Identity)?.Get<HpBarController>() is not { } bar)
            return;
        hpBar = bar;
        bar.ignoreFullHpHide = bar.ignoreText = true;
        bar.Transform.SetParent(null);
        bar.Object.SetLayerOfTree(Layer.RenderFront0);
        bar.Object.SurvivesSceneLoads = true;
        bar.ownerTransform = Transform;
        bar.forPlayer = true;
        // On the red of other bars green is nearly black, and yellow is red.
        bar.hpBarFill.Panel = "BarWhite";
        bar.SetPos();
        UpdateHpBar();
    }

    public override void UpdateHpBar()
    {
        if (!hpBar.Alive())
            return;
        bool isBelow = SaveManager.options.showPlayerHealthBarBelow;
        hpBar.upOffset = isBelow ? BarDepth : isUsingMountAnimations ? BarHeightOnMount : BarHeight;
        hpBar.Transform.LocalScale = new(isBelow ? BarScaleBelow : 1);
        base.UpdateHpBar();
    }

    public void HideHpBar(bool hide)
    {
        if (!hpBar.Alive())
            return;
        hpBar.hidden = hide;
        hpBar.Object.Active = !hide;
    }

    /// <summary>Follows the player's choices.</summary>
    private void CheckForOptionStatus()
    {
        if (SaveManager.options.showPlayerHealthBar)
        {
            AddHpBar();
            UpdateHpBar();
        }
        else
            RemoveHpBar();
    }

    /// <summary>The edges of the screen redden as life runs out.</summary>
    private void HpCheck()
    {
        if (ST.GameplayManager.gamePaused || isDead)
            return;
        float left = stats.GetActualStatCapped(Stat.CurrentHp) / stats.GetActualStatCapped(Stat.MaxHp);
        ShowDanger(Maths.Lerp(currentVignetteAlpha, left <= VignetteStart ? MathF.Min(1, (0.55f - left) * 2) : 0, Time.Step * 5));
    }

    /// <summary>The red rim of the picture.</summary>
    private void ShowDanger(float alpha)
    {
        currentVignetteAlpha = alpha;
        ST.GameplayManager.hpVignette.OrNull()?.Alpha = alpha;
    }

    private void HandleAttackDistance()
    {
        if (!attackYardTransform.Alive())
            return;
        attackYardTransform.Object.Active = SaveManager.options.attackRangeCircleOn && !isDead;
        attackYardTransform.Position = Transform.Position + new Vector3(0, 0.05f, 0);
        if (!attackYardRenderer.Alive())
            return;
        bool hasTargets = targeter.activeTargets.Count > 0;
        if (hasTargets != isInCombat)
        {
            isInCombat = hasTargets;
            attackYardRenderer.Color = hasTargets ? combatRing : calmRing;
        }
        float radius = MathF.Sqrt(targeter.targetDistance);
        if (MathF.Abs(attackYardRenderer.Radius - radius) > 0.01f)
            attackYardRenderer.Radius = radius;
    }

    /// <summary>A hit is felt, and for a moment nothing else can hurt.</summary>
    public override void OnTakeDamage(QVActor? damager, float amount, DamageInfo? damageInfo)
    {
        if (amount >= 1)
        {
            ST.AudioManager.PlaySound("PlayerGetHit");
            ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
            ST.GameplayManager.hapticController.Haptic();
            ST.UIManager.Pulse(new Color(1, 0, 0, 0.35f));
        }
        gracePeriodForDamageTaken = true;
        this.CallAfter(() => gracePeriodForDamageTaken = false, ST.GameplayManager.Rules.graceSeconds);
    }

    /// <summary>A notice above the hero; further ones wait for a while.</summary>
    /// <param name="isLogged">It is written into the feed, too.</param>
    /// <param name="beside">What it follows; the hero when none.</param>
    public void NotificationWithDelay(string text, bool isLogged = true, Transform? beside = null)
    {
        if (notificationActive || isDisabled || isDead)
            return;
        notificationActive = true;
        this.CallAfter(() => notificationActive = false, 4.5f);
        Notice(text, Color.White, 2.75f, 7.75f, isLogged, beside);
    }

    public void InventoryFullError()
    {
        if (inventoryFullErrorCooldown)
            return;
        inventoryFullErrorCooldown = true;
        this.CallAfter(() => inventoryFullErrorCooldown = false, 1.5f);
        Notice(ST.Text("inventory_full"), Color.Red, 1.5f, 8);
    }

    private void Notice(string text, Color color, float duration, float size, bool isLogged = true, Transform? beside = null) =>
        ST.FloatingTextManager.ShowFloatingText(
            (beside ?? Transform).Position, text, duration, size, color: color, type: FloatingTextType.Notification, snapTo: beside,
            ignorePlayerNotification: !isLogged);
}
