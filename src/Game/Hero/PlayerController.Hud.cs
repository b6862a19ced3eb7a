using System.Numerics;

namespace Game;

// Shows the hero's condition: his health bar, the red edges of the screen, the attack ring, the effects of a hit, and messages above him.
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
        // This fill is white, so that any color can be applied to it. On the red fill of other bars, green would be nearly black, and yellow would be red.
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

    /// <summary>Applies the player's options for the health bar.</summary>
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

    /// <summary>Makes the edges of the screen red when the hero's health is low.</summary>
    private void HpCheck()
    {
        if (ST.GameplayManager.gamePaused || isDead)
            return;
        float remaining = stats.GetActualStatCapped(Stat.CurrentHp) / stats.GetActualStatCapped(Stat.MaxHp);
        ShowDanger(Maths.Lerp(currentVignetteAlpha, remaining <= VignetteStart ? MathF.Min(1, (0.55f - remaining) * 2) : 0, Time.Step * 5));
    }

    /// <summary>Sets the opacity of the red edges of the screen.</summary>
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

    // Hits only push the hero's body a little, because the player steers him.
    protected override float BodySize => 2.5f;

    /// <summary>Shows the effects of the hit, and protects the hero from further damage for a moment.</summary>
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

    /// <summary>Shows a message above the hero. For a few seconds afterward, other messages are ignored.</summary>
    /// <param name="isLogged">Whether to add the text to the notification feed as well.</param>
    /// <param name="beside">The object that the text follows, or null for the hero.</param>
    public void NotificationWithDelay(string text, bool isLogged = true, Transform? beside = null)
    {
        if (notificationActive || isDisabled || isDead)
            return;
        notificationActive = true;
        this.CallAfter(() => notificationActive = false, 4.5f);
        ShowMessage(text, Color.White, FloatingText.DurationFor(text, atLeast: 2.75f), 7.75f, isLogged, beside);
    }

    public void InventoryFullError()
    {
        if (inventoryFullErrorCooldown)
            return;
        inventoryFullErrorCooldown = true;
        this.CallAfter(() => inventoryFullErrorCooldown = false, 1.5f);
        ShowMessage(ST.Text("inventory_full"), Color.Red, 1.5f, 8);
    }

    private void ShowMessage(string text, Color color, float duration, float size, bool isLogged = true, Transform? beside = null) =>
        ST.FloatingTextManager.ShowFloatingText(
            (beside ?? Transform).Position, text, duration, size, color: color, type: FloatingTextType.Notification, snapTo: beside,
            ignorePlayerNotification: !isLogged);
}
