namespace Engine;

/// <summary>How loud people hear something, in LUFS (ITU-R BS.1770), and how loud the game wants it.</summary>
internal static class Loudness
{
    /// <summary>A blow of the sword in its loudest tenth of a second: the measure for all effects.</summary>
    public const float Blow = -13;

    /// <summary>Music over its whole length.</summary>
    public const float Music = -27;

    public const float Silence = -100;
    private const int Slot = AudioClip.Rate / 100;

    public static float Factor(float decibels) => MathF.Pow(10, decibels / 20);

    /// <summary>What is too high is rounded off instead of cracking.</summary>
    public static float Round(float sample) =>
        MathF.Abs(sample) < 0.6f ? sample : MathF.CopySign(0.6f + 0.4f * MathF.Tanh((MathF.Abs(sample) - 0.6f) / 0.4f), sample);

    /// <summary>The loudness of the loudest tenth of a second.</summary>
    /// <param name="right">Empty for what comes out of one loudspeaker only.</param>
    public static float Loudest(ReadOnlySpan<float> left, ReadOnlySpan<float> right = default)
    {
        double[] slots = Slots(left, right);
        double most = 0, sum = 0;
        for (int i = 0; i < slots.Length; i++)
        {
            sum += slots[i] - (i >= 10 ? slots[i - 10] : 0);
            most = Math.Max(most, sum);
        }
        return Level(most / 10);
    }

    /// <summary>The loudness of the whole clip, rests left out.</summary>
    public static float Whole(ReadOnlySpan<float> left, ReadOnlySpan<float> right)
    {
        double[] slots = Slots(left, right);
        var blocks = new List<double>();
        for (int i = 0; i < slots.Length; i += 10)
            blocks.Add(slots.Skip(i).Take(40).Sum() / 40);
        return Level(Mean(Math.Max(1e-7, Mean(1e-7) / 10)));

        double Mean(double above) => blocks.Where(block => block > above).DefaultIfEmpty().Average();
    }

    private static float Level(double power) => power < 1e-10 ? Silence : (float)(10 * Math.Log10(power) - 0.691);

    /// <summary>The power of each hundredth of a second, as an ear weighs it.</summary>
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
                    // The little more keeps rests from slowing the processor down.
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

        /// <summary>The head throws high tones back to the ear.</summary>
        public static Weight Head()
        {
            const double q = 0.7071752369554196, high = 1.584864701130855, band = 1.258720930232562;
            double k = Math.Tan(Math.PI * 1681.974450955533 / AudioClip.Rate), a0 = 1 + k / q + k * k;
            return new((high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0,
                2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0);
        }

        /// <summary>The lowest tones are hardly heard.</summary>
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
