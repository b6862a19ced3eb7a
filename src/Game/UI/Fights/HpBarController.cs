using System.Numerics;

namespace Game;

/// <summary>The health bar above an actor. Its fill shrinks immediately, and a lighter layer behind it follows slowly.</summary>
public partial class HpBarController : Component
{
    private const double FlashSeconds = 0.5;
    private static readonly Color yellow = new(1, 0.92156863f, 0.015686275f);

    public Image hpBarFill = null!;
    public Image hpBarHitFlash = null!;
    public Label levelText = null!;
    public Label hptext = null!;
    public SceneObject bossIndicator = null!;

    /// <summary>Background of the level. Hidden until a level is set.</summary>
    public SceneObject levelIndicator = null!;

    [NotAuthored] public FaceCamera faceCamera = null!;
    [NotAuthored] public Transform? ownerTransform;

    /// <summary>Height of the bar above its owner's position, in units.</summary>
    [NotAuthored] public float upOffset;

    [NotAuthored] public int level;

    /// <summary>Whether the bar stays visible at full health, like the hero's.</summary>
    [NotAuthored] public bool ignoreFullHpHide;

    /// <summary>Whether the bar has no number.</summary>
    [NotAuthored] public bool ignoreText;

    /// <summary>Whether the bar stays hidden regardless of the owner's health.</summary>
    [NotAuthored] public bool hidden;

    /// <summary>Whether this is the hero's bar, whose color depends on his health.</summary>
    [NotAuthored] public bool forPlayer;

    protected override void Created() => faceCamera = Object.GetOrAdd<FaceCamera>();

    /// <summary>Provides the hero's level. Null if the bar is shown without a running game.</summary>
    private static PlayerLevelController? Levels => ST.GameplayManager.OrNull()?.playerLevelController;

    protected override List<HpBarController> ActiveList => shownBars;

    protected override void Activated()
    {
        if (Levels is not { } levels)
            return;
        levels.OnPlayerLevelUp.While(this, UpdateDifficultyColor);
        // The hero's level may have risen while the bar was hidden.
        UpdateDifficultyColor(levels.playerLevel);
    }

    protected override void Frame()
    {
        SetPos();
        // The hero's bar must always face the camera, which rotates while he lands. Other bars only turn toward it when the health of their owner changes.
        if (forPlayer)
            faceCamera.UpdateBillboard();
        Object.Active = !hidden;
    }

    /// <summary>Shows the current health. Hides the bar at full health, unless <see cref="ignoreFullHpHide"/> is set.</summary>
    public void UpdateHpBar(float currentHp, float maxHp)
    {
        float ratio = Maths.Clamp01(currentHp / maxHp);
        hptext.Object.Active = !ignoreText;
        if (!ignoreText)
            // Never show 0 while the actor is alive.
            hptext.Text = ST.FormatNumber(currentHp > 0 ? Math.Max(1, currentHp) : 0, ignoreDecimalsBelow1k: true);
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

    /// <summary>Moves the bar above its owner.</summary>
    public void SetPos()
    {
        if (ownerTransform.Alive())
            Transform.Position = ownerTransform.Position + Vector3.UnitY * upOffset;
    }

    /// <summary>Sets the color of the level. It shows how strong the owner is compared with the hero.</summary>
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
