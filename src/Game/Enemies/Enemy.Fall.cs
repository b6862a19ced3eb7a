using System.Numerics;

namespace Game;

// Visual effects of an enemy's death.
public partial class Enemy
{
    private const float EffectSeconds = 3;

    /// <summary>Maximum number of seconds between two deaths that count as simultaneous.</summary>
    private const double SimultaneousSeconds = 0.15;

    /// <summary>Tint of dead enemies. It makes them about a quarter as bright.</summary>
    private static readonly Color deathTint = new(0.53f, 0.53f, 0.53f);

    private static double lastDeath;
    private static int simultaneousDeaths;
    private Action? landed;

    protected override float BodySize => hitboxRadius;

    /// <summary>Shows the death effects and throws the body away from the hero. Rooted enemies fall where they are. Bosses and crates aren't thrown.</summary>
    private void ShowDeath()
    {
        float size = BodySize * 0.5f * DeathEffectScale();
        ShowVfx("EnemyDeathStar", centerTransform.Position, size);
        ShowVfx("EnemyDeathPoof", centerTransform.Position, size);
        if (!IsBoss && genericType != EnemyGenericType.Crate)
        {
            // End a leap here, because the body falls on its own. The body of a rooted enemy doesn't, so let it return to the ground after a black hole.
            if (!isStationaryUnit)
                Tweens.Stop(Transform);
            var from = ST.Hero?.Transform.Position ?? Transform.Position - Transform.Forward;
            Reaction.ThrowAway(from, MathF.Max(1, hitboxRadius), isStationaryUnit, landed ??= ShowLanding);
        }
        FadeAway();
    }

    private void ShowLanding() => ShowVfx(IsElite ? "EliteFall" : "BodyFall", bodyTransform.Position, IsElite ? 1 : hitboxRadius);

    /// <summary>Darkens the body and makes it sink into the ground.</summary>
    private void FadeAway()
    {
        if (rendererComponent.Alive())
            ST.AnimateSkinColorFromSingle(rendererComponent, deathTint, Color.White, 0.15f, textureImpactFrom: 0.6f, forced: true);
        // Normal bodies start slowly. Otherwise flat ones would vanish within a few frames.
        var (delay, seconds, depth, ease) = IsBoss ? (3, 3, 2 * BodySize, Ease.OutQuad) : (1, 1.9f, 2f, Ease.InQuad);
        Transform.TweenY(-depth, seconds).Relative().Delay(delay).Ease(ease);
        bloodDeath.OrNull()?.Play();
    }

    /// <summary>
    /// Returns the scale of a death effect. The effects are smaller if many enemies die at once, because together they would hide everything.
    /// </summary>
    private static float DeathEffectScale()
    {
        simultaneousDeaths = Math.Abs(Time.Now - lastDeath) < SimultaneousSeconds ? simultaneousDeaths + 1 : 1;
        lastDeath = Time.Now;
        return MathF.Max(0.5f, 1 / MathF.Sqrt(simultaneousDeaths));
    }

    protected static void ShowVfx(string key, Vector3 position, float size)
    {
        if (Templates.Get(key) is { } effect)
            ST.GameplayManager.ShowVfx(effect, position, Quaternion.Identity, EffectSeconds, size);
    }
}
