namespace Game;

/// <summary>Reduces the emission of a particle system according to the player's graphics settings.</summary>
public sealed class ParticleSystemSettingApplier : Component
{
    private const float FactorWhenOff = 0.5f;

    /// <summary>Defaults to the particle system on the same object.</summary>
    public ParticleSystem? psCache;

    /// <summary>Whether the system still emits, at a reduced rate, when the player has switched effects off.</summary>
    public bool cantBeEmissionFalse;

    private int _lastAppliedDensity = -1;
    private bool cached;
    private bool originalEmissionEnabled;
    private Spread originalRateOverTime, originalRateOverDistance;
    private List<Burst>? originalBursts;

    protected override void Created() => ReadOriginals();

    protected override void Activated()
    {
        ST.OnParticleSettingChange.While(this, Apply);
        if (ST.CurrentParticleDensity != _lastAppliedDensity)
            Apply(ST.CurrentParticleDensity);
    }

    public static float DensityToFactor(int density) => density is >= 1 and <= 4 ? density * 0.25f : 0;

    /// <summary>Multiplies a rate by a factor. A rate of 1 stays the same.</summary>
    public static Spread ScaleCurvePreservingOnes(Spread value, float factor) => value.Mode == SpreadMode.Numbers
        ? value with { Min = Scaled(value.Min, factor), Max = Scaled(value.Max, factor) }
        : value with { Factor = Scaled(value.Factor, factor) };

    /// <summary>Multiplies the number of particles in a burst by a factor, but keeps at least one.</summary>
    public static Spread ScaleBurstCountClampMin1(Spread value, float factor)
    {
        if (value.Mode != SpreadMode.Numbers)
            return value;
        float min = ScaledCount(value.Min), max = ScaledCount(value.Max);
        return value with { Min = min, Max = MathF.Max(min, max) };

        float ScaledCount(float count) => MathF.Max(1, MathF.Round(Scaled(count, factor)));
    }

    public static bool ApproxOne(float v) => MathF.Abs(v - 1) < 1e-6f * MathF.Max(MathF.Abs(v), 1);

    private static float Scaled(float value, float factor) => ApproxOne(value) ? value : value * factor;

    private bool ReadOriginals()
    {
        if (!psCache.Alive())
            psCache = Get<ParticleSystem>();
        if (psCache is null)
            return false;
        if (cached)
            return true;
        originalEmissionEnabled = psCache.Emission;
        originalRateOverTime = psCache.Rate;
        originalRateOverDistance = psCache.RateOverDistance;
        originalBursts = psCache.Bursts.Count > 0 ? psCache.Bursts : null;
        return cached = true;
    }

    private void Apply(int density)
    {
        if (!ReadOriginals())
            return;
        _lastAppliedDensity = density;
        psCache!.Emission = originalEmissionEnabled && (density > 0 || cantBeEmissionFalse);
        if (!psCache.Emission)
            return;
        float factor = density > 0 ? DensityToFactor(density) : FactorWhenOff;
        psCache.Rate = ScaleCurvePreservingOnes(originalRateOverTime, factor);
        psCache.RateOverDistance = ScaleCurvePreservingOnes(originalRateOverDistance, factor);
        if (originalBursts is not null)
            psCache.Bursts = [.. originalBursts.Select(burst => new Burst
            {
                time = burst.time,
                count = ScaleBurstCountClampMin1(burst.count, factor),
                cycles = burst.cycles,
                interval = burst.interval,
                probability = burst.probability,
            })];
    }
}
