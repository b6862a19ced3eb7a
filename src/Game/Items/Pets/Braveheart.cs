using System.Numerics;
using static Game.BraveheartController.BraveheartState;

namespace Game;

/// <summary>The small knight of sword and shield fights in his owner's stance.</summary>
public sealed class Braveheart : QVPet
{
    private const string ValorAura = "ValorAura", FuryAura = "FuryAura";
    private const float ValorFactor = 3, FuryFactor = 1.5f, SmashRadius = 5, SmashSeconds = 0.3f;

    public SceneObject? muzzleVfxFury, muzzleVfxValor, muzzleVfxDefault;
    public SceneObject? attackVfxFury, attackVfxValor, attackVfxDefault;
    public SceneObject? hitVfxFury, hitVfxValor, hitVfxDefault;

    private BraveheartController? _controller;

    public float divineTriggerCount => Perk(ItemRank.Divine, 0) + 1;
    public float divineBurnPercent => Perk(ItemRank.Divine, 1);
    public float eternalExtraSwords => Perk(ItemRank.Eternal, 0);
    public float eternalBleedPercent => Perk(ItemRank.Eternal, 1);

    public BraveheartController? braveheartController => _controller.OrNull() ?? (_controller = petInstance?.Get<BraveheartController>());

    private BraveheartController.BraveheartState? State => braveheartController?.GetState();

    protected override void Started()
    {
        base.Started();
        if (!IsWorn)
            return;
        owner.OnAuraStart += OnAuraStart;
        owner.OnAuraEnd += OnAuraEnd;
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        if (IsWorn && owner.Alive())
        {
            owner.OnAuraStart -= OnAuraStart;
            owner.OnAuraEnd -= OnAuraEnd;
        }
        base.Destroyed();
    }

    private void OnAuraStart(string aura)
    {
        Log.Info($"Aura: {aura}");
        if (aura is ValorAura or FuryAura)
            braveheartController?.SetState(aura == ValorAura ? Valor : Fury);
    }

    private void OnAuraEnd(string aura)
    {
        // A hero who is hurt a little has both; then the later one counts.
        bool hasValor = owner.IsAuraExists(ValorAura), hasFury = owner.IsAuraExists(FuryAura);
        if (!hasValor || !hasFury)
            braveheartController?.SetState(hasValor ? Valor : hasFury ? Fury : Default);
    }

    public SceneObject? GetMuzzleVfx() => OfState(muzzleVfxDefault, muzzleVfxValor, muzzleVfxFury);

    public SceneObject? GetAttackVfx() => OfState(attackVfxDefault, attackVfxValor, attackVfxFury);

    public SceneObject? GetHitVfx() => OfState(hitVfxDefault, hitVfxValor, hitVfxFury);

    private SceneObject? OfState(SceneObject? usual, SceneObject? valor, SceneObject? fury) => State switch
    {
        Fury => fury,
        Valor => valor,
        _ => usual,
    };

    protected override void Strike(QVActor target)
    {
        Show(GetMuzzleVfx(), Head);
        if (State != Fury)
        {
            Shoot(target, ProjOnHit, shot: GetAttackVfx());
            return;
        }
        float damage = GetDamage() * FuryFactor;
        var place = target.center.Position;
        var hit = GetHitVfx();
        Show(GetAttackVfx(), target.Transform.Position, 2);
        this.CallAfter(
            () =>
            {
                foreach (var struck in ST.GameplayManager.GetEnemiesInArea(place, SmashRadius))
                {
                    Hit(struck, damage);
                    Show(hit, struck.center.Position);
                }
            },
            SmashSeconds);
    }

    private void ProjOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        if (!actors.receiver.Alive())
            return;
        Hit(actors.receiver, GetDamage() * (State == Valor ? ValorFactor : 1));
        Show(GetHitVfx(), hitPosition);
    }
}

/// <summary>Colours the knight as he is minded.</summary>
public sealed class BraveheartController : Component
{
    public enum BraveheartState
    {
        Default = 0,
        Valor = 1,
        Fury = 2,
    }

    private const double Blend = 0.5;

    public SkinnedRenderer meshRenderer = null!;
    public List<ParticleSystem> vfx = [];

    // Of each state: what light falls on, and how he glows; the glow's opacity is its strength.
    public Color color_fury_1 = Color.White;
    public Color color_fury_2 = Color.Transparent;
    public Color color_valor_1 = Color.White;
    public Color color_valor_2 = Color.Transparent;
    public Color color_default_1 = Color.White;
    public Color color_default_2 = Color.Transparent;

    private BraveheartState? state;

    public BraveheartState? GetState() => state;

    protected override void Started() => SetState(Default);

    public void SetState(BraveheartState setState)
    {
        if (state == setState)
            return;
        var before = state;
        state = setState;
        SetVisuals(before);
    }

    private (Color Light, Color Glow) ColorsOf(BraveheartState? shown) => shown switch
    {
        Fury => (color_fury_1, color_fury_2),
        Valor => (color_valor_1, color_valor_2),
        _ => (color_default_1, color_default_2),
    };

    private void SetVisuals(BraveheartState? prevState)
    {
        var (old, now) = (ColorsOf(prevState), ColorsOf(state));
        Tweens.Stop(this);
        Tweens.Share(this, Blend, part =>
        {
            var (light, glow) = (Color.Lerp(old.Light, now.Light, part), Color.Lerp(old.Glow, now.Glow, part));
            meshRenderer.Tint = light;
            meshRenderer.EdgeLight = glow;
            foreach (var particles in vfx)
                if (particles.Alive())
                    particles.ColorOverLife = new((0, glow.WithAlpha(1)), (1, light.WithAlpha(0)));
        });
    }
}
