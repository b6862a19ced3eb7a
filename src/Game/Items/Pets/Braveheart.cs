using System.Numerics;
using static Game.BraveheartController.BraveheartState;

namespace Game;

/// <summary>A small knight that belongs to the sword and shield mastery. It has the same stance as its owner: valor, fury or neither.</summary>
public sealed class Braveheart : QVPet
{
    private const string ValorAura = "ValorAura", FuryAura = "FuryAura";
    private const float ValorFactor = 3, FuryFactor = 1.5f, SmashRadius = 5, SmashDelay = 0.3f;

    public SceneObject? muzzleVfxFury, muzzleVfxValor, muzzleVfxDefault;
    public SceneObject? attackVfxFury, attackVfxValor, attackVfxDefault;
    public SceneObject? hitVfxFury, hitVfxValor, hitVfxDefault;

    private BraveheartController? _controller;

    public float divineTriggerCount => PerkValue(ItemRank.Divine, 0) + 1;
    public float divineBurnPercent => PerkValue(ItemRank.Divine, 1);
    public float eternalExtraSwords => PerkValue(ItemRank.Eternal, 0);
    public float eternalBleedPercent => PerkValue(ItemRank.Eternal, 1);

    public BraveheartController? braveheartController => _controller.OrNull() ?? (_controller = petInstance?.Get<BraveheartController>());

    private BraveheartController.BraveheartState? State => braveheartController?.GetState();

    protected override void Equipped()
    {
        base.Equipped();
        owner.OnAuraStart += OnAuraStart;
        owner.OnAuraEnd += OnAuraEnd;
    }

    private void OnAuraStart(string aura)
    {
        Log.Info($"Aura: {aura}");
        if (aura is ValorAura or FuryAura)
            braveheartController?.SetState(aura == ValorAura ? Valor : Fury);
    }

    private void OnAuraEnd(string aura)
    {
        // At some health levels, the hero has both auras. The pet then keeps the stance of the aura that started last.
        bool hasValor = owner.IsAuraExists(ValorAura), hasFury = owner.IsAuraExists(FuryAura);
        if (!hasValor || !hasFury)
            braveheartController?.SetState(hasValor ? Valor : hasFury ? Fury : Default);
    }

    public SceneObject? GetMuzzleVfx() => ForState(muzzleVfxDefault, muzzleVfxValor, muzzleVfxFury);

    public SceneObject? GetAttackVfx() => ForState(attackVfxDefault, attackVfxValor, attackVfxFury);

    public SceneObject? GetHitVfx() => ForState(hitVfxDefault, hitVfxValor, hitVfxFury);

    private SceneObject? ForState(SceneObject? normal, SceneObject? valor, SceneObject? fury) => State switch
    {
        Fury => fury,
        Valor => valor,
        _ => normal,
    };

    protected override void AttackTarget(QVActor target)
    {
        ShowVfx(GetMuzzleVfx(), Head);
        if (State != Fury)
        {
            Shoot(target, ProjOnHit, shot: GetAttackVfx());
            return;
        }
        float damage = GetDamage() * FuryFactor;
        var position = target.center.Position;
        var hit = GetHitVfx();
        ShowVfx(GetAttackVfx(), target.Transform.Position, 2);
        this.CallAfter(
            () =>
            {
                var hitActors = ST.GameplayManager.GetEnemiesInArea(position, SmashRadius);
                foreach (var hitActor in hitActors)
                {
                    Hit(hitActor, damage);
                    ShowVfx(hit, hitActor.center.Position, hitCount: hitActors.Count);
                }
            },
            SmashDelay);
    }

    private void ProjOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        if (!actors.receiver.Alive())
            return;
        Hit(actors.receiver, GetDamage() * (State == Valor ? ValorFactor : 1));
        ShowVfx(GetHitVfx(), hitPosition);
    }
}

/// <summary>Gives the knight the colors of its stance.</summary>
public sealed class BraveheartController : Component
{
    public enum BraveheartState
    {
        Default = 0,
        Valor = 1,
        Fury = 2,
    }

    private const double BlendSeconds = 0.5;

    public SkinnedRenderer meshRenderer = null!;
    public List<ParticleSystem> vfx = [];

    // For each stance, the tint of the model and the color of its glow. The alpha of the glow is its strength.
    public Color color_fury_1 = Color.White;
    public Color color_fury_2 = Color.Transparent;
    public Color color_valor_1 = Color.White;
    public Color color_valor_2 = Color.Transparent;
    public Color color_default_1 = Color.White;
    public Color color_default_2 = Color.Transparent;

    private BraveheartState? state;

    public BraveheartState? GetState() => state;

    protected override void FirstFrame() => SetState(Default);

    public void SetState(BraveheartState setState)
    {
        if (state == setState)
            return;
        var before = state;
        state = setState;
        SetVisuals(before);
    }

    private (Color Light, Color Glow) ColorsOf(BraveheartState? state) => state switch
    {
        Fury => (color_fury_1, color_fury_2),
        Valor => (color_valor_1, color_valor_2),
        _ => (color_default_1, color_default_2),
    };

    private void SetVisuals(BraveheartState? prevState)
    {
        var (old, now) = (ColorsOf(prevState), ColorsOf(state));
        Tweens.Stop(this);
        Tweens.Progress(this, BlendSeconds, progress =>
        {
            var (light, glow) = (Color.Lerp(old.Light, now.Light, progress), Color.Lerp(old.Glow, now.Glow, progress));
            meshRenderer.Tint = light;
            meshRenderer.EdgeLight = glow;
            foreach (var particles in vfx)
                if (particles.Alive())
                    particles.ColorOverLife = new((0, glow.WithAlpha(1)), (1, light.WithAlpha(0)));
        });
    }
}
