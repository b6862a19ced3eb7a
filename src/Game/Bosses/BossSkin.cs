namespace Game;

/// <summary>
/// Shows the state of a boss on its body. Slot 0 of the model is the part that glows, slot 1 the surface. The model's own colors are those of a calm boss.
/// </summary>
public class BossSkin : Component
{
    private const double FadeSeconds = 0.5;

    /// <summary>Color of the glow before an attack and while the boss is berserk.</summary>
    public Color heat = Color.Parse("#ff781b");

    /// <summary>Brightness of the glow before an attack. Values above 1 make it shine.</summary>
    public float heatBeforeAttack = 3.2f;

    /// <summary>Brightness of the glow while the boss is berserk.</summary>
    public float heatInFury = 1.9f;

    /// <summary>Color of the glow while the boss is asleep, staggered or dead.</summary>
    public Color cold = Color.Parse("#3a2a2c");

    /// <summary>Color of the surface while the boss is berserk.</summary>
    public Color burnt = Color.Parse("#bf330d");

    /// <summary>Flames or other effects on the body, shown while the boss is berserk.</summary>
    public SceneObject? furyVfx;

    private Renderer skin = null!;
    private Color calmGlow, calmSurface;
    private bool isBerserk;

    protected override void Created()
    {
        skin = Get<Renderer>()!;
        (calmGlow, calmSurface) = (skin.GetMaterial(0).BaseColor, skin.GetMaterial(1).BaseColor);
        ShowBerserk(false);
        Show(0, cold, 0);
    }

    /// <summary>Whether the glow announces an attack.</summary>
    public bool IsKindled { get; private set; }

    private Color BerserkGlow => (heat * heatInFury).WithAlpha(1);

    /// <summary>Shows the glow of a boss that is awake but not about to attack: the normal or the berserk one.</summary>
    public void Calm()
    {
        IsKindled = false;
        Show(0, isBerserk ? BerserkGlow : calmGlow, FadeSeconds);
    }

    /// <summary>Makes the boss glow brighter and brighter until its attack, then returns to the normal glow.</summary>
    /// <param name="seconds">Seconds until the attack.</param>
    public void Kindle(double seconds)
    {
        IsKindled = true;
        Show(0, (heat * heatBeforeAttack).WithAlpha(1), seconds).OnEnd(Calm);
    }

    /// <summary>Replaces the surface permanently, for example to match the environment.</summary>
    public void Wear(Material surface)
    {
        skin.SetMaterial(1, surface);
        calmSurface = surface.BaseColor;
    }

    /// <summary>Shows the glow of a boss that is asleep, staggered or dead.</summary>
    public void Cool()
    {
        IsKindled = false;
        Show(0, cold, FadeSeconds);
    }

    /// <summary>Shows or hides the berserk colors and effects.</summary>
    public void ShowBerserk(bool on)
    {
        isBerserk = on;
        if (furyVfx.Alive())
            furyVfx.Active = on;
        if (skin.SlotCount > 2)
            Show(1, on ? burnt : calmSurface, FadeSeconds);
    }

    /// <summary>Shows or hides the light along the boss's outline.</summary>
    public void ShowRim(bool on)
    {
        for (int slot = 0; slot < skin.SlotCount; slot++)
            skin.OwnMaterial(slot).SetFloat(Material.RimId, on ? 1 : 0);
    }

    /// <summary>Shows or hides highlights on the surface.</summary>
    public void ShowGloss(bool on) => skin.OwnMaterial(1).SetInt(Material.SpecularId, on ? 1 : 0);

    private Tween Show(int slot, Color color, double seconds)
    {
        var material = skin.OwnMaterial(slot);
        Tweens.Stop(material);
        if (seconds <= 0)
            material.BaseColor = color;
        return material.TweenColor(color, seconds).Link(this);
    }
}
