using System.Numerics;

namespace Game;

/// <summary>Shows the name, health, stagger meter and state of the current boss. Only active during a boss fight.</summary>
public class BossHeaderController : Component
{
    private const float barHeight = 60, barWidthAtZero = 20, barWidthAtMax = 875;

    /// <summary>Vertical offset of the bar in game modes with a tall header.</summary>
    private const float TallHeaderOffset = -65;

    private const float SlideDistance = 50;
    private const float SlideSeconds = 0.5f;

    /// <summary>How long lost health stays fully visible, in seconds. Afterward, it shrinks exponentially at <see cref="LagRate"/> per second.</summary>
    private const float LagSeconds = 0.35f;

    private const float LagRate = 7;

    /// <summary>Lost health that is still visible, as a fraction (0 to 1) of the bar. If there is less than this, the next hit starts a new delay.</summary>
    private const float MinLag = 0.005f;

    /// <summary>Not used by the code.</summary>
    public Image barFillBg = null!;
    public Image barFillProgress = null!;
    public Image barImmune = null!;

    /// <summary>Shows the health that was just lost.</summary>
    public Image barLag = null!;

    public Image face = null!;

    public Label bossInfoText = null!;
    public Label hpText = null!;
    public Label bossStunnedText = null!;
    public Label berserkText = null!;
    public Label textImmune = null!;
    public Slider staggerSlider = null!;

    public CanvasGroup canvasGroup = null!;

    [NotAuthored] public Vector2 startAnchoredPosition;
    [NotAuthored] public Vector2 startAnchoredPositionBossName;
    [NotAuthored] public Vector2 startberserkAnchoredPosition;

    [NotAuthored] public EnemyBoss? boss;

    private float shownHealth, shownMaxHealth, lag, lagWait;

    private static RectTransform PlaceOf(Component part) => (RectTransform)part.Transform;

    protected override void Created()
    {
        startAnchoredPosition = PlaceOf(canvasGroup).AnchoredPosition;
        startAnchoredPositionBossName = PlaceOf(bossInfoText).AnchoredPosition;
        startberserkAnchoredPosition = PlaceOf(berserkText).AnchoredPosition;
    }

    protected override void Activated()
    {
        var place = PlaceOf(canvasGroup);
        Tweens.Stop(canvasGroup);
        Tweens.Stop(place);
        canvasGroup.TweenAlpha(1, SlideSeconds).From(0).RealTime();
        bool hasTallHeader = ST.GameplayManager.Rules.header == ModeHeader.Tall;
        PlaceOf(bossInfoText).AnchoredPosition = hasTallHeader ? startberserkAnchoredPosition : startAnchoredPositionBossName;
        PlaceOf(berserkText).AnchoredPosition = startberserkAnchoredPosition - (hasTallHeader ? new Vector2(0, 50) : Vector2.Zero);
        var goal = startAnchoredPosition + new Vector2(0, hasTallHeader ? TallHeaderOffset : 0);
        place.TweenAnchored(goal, SlideSeconds).From(goal - new Vector2(0, SlideDistance)).Ease(Ease.OutCubic).RealTime();
        Clock?.MakeRoomForBoss(true);
    }

    protected override void Deactivated() => Clock?.MakeRoomForBoss(false);

    private static HeaderTimeLeftController? Clock => ST.UIManager.OrNull()?.headerController.OrNull()?.timeLeftController;

    /// <summary>Shows a boss in the bar.</summary>
    public void UpdateBar(EnemyBoss boss)
    {
        this.boss = boss;
        bossInfoText.Text = $"{boss.bossName}  {ST.Text("abbr_level")} {(boss.shownLevel > 0 ? boss.shownLevel : boss.level)}";
        ST.UIManager.SetSpriteAsync(face, ST.EnemyManager.GetEnemyIconKey(boss.type));
        shownMaxHealth = lag = 0;
        ShowHealth(boss);
    }

    protected override void Frame()
    {
        if (!boss.Alive())
        {
            Object.Active = false;
            return;
        }
        berserkText.Object.Active = boss.isBerserk;
        ShowStagger(boss);
        bool isImmune = !boss.IsDead && !boss.CanTakeDamage;
        textImmune.Object.Active = barImmune.Object.Active = isImmune;
        hpText.Object.Active = !isImmune;
        ShowHealth(boss);
    }

    private void ShowStagger(EnemyBoss boss)
    {
        staggerSlider.SetSilently(boss.currentStagger);
        if (bossStunnedText.Object.Active == boss.isStaggered)
            return;
        bossStunnedText.Object.Active = boss.isStaggered;
        Tweens.Stop(bossStunnedText);
        if (boss.isStaggered)
            bossStunnedText.TweenAlpha(1, 0.5).From(0).Loops(-1, LoopMode.BackAndForth);
    }

    private void ShowHealth(EnemyBoss boss)
    {
        float health = boss.stats.GetActualStatCapped(Stat.CurrentHp), maxHealth = boss.stats.GetActualStatCapped(Stat.MaxHp), ratio = health / maxHealth;
        if (health != shownHealth || maxHealth != shownMaxHealth)
        {
            // Start the delay only at the first of several quick hits. Otherwise the constant hits of a guild would keep the lost health visible forever.
            if (shownMaxHealth == 0 || lag - shownHealth / shownMaxHealth < MinLag)
                lagWait = LagSeconds;
            shownHealth = health;
            shownMaxHealth = maxHealth;
            hpText.Text = $"{ST.FormatNumber(ratio * 100)}%   {ST.FormatNumber(health)} / {ST.FormatNumber(maxHealth)}";
            SetWidth(barFillProgress, ratio);
        }
        if (lag <= ratio)
            lag = ratio;
        else if ((lagWait -= Time.RealStep) <= 0)
            lag += (ratio - lag) * (1 - MathF.Exp(-LagRate * Time.RealStep));
        SetWidth(barLag, lag);
    }

    private static void SetWidth(Image fill, float ratio)
    {
        var size = new Vector2(barWidthAtZero + (barWidthAtMax - barWidthAtZero) * Math.Clamp(ratio, 0, 1), barHeight);
        if (fill.Rect.Size != size)
            fill.Rect.Size = size;
    }
}
