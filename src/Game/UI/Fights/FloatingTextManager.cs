using System.Numerics;

namespace Game;

/// <summary>Shows floating numbers and messages above the fight. All text objects are created at the start. If none is free, a new text isn't shown.</summary>
public partial class FloatingTextManager : Component
{
    private const int MaxTexts = 100;

    /// <summary>Letter height in units at font size 1.</summary>
    private const float UnitsPerSize = 0.1f;

    private readonly Queue<FloatingText> textPool = new();

    /// <summary>Numbers that are currently visible. They avoid covering each other.</summary>
    private readonly FloatingText[] numbers = new FloatingText[MaxTexts];
    private int numberCount;

    /// <summary>The last message, or null if it has disappeared.</summary>
    internal FloatingText? LastMessage { get; private set; }

    // Names of the theme's text gradients.
    public string normalHitGradientPreset = "hit";
    public string criticalHitGradientPreset = "critical";
    public string bleedGradientPreset = "bleed";
    public string poisonGradientPreset = "poison";
    public string fireGradientPreset = "burn";
    public string normalPreset = "white";
    public string healGradientPreset = "heal";

    protected override void Created() => RootManager.floatingTextManager = this;

    protected override void FirstFrame()
    {
        if (Templates.Get("FloatingText") is not { } template)
            return;
        var sheet = SceneObject.Create("WorldSpaceCanvas", Transform).Transform;
        for (int i = 0; i < MaxTexts; i++)
            Return(template.Instantiate(sheet).Get<FloatingText>()!);
    }

    /// <summary>Shows a floating text. Does nothing if the position is hidden or too many texts are visible.</summary>
    /// <param name="fontSize">Letter height in tenths of a unit.</param>
    /// <param name="timeScaleIndependent">Whether the text continues to fade while the game is paused.</param>
    /// <param name="snapTo">The object that a notification follows, or null for the hero.</param>
    /// <param name="ignorePlayerNotification">Whether a notification isn't added to the feed.</param>
    public void ShowFloatingText(
        Vector3 pos, string text, float duration = 1.5f, float fontSize = 5, bool isCritical = false, bool isRandomOffset = false, Color? color = null,
        bool timeScaleIndependent = true, FloatingTextType type = FloatingTextType.Normal, Transform? snapTo = null, bool ignorePlayerNotification = false) =>
        Show(pos, text, duration, fontSize, isCritical, isRandomOffset, color, timeScaleIndependent, type, snapTo, ignorePlayerNotification);

    private FloatingText? Show(
        Vector3 pos, string text, float duration, float fontSize, bool isCritical, bool isRandomOffset, Color? color = null, bool timeScaleIndependent = true,
        FloatingTextType type = FloatingTextType.Normal, Transform? snapTo = null, bool ignorePlayerNotification = false)
    {
        if (textPool.Count == 0 || Terrain.Hides(pos))
            return null;
        var floatingText = textPool.Dequeue();
        if (isRandomOffset)
            pos += new Vector3(Rng.Between(-0.5f, 0.5f), Rng.Between(0, 0.5f), 0);
        floatingText.Transform.Position = pos;
        if (GameCamera.World.Alive())
            floatingText.Transform.Rotation = GameCamera.World.Transform.Rotation;

        var (gradient, prefix, factor) = Look(type, isCritical);
        floatingText.label.Gradient = gradient;
        floatingText.label.Color = color ?? Color.White;
        floatingText.label.Text = prefix + text;
        floatingText.Size = fontSize * UnitsPerSize * factor;
        var hero = ST.Hero?.Transform;
        switch (type)
        {
            case FloatingTextType.Normal:
                floatingText.Rise(duration, timeScaleIndependent, isCritical);
                AvoidOthers(floatingText);
                break;
            case FloatingTextType.PlayerGetHit:
                floatingText.Follow(duration, timeScaleIndependent, isCritical, hero, pops: true, isRandomOffset: true);
                AvoidOthers(floatingText);
                break;
            case FloatingTextType.PlayerHealed:
                floatingText.Follow(duration, timeScaleIndependent, critical: false, hero, pops: false, isRandomOffset: false);
                AvoidOthers(floatingText);
                break;
            case FloatingTextType.Notification:
                floatingText.Follow(duration, timeScaleIndependent, critical: false, snapTo.OrNull() ?? hero, pops: false, isRandomOffset: false);
                // A message next to another object could cover the hero.
                if (snapTo.Alive() && snapTo != hero)
                    floatingText.KeepClearOf([], 0);
                LastMessage = floatingText;
                if (!ignorePlayerNotification)
                    ST.UIManager.AddNotification(
                        $"<color={ST.ColorToHex(Color.Lerp(color ?? Color.White, Color.White, 0.4f))}>{text}</color>", NotificationType.General);
                break;
            default:
                floatingText.Fall(duration, timeScaleIndependent);
                AvoidOthers(floatingText);
                break;
        }
        return floatingText;
    }

    private void AvoidOthers(FloatingText text)
    {
        text.KeepClearOf(numbers, numberCount);
        numbers[numberCount++] = text;
    }

    /// <summary>Hides a text and makes it available again.</summary>
    internal void Return(FloatingText text)
    {
        text.Object.Active = false;
        textPool.Enqueue(text);
        StopAvoiding(text);
        if (LastMessage == text)
            LastMessage = null;
        foreach (var group in hitGroups.Values)
            group.Numbers.Remove(text);
    }

    private void StopAvoiding(FloatingText text)
    {
        int index = Array.IndexOf(numbers, text, 0, numberCount);
        if (index >= 0)
            numbers[index] = numbers[--numberCount];
    }

    private (string Gradient, string Prefix, float SizeFactor) Look(FloatingTextType type, bool isCritical) => type switch
    {
        FloatingTextType.Normal when isCritical => (criticalHitGradientPreset, "<sprite name=\"critDamage\" color=\"#FF0068\">", 1),
        FloatingTextType.Normal => (normalHitGradientPreset, "", 0.9f),
        FloatingTextType.Bleed => (bleedGradientPreset, "<sprite name=bloodDrop>", 0.9f),
        FloatingTextType.Poison => (poisonGradientPreset, "<sprite name=poisonDrop>", 0.85f),
        FloatingTextType.Fire => (fireGradientPreset, "<sprite name=fireDrop>", 0.9f),
        FloatingTextType.PlayerGetHit => (bleedGradientPreset, "-", 1),
        FloatingTextType.PlayerHealed => (healGradientPreset, "+", 1),
        _ => (normalPreset, "", 1),
    };
}
