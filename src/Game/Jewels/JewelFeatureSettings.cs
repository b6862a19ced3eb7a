namespace Game;

/// <summary>The rules of jewels.</summary>
[NotBuilt]
public static partial class JewelFeatureSettings
{
    /// <summary>What a socketed jewel adds to the hero's power.</summary>
    [NotBuilt]
    public static int CalculateHeroPowerForJewel(JewelProgress jewel)
    {
        NotBuilt.Report();
        return 0;
    }
}
