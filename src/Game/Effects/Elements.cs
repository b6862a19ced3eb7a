namespace Game;

/// <summary>
/// What a blow is made of. Each has its own shape, motion and mark on the ground; its templates are called <c>FireStrike</c> and <c>FireField</c>.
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
/// An element strikes where its object is, as far as the damage reaches:
/// <code>&lt;ElementStrike element="Fire" radius="3.5" delay="0.9"/&gt;</code>
/// </summary>
public sealed class ElementStrike : Component
{
    /// <summary>From here on there are more pieces instead of larger ones, and the land gets its colours back soon.</summary>
    private const float Large = 5;

    private const float MostPieces = 2.5f, ShortMark = 0.35f, ShortFading = 0.5f;

    public Element element;
    public float radius = 1;

    /// <summary>Seconds until it strikes.</summary>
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
        if (radius > Large)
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

    private void Widen(SceneObject made)
    {
        float more = radius / Large;
        foreach (var system in made.GetAllInChildren<ParticleSystem>())
            (system.Size, system.EmissionScale) = (system.Size * (1 / more), MathF.Min(more, MostPieces));
        foreach (var shape in made.GetAllInChildren<FadingShape>())
            if (shape.stays > ShortMark)
                (shape.stays, shape.seconds) = (ShortMark, MathF.Min(shape.seconds, ShortFading));
    }
}

/// <summary>
/// An element lies on the ground for a while. What stands in it stays visible: light on the ground, a ring that tells how far it reaches, and things in the air
/// at its rim only.
/// <code>&lt;ElementField element="Ice" radius="4" seconds="3"/&gt;</code>
/// </summary>
public sealed class ElementField : Component
{
    /// <summary>Seconds before the end from which no new particles come.</summary>
    private const float LastParticles = 0.4f;

    public Element element;
    public float radius = 1;

    /// <summary>How long it lies there; 0 for as long as its object is shown.</summary>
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
