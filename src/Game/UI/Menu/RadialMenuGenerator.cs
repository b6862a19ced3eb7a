using System.Numerics;

namespace Game;

/// <summary>The radial menu of a group of buttons. Each member has a wedge and a button.</summary>
public class RadialMenuGenerator : Component
{
    /// <summary>Distance of the buttons from the center.</summary>
    private const float radius = 228;

    public Image piePrefab = null!;
    public GenericPopUpBehaviourScaleDown popup = null!;
    public Transform pieContainer = null!;
    public Transform buttonContainer = null!;
    public Image bg = null!;
    public Image glowBg = null!;

    /// <summary>Parent of the group's own icon, in the center.</summary>
    public RectTransform centerGroup = null!;

    [NotAuthored] public List<Image> pies = [];

    private float bgAlphaCache, glowAlphaCache, pieContainerScaleCache, buttonContainerScaleCache;

    private static MainMenuView View => ST.UIManager.MainMenuView!;

    private static MainMenuConfig config => View.config;

    public void GenerateMenu(List<MenuButtonType> buttons, MenuButtonType parentButton)
    {
        if (config.TryGetConfig(parentButton, out var parent) && parent.buttonPrefab?.Instantiate(centerGroup).Get<MainMenuButton>() is { } picture)
        {
            picture.type = parentButton;
            picture.button.Click.Clear();
            picture.Transform.LocalScale *= 1.35f;
        }
        pies.Clear();
        if (buttons.Count == 0)
            return;
        float step = 360f / buttons.Count, wedge = step - Gap(buttons.Count);
        for (int i = 0; i < buttons.Count; i++)
        {
            var type = buttons[i];
            if (config.TryGetConfig(type, out var entry))
                Add(type, entry, step * (i + 0.5f), wedge);
            else
                Log.Warning($"[MainMenuView] No button config found for type {type}");
        }
    }

    /// <summary>Returns the gap between neighboring wedges, in degrees.</summary>
    private static float Gap(int count) => count switch { 1 => 0, 2 => 45, 3 => 30, 4 => 20, 5 => 15, 6 => 10, _ => 5 };

    /// <param name="middle">Angle of the button in degrees, clockwise from the top.</param>
    private void Add(MenuButtonType type, MainMenuButtonConfig entry, float middle, float wedge)
    {
        bool isUnlocked = entry.RequirementsMet();
        var pie = piePrefab.Instantiate(pieContainer);
        pie.Fill = Fill.Radial;
        pie.FillAmount = wedge / 360;
        pie.Transform.LocalEulerAngles = new(0, 0, wedge / 2 - middle);
        pie.Grayscale = isUnlocked ? 0 : 1;
        pies.Add(pie);

        if (entry.buttonPrefab?.Instantiate(buttonContainer).Get<MainMenuButton>() is not { } created)
            return;
        created.Transform.LocalScale *= 1.125f;
        created.type = type;
        created.SetLock(!isUnlocked);
        created.button.Click.Clear();
        created.button.Click.Add(() => Choose(created, entry));
        created.redDot.Object.Active = isUnlocked && View.ShouldShowRedBadge(type, checkInSpawnedButtons: false);
        var (sin, cos) = MathF.SinCos(middle * MathF.PI / 180);
        ((RectTransform)created.Transform).AnchoredPosition = new Vector2(sin, cos) * radius;
        if (sin > -0.01f)
            return;
        // Buttons on the left have their badge on the left. Otherwise it would cover the text in the center.
        var dot = created.redDot.Rect;
        dot.AnchorMin = dot.AnchorMax = dot.AnchorMax with { X = 1 - dot.AnchorMax.X };
        dot.AnchoredPosition *= new Vector2(-1, 1);
    }

    private void Choose(MainMenuButton button, MainMenuButtonConfig entry)
    {
        if (button.isLocked)
        {
            button.ExplainLock(entry);
            return;
        }
        ST.AudioManager.PlaySound("ClickSound", isForced: true);
        View.OnButtonTypeClicked(button.type);
        popup.Close();
    }

    /// <summary>Not used by the game.</summary>
    public void ClearMenu()
    {
        pieContainer.DestroyAllChildrenImmediate();
        buttonContainer.DestroyAllChildrenImmediate();
        pies.Clear();
    }

    public void PlayAppearAnimation()
    {
        ST.AudioManager.PlaySound("RadialMenuOpen");
        bg.TweenAlpha(bgAlphaCache, 0.25).From(0);
        glowBg.TweenAlpha(glowAlphaCache, 0.25).From(0);
        Pop(pieContainer, pieContainerScaleCache, 0.75f);
        Pop(buttonContainer, buttonContainerScaleCache, 0.75f);
        Pop(centerGroup, 1, 1.5f);
        foreach (var turning in new[] { pieContainer, buttonContainer })
            Tweens.To(turning, () => turning.LocalEulerAngles.Z, z => turning.LocalEulerAngles = new(0, 0, z), 0, 0.65).From(45).Ease(Ease.OutBack);

        static void Pop(Transform part, float size, float from) => part.TweenScale(size, 0.5).From(new Vector3(from)).Ease(Ease.OutBack);
    }

    protected override void Created()
    {
        (bgAlphaCache, glowAlphaCache) = (bg.Alpha, glowBg.Alpha);
        (pieContainerScaleCache, buttonContainerScaleCache) = (pieContainer.LocalScale.X, buttonContainer.LocalScale.X);
    }

    protected override void Activated() => PlayAppearAnimation();
}
