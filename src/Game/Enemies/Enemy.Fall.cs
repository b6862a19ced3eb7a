using System.Numerics;

namespace Game;

/// <summary>How its end looks.</summary>
public partial class Enemy
{
    private const float EffectLife = 3;

    /// <summary>Those who fall within so many seconds fall together.</summary>
    private const double AtOnce = 0.15;

    /// <summary>Looks like a quarter of the light on the screen.</summary>
    private static readonly Color dead = new(0.53f, 0.53f, 0.53f);

    private static double lastDeath;
    private static int deathsAtOnce;
    private Action? landed;

    protected override float BodySize => hitboxRadius;

    /// <summary>A burst; then the last blow throws the body away from the hero. Who is rooted falls where it stands, bosses have ends of their own.</summary>
    private void ShowDeath()
    {
        ShowVfx("EnemyDeathPoof", centerTransform.Position, BodySize * 0.5f * ShareOfLight());
        if (!IsBoss && genericType != EnemyGenericType.Crate)
        {
            var from = ST.Hero?.Transform.Position ?? Transform.Position - Transform.Forward;
            Reaction.ThrowAway(from, MathF.Max(1, hitboxRadius), isStationaryUnit, landed ??= ShowLanding);
        }
        FadeAway();
    }

    private void ShowLanding() => ShowVfx(IsElite ? "EliteFall" : "BodyFall", bodyTransform.Position, IsElite ? 1 : hitboxRadius);

    /// <summary>The body darkens and sinks away.</summary>
    private void FadeAway()
    {
        if (rendererComponent.Alive())
            ST.AnimateSkinColorFromSingle(rendererComponent, dead, Color.White, 0.15f, textureImpactFrom: 0.6f, forced: true);
        var (delay, seconds) = IsBoss ? (3, 3) : (1, 1.9);
        Transform.TweenY(-2, seconds).Relative().Delay(delay);
        bloodDeath.OrNull()?.Play();
    }

    /// <summary>When many fall at once each has less light, or nobody would see anything.</summary>
    private static float ShareOfLight()
    {
        (deathsAtOnce, lastDeath) = (Math.Abs(Time.Now - lastDeath) < AtOnce ? deathsAtOnce + 1 : 1, Time.Now);
        return MathF.Max(0.5f, 1 / MathF.Sqrt(deathsAtOnce));
    }

    private static void ShowVfx(string key, Vector3 place, float size)
    {
        if (Templates.Get(key) is { } effect)
            ST.GameplayManager.ShowVfx(effect, place, Quaternion.Identity, EffectLife, size);
    }
}
