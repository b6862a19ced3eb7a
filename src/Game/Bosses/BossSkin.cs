namespace Game;

/// <summary>
/// What a boss is about to do stands on its body: slot 0 of its model is what glows in it, slot 1 its surface. The model's
/// own colours are its calm ones.
/// </summary>
public partial class BossSkin : Component
{
    private const double UsualSeconds = 0.5;

    /// <summary>Colour of the glow before an attack and in fury.</summary>
    public Color heat = Color.Parse("#ff781b");

    /// <summary>Above 1 it shines.</summary>
    public float heatBeforeAttack = 3.2f;

    public float heatInFury = 1.9f;

    /// <summary>Colour of the glow while the boss sleeps, is stunned or dead.</summary>
    public Color cold = Color.Parse("#3a2a2c");

    /// <summary>Colour of the skin in fury.</summary>
    public Color burnt = Color.Parse("#bf330d");

    /// <summary>Shown in fury: what burns on the body.</summary>
    public SceneObject? furyVfx;

    private Renderer skin = null!;
    private Color calmGlow, calmSurface;
    private bool isFurious;

    protected override void Created()
    {
        skin = Get<Renderer>()!;
        (calmGlow, calmSurface) = (skin.GetMaterial(0).BaseColor, skin.GetMaterial(1).BaseColor);
        ShowFury(false);
        Show(0, cold, 0);
    }

    /// <summary>An attack is about to come.</summary>
    public bool IsKindled { get; private set; }

    private Color Fury => (heat * heatInFury).WithAlpha(1);

    /// <summary>Awake, and back to its colours after every attack.</summary>
    public void Calm()
    {
        IsKindled = false;
        Show(0, isFurious ? Fury : calmGlow, UsualSeconds);
    }

    /// <summary>Grows hot until the attack comes, then cools down again.</summary>
    public void Kindle(double seconds)
    {
        IsKindled = true;
        Show(0, (heat * heatBeforeAttack).WithAlpha(1), seconds).OnEnd(Calm);
    }

    /// <summary>Another surface for good, as in another land.</summary>
    public void Wear(Material surface)
    {
        skin.SetMaterial(1, surface);
        calmSurface = surface.BaseColor;
    }

    public void Cool()
    {
        IsKindled = false;
        Show(0, cold, UsualSeconds);
    }

    /// <summary>For good, or until the boss is calm again.</summary>
    public void ShowFury(bool on)
    {
        isFurious = on;
        if (furyVfx.Alive())
            furyVfx.Active = on;
        if (skin.SlotCount > 2)
            Show(1, on ? burnt : calmSurface, UsualSeconds);
    }

    /// <summary>The light along its outline.</summary>
    public void ShowRim(bool on)
    {
        for (int slot = 0; slot < skin.SlotCount; slot++)
            skin.OwnMaterial(slot).SetFloat(Material.RimId, on ? 1 : 0);
    }

    /// <summary>Light that gleams on its surface.</summary>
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
