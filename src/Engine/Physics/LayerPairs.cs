namespace Engine;

/// <summary>Defines which layers collide with each other and set off each other's triggers. Casts and other queries use their own masks instead.</summary>
public static class LayerPairs
{
    private static readonly LayerMask solids = LayerMask.Of(
        Layer.Default, Layer.Player, Layer.Enemy, Layer.Ground, Layer.Climbable, Layer.Obstacle, Layer.WorldWallLikeGate);

    // Two layers interact if either of them lists the other.
    private static readonly (Layer Layer, LayerMask Meets)[] table =
    [
        (Layer.Default, solids | LayerMask.Of(Layer.Water, Layer.FallToDeath, Layer.EnemyHazard, Layer.PlayerHazard)),
        (Layer.Player, solids | LayerMask.Of(Layer.Water, Layer.FallToDeath, Layer.OnlySelfAndPlayer, Layer.EnemyHazard, Layer.HeroZone)),
        (Layer.Enemy, solids | LayerMask.Of(Layer.Water, Layer.FallToDeath, Layer.PlayerHazard)),
        (Layer.OnlySelfAndPlayer, LayerMask.Of(Layer.OnlySelfAndPlayer)),
        (Layer.UI, LayerMask.Of(Layer.UI)),
        (Layer.EnemyHazard, LayerMask.Of(Layer.Ground, Layer.Climbable, Layer.Obstacle, Layer.WorldWallLikeGate)),
        (Layer.PlayerHazard, LayerMask.Of(Layer.Ground, Layer.Climbable, Layer.Obstacle, Layer.WorldWallLikeGate)),
    ];

    private static readonly LayerMask[] meets = Build();

    public static bool Meet(Layer a, Layer b) => meets[(int)a].Has(b);

    private static LayerMask[] Build()
    {
        var both = new LayerMask[Enum.GetValues<Layer>().Length];
        foreach (var (layer, others) in table)
            foreach (var other in Enum.GetValues<Layer>())
                if (others.Has(other))
                {
                    both[(int)layer] |= LayerMask.Of(other);
                    both[(int)other] |= LayerMask.Of(layer);
                }
        return both;
    }
}
