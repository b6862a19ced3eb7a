using System.Numerics;

namespace Game;

/// <summary>The bar above an actor. The fill shrinks at once, a light layer behind it follows.</summary>
public partial class HpBarController : Component
{
    private const double FlashSeconds = 0.5;
    private static readonly Color yellow = new(1, 0.92156863f, 0.015686275f);

    public Image hpBarFill = null!;
    public Image hpBarHitFlash = null!;
    public Label levelText = null!;
    public Label hptext = null!;
    public SceneObject bossIndicator = null!;

    /// <summary>Carries the level; hidden until one is set.</summary>
    public SceneObject levelIndicator = null!;

    [NotAuthored] public FaceCamera faceCamera = null!;
    [NotAuthored] public Transform? ownerTransform;

    /// <summary>Height above the owner's place.</summary>
    [NotAuthored] public float upOffset;

    [NotAuthored] public int level;

    /// <summary>Stays at full health: the hero's bar.</summary>
    [NotAuthored] public bool ignoreFullHpHide;

    /// <summary>Without the number.</summary>
    [NotAuthored] public bool ignoreText;

    /// <summary>Switched off from outside.</summary>
    [NotAuthored] public bool hidden;

    /// <summary>The colour follows the share of health.</summary>
    [NotAuthored] public bool forPlayer;

    protected override void Created() => faceCamera = Object.GetOrAdd<FaceCamera>();

    /// <summary>None while a bar is looked at alone.</summary>
    private static PlayerLevelController? Levels => ST.GameplayManager?.playerLevelController;

    protected override void Activated()
    {
        shownBars.Add(this);
        if (Levels is not { } levels)
            return;
        levels.OnPlayerLevelUp += UpdateDifficultyColor;
        // The hero may have risen while the bar was hidden.
        UpdateDifficultyColor(levels.playerLevel);
    }

    protected override void Deactivated()
    {
        shownBars.Remove(this);
        Levels?.OnPlayerLevelUp -= UpdateDifficultyColor;
    }

    protected override void Frame()
    {
        SetPos();
        // The view turns while he lands, and nothing happens to his health for long; others' bars turn with each blow.
        if (forPlayer)
            faceCamera.UpdateBillboard();
        Object.Active = !hidden;
    }

    /// <summary>Hides itself at full health.</summary>
    public void UpdateHpBar(float currentHp, float maxHp)
    {
        float ratio = Maths.Clamp01(currentHp / maxHp);
        hptext.Object.Active = !ignoreText;
        if (!ignoreText)
            // Never 0 while somebody is alive.
            hptext.Text = ST.FormatNumber(currentHp > 0 ? Math.Max(1, currentHp) : 0, true);
        Object.Active = ignoreFullHpHide || !Maths.NearlyEqual(ratio, 1);
        if (Object.Active)
        {
            SetPos();
            faceCamera.UpdateBillboard();
        }
        hpBarFill.FillAmount = ratio;
        Tweens.Stop(hpBarHitFlash);
        hpBarHitFlash.TweenFill(ratio, FlashSeconds).Ease(Ease.InOutQuint);
        if (forPlayer)
            hpBarFill.Color = ratio > 0.5f ? Color.Lerp(yellow, Color.Green, (ratio - 0.5f) * 2) : Color.Lerp(Color.Red, yellow, ratio * 2);
    }

    public void SetLevelText(int level)
    {
        levelIndicator.Active = true;
        this.level = level;
        levelText.Text = level.ToString();
        UpdateDifficultyColor(Levels?.playerLevel ?? 1);
    }

    public void SetBossIndicator(bool isBoss) => bossIndicator.Active = isBoss;

    /// <summary>Puts the bar above its owner.</summary>
    public void SetPos()
    {
        if (ownerTransform.Alive())
            Transform.Position = ownerTransform.Position + Vector3.UnitY * upOffset;
    }

    /// <summary>Colours the level by how it compares with the hero's.</summary>
    public void UpdateDifficultyColor(int playerLevel) => levelText.Color = (level - playerLevel) switch
    {
        <= -5 => new(0, 0.5f, 0),
        -4 => new(0.1f, 0.6f, 0.1f),
        -3 => new(0.2f, 0.7f, 0.2f),
        -2 => new(0.4f, 0.8f, 0.4f),
        -1 => new(0.6f, 0.9f, 0.6f),
        0 => new(1, 1, 1),
        1 => new(1, 0.9f, 0.6f),
        2 => new(1, 0.8f, 0.4f),
        3 => yellow,
        4 => new(1, 0.6f, 0.1f),
        >= 5 => Color.Red,
    };
}
