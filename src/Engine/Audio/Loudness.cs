namespace Engine;

/// <summary>Measures the perceived loudness in LUFS (ITU-R BS.1770) and defines the loudness of the game's sounds.</summary>
internal static class Loudness
{
    /// <summary>Loudness in LUFS of a sword hit in its loudest tenth of a second. All sound effects are relative to it.</summary>
    public const float SwordHit = -13;

    /// <summary>Loudness in LUFS of a piece of music over its whole length.</summary>
    public const float Music = -27;

    public const float Silence = -100;
    private const int Slot = AudioClip.Rate / 100;

    public static float Factor(float decibels) => MathF.Pow(10, decibels / 20);

    /// <summary>Limits high samples smoothly. Cutting them off would crackle.</summary>
    public static float Round(float sample) =>
        MathF.Abs(sample) < 0.6f ? sample : MathF.CopySign(0.6f + 0.4f * MathF.Tanh((MathF.Abs(sample) - 0.6f) / 0.4f), sample);

    /// <summary>Returns the loudness of the loudest tenth of a second.</summary>
    /// <param name="right">Samples for the right speaker, or empty if only one speaker plays the sound.</param>
    public static float Loudest(ReadOnlySpan<float> left, ReadOnlySpan<float> right = default)
    {
        double[] slots = Slots(left, right);
        double max = 0, sum = 0;
        for (int i = 0; i < slots.Length; i++)
        {
            sum += slots[i] - (i >= 10 ? slots[i - 10] : 0);
            max = Math.Max(max, sum);
        }
        return Level(max / 10);
    }

    /// <summary>Returns the loudness of the whole clip without its rests.</summary>
    public static float Whole(ReadOnlySpan<float> left, ReadOnlySpan<float> right)
    {
        double[] slots = Slots(left, right);
        var blocks = new List<double>();
        for (int i = 0; i < slots.Length; i += 10)
            blocks.Add(slots.Skip(i).Take(40).Sum() / 40);
        return Level(Mean(Math.Max(1e-7, Mean(1e-7) / 10)));

        double Mean(double threshold) => blocks.Where(block => block > threshold).DefaultIfEmpty().Average();
    }

    private static float Level(double power) => power < 1e-10 ? Silence : (float)(10 * Math.Log10(power) - 0.691);

    /// <summary>Returns the power of each hundredth of a second, weighted like human hearing.</summary>
    private static double[] Slots(ReadOnlySpan<float> left, ReadOnlySpan<float> right)
    {
        double[] slots = new double[(left.Length + Slot - 1) / Slot];
        Add(left);
        Add(right);
        return slots;

        void Add(ReadOnlySpan<float> samples)
        {
            var (head, bass) = (Weight.Head(), Weight.Bass());
            for (int slot = 0; slot * Slot < samples.Length; slot++)
            {
                double sum = 0;
                int end = Math.Min(samples.Length, (slot + 1) * Slot);
                for (int i = slot * Slot; i < end; i++)
                {
                    // The tiny constant prevents denormal numbers, which would slow down the processor during rests.
                    double heard = bass.Next(head.Next(samples[i] + 1e-15));
                    sum += heard * heard;
                }
                slots[slot] += sum / Slot;
            }
        }
    }

    private struct Weight(double b0, double b1, double b2, double a1, double a2)
    {
        private double first;
        private double second;

        /// <summary>Boosts high frequencies, because the head reflects them to the ear.</summary>
        public static Weight Head()
        {
            const double q = 0.7071752369554196, highGain = 1.584864701130855, bandGain = 1.258720930232562;
            double k = Math.Tan(Math.PI * 1681.974450955533 / AudioClip.Rate), a0 = 1 + k / q + k * k;
            return new((highGain + bandGain * k / q + k * k) / a0, 2 * (k * k - highGain) / a0, (highGain - bandGain * k / q + k * k) / a0,
                2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0);
        }

        /// <summary>Reduces low frequencies, which are hardly audible.</summary>
        public static Weight Bass()
        {
            const double q = 0.5003270373238773;
            double k = Math.Tan(Math.PI * 38.13547087602444 / AudioClip.Rate), a0 = 1 + k / q + k * k;
            return new(1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0);
        }

        public double Next(double value)
        {
            double heard = b0 * value + first;
            first = b1 * value - a1 * heard + second;
            second = b2 * value - a2 * heard;
            return heard;
        }
    }
}
