using System.Numerics;

namespace Game;

/// <summary>Numbers and words that rise over the fight. All are made at the start; when none is free, a text is dropped.</summary>
public partial class FloatingTextManager : Component
{
    private const int MaxTexts = 100;

    /// <summary>Font sizes are asked for in tenths of a unit.</summary>
    private const float UnitsPerSize = 0.1f;

    private readonly Queue<FloatingText> textPool = new();

    /// <summary>Numbers of the fight that are seen now: they make room for each other.</summary>
    private readonly FloatingText[] numbers = new FloatingText[MaxTexts];
    private int numberCount;

    /// <summary>What was said last, as long as it is shown.</summary>
    internal FloatingText? Notice { get; private set; }

    // Shades of the theme.
    public string normalHitGradientPreset = "hit";
    public string criticalHitGradientPreset = "critical";
    public string bleedGradientPreset = "bleed";
    public string poisonGradientPreset = "poison";
    public string fireGradientPreset = "burn";
    public string normalPreset = "white";
    public string healGradientPreset = "heal";

    protected override void Created() => RootManager.floatingTextManager = this;

    protected override void Started()
    {
        if (Templates.Get("FloatingText") is not { } template)
            return;
        var sheet = SceneObject.Create("WorldSpaceCanvas", Transform).Transform;
        for (int i = 0; i < MaxTexts; i++)
            Return(template.Instantiate(sheet).Get<FloatingText>()!);
    }

    /// <param name="fontSize">In tenths of a unit.</param>
    /// <param name="timeScaleIndependent">Fades and pops go on while the game stands still.</param>
    /// <param name="snapTo">What a notification follows; the hero when none.</param>
    /// <param name="ignorePlayerNotification">A notification stays out of the feed.</param>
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
        var shown = textPool.Dequeue();
        if (isRandomOffset)
            pos += new Vector3(Rng.Between(-0.5f, 0.5f), Rng.Between(0, 0.5f), 0);
        shown.Transform.Position = pos;
        if (GameCamera.World.Alive())
            shown.Transform.Rotation = GameCamera.World.Transform.Rotation;

        var (gradient, prefix, factor) = Look(type, isCritical);
        shown.label.Gradient = gradient;
        shown.label.Color = color ?? Color.White;
        shown.label.Text = prefix + text;
        shown.Size = fontSize * UnitsPerSize * factor;
        var hero = ST.Hero?.Transform;
        switch (type)
        {
            case FloatingTextType.Normal:
                shown.Rise(duration, timeScaleIndependent, isCritical);
                MakeRoom(shown);
                break;
            case FloatingTextType.PlayerGetHit:
                shown.Follow(duration, timeScaleIndependent, isCritical, hero, pops: true, isRandomOffset: true);
                MakeRoom(shown);
                break;
            case FloatingTextType.PlayerHealed:
                shown.Follow(duration, timeScaleIndependent, false, hero, pops: false, isRandomOffset: false);
                MakeRoom(shown);
                break;
            case FloatingTextType.Notification:
                shown.Follow(duration, timeScaleIndependent, false, snapTo.OrNull() ?? hero, pops: false, isRandomOffset: false);
                Notice = shown;
                if (!ignorePlayerNotification)
                    ST.UIManager.AddNotification(
                        $"<color={ST.ColorToHex(Color.Lerp(color ?? Color.White, Color.White, 0.4f))}>{text}</color>", NotificationType.General);
                break;
            default:
                shown.Fall(duration, timeScaleIndependent);
                MakeRoom(shown);
                break;
        }
        return shown;
    }

    private void MakeRoom(FloatingText text)
    {
        text.KeepClearOf(numbers, numberCount);
        numbers[numberCount++] = text;
    }

    /// <summary>Takes a text back that has ended.</summary>
    internal void Return(FloatingText text)
    {
        text.Object.Active = false;
        textPool.Enqueue(text);
        GiveUpRoom(text);
        if (Notice == text)
            Notice = null;
        foreach (var blow in blows.Values)
            blow.Numbers.Remove(text);
    }

    private void GiveUpRoom(FloatingText text)
    {
        int place = Array.IndexOf(numbers, text, 0, numberCount);
        if (place >= 0)
            numbers[place] = numbers[--numberCount];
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
