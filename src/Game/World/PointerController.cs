using System.Numerics;

namespace Game;

/// <summary>Arrows beside the hero that point at anything a feature names.</summary>
public partial class PointerController : Component
{
    /// <summary>At least one of the two says where it points; the point counts first.</summary>
    /// <param name="destroyOnReach">Gone once the hero is near.</param>
    /// <param name="textAbove">A line above the distance.</param>
    [NotBuilt]
    public void AddPointer(Transform? targetTransform, Vector3? overridePos = null, bool destroyOnReach = true, string textAbove = "") => NotBuilt.Report();
}
