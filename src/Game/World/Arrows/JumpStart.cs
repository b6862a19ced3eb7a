using System.Numerics;

namespace Game;

/// <summary>A place from which the hero has to jump down, such as the end of a broken bridge. Arrows lead there like to the start of a ride.</summary>
public sealed class JumpStart : RideStart
{
    /// <summary>Height above <see cref="end"/> below which the hero has already jumped.</summary>
    private const float LandingHeight = 5;

    /// <summary>A position in the middle of the area that the hero jumps into.</summary>
    public Vector3 end;

    public override Vector3 End => end;

    /// <summary>Whether the hero still has to come here. After that, the arrow shows him where to jump.</summary>
    public override bool MayRide =>
        ST.Hero?.Transform.Position is { } hero && hero.Y > end.Y + LandingHeight && Vector3.Distance(hero, Transform.Position) > 6;
}
