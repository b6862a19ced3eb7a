namespace Game;

/// <summary>
/// Elements of attacks. Each has its own shape, movement and mark on the ground. The templates for fire are called <c>FireStrike</c> and <c>FireField</c>.
/// </summary>
public enum Element : byte
{
    Fire,
    Ice,
    Lightning,
    Poison,
    Earth,
    Holy,
    Shadow,
    Blood,
    Blade,
    Arrow,
    Bullet,
    Beast,
}

/// <summary>
/// Shows an elemental attack at the position of its object. The effect covers the area that takes damage:
/// <code>&lt;ElementStrike element="Fire" radius="3.5" delay="0.9"/&gt;</code>
/// </summary>
public sealed class ElementStrike : Component
{
    /// <summary>Radius in units above which an effect has more pieces instead of larger ones, and its mark on the ground disappears sooner.</summary>
    private const float LargeRadius = 5;

    /// <summary>
    /// Limits for effects larger than <see cref="LargeRadius"/>: factor for the number of pieces, seconds until the mark on the ground starts to fade, and
    /// duration of the fade in seconds.
    /// </summary>
    private const float MaxPieces = 2.5f, MaxMarkSeconds = 0.35f, MaxFadeSeconds = 0.5f;

    public Element element;
    public float radius = 1;

    /// <summary>Seconds until the element strikes.</summary>
    public float delay;

    private SceneObject? strike;
    private float age;

    protected override void Created()
    {
        strike = Templates.Get($"{element}Strike")?.Instantiate(Transform);
        if (strike is null)
            return;
        strike.Active = false;
        strike.Transform.LocalScale *= radius;
        if (radius > LargeRadius)
            Widen(strike);
    }

    protected override void Activated()
    {
        age = 0;
        strike?.Active = delay <= 0;
    }

    protected override void Frame()
    {
        age += Time.Step;
        if (strike is { Active: false } && age >= delay)
            strike.Active = true;
    }

    private void Widen(SceneObject effect)
    {
        float factor = radius / LargeRadius;
        foreach (var system in effect.GetAllInChildren<ParticleSystem>())
        {
            system.Size *= 1 / factor;
            system.EmissionScale = MathF.Min(factor, MaxPieces);
        }
        foreach (var shape in effect.GetAllInChildren<FadingShape>())
            if (shape.stays > MaxMarkSeconds)
            {
                shape.stays = MaxMarkSeconds;
                shape.seconds = MathF.Min(shape.seconds, MaxFadeSeconds);
            }
    }
}

/// <summary>
/// Covers the ground with an element for a while. Actors inside it stay visible, because it consists of light on the ground, a ring around the area, and
/// objects in the air only at its edge.
/// <code>&lt;ElementField element="Ice" radius="4" seconds="3"/&gt;</code>
/// </summary>
public sealed class ElementField : Component
{
    /// <summary>Seconds before the end at which the last particles appear.</summary>
    private const float LastParticles = 0.4f;

    public Element element;
    public float radius = 1;

    /// <summary>Duration in seconds, or 0 to last as long as the object is active.</summary>
    public float seconds = 3;

    private SceneObject? field;
    private ParticleSystem[] systems = [];
    private float age;

    protected override void Created()
    {
        field = Templates.Get($"{element}Field")?.Instantiate(Transform);
        if (field is null)
            return;
        field.Transform.LocalScale *= radius;
        systems = [.. field.GetAllInChildren<ParticleSystem>()];
        foreach (var shape in field.GetAllInChildren<FadingShape>())
            shape.stays = seconds > 0 ? seconds : float.MaxValue;
    }

    protected override void Activated() => age = 0;

    protected override void Frame()
    {
        if (seconds <= 0 || age > seconds - LastParticles)
            return;
        age += Time.Step;
        if (age > seconds - LastParticles)
            foreach (var system in systems)
                system.StopEmitting(withChildren: false);
    }
}
