using System.Numerics;

namespace Game;

/// <summary>A block of the labyrinth. Its origin is the center of its upper side.</summary>
public class LabyrinthTile : Component
{
    private const float VeiledClarity = 0.08f, BlockHeight = 4;

    public MeshRenderer topPart = null!;
    public MeshRenderer blockPart = null!;

    /// <summary>Material of the part of the block that remains visible while the block is lowered.</summary>
    public Material hiddenMaterialRef = null!;

    /// <summary>Whether another tile is on top of this one.</summary>
    [NotAuthored] public bool isTopPartHidden;
    [NotAuthored] public bool isMarkedAsWalkedBefore;

    private readonly List<LabyrinthSight> sights = [];
    private Material? revealedMaterial;
    private float shownShare = 1;

    public void HideTopPart()
    {
        topPart.Object.Active = false;
        isTopPartHidden = true;
    }

    public void Hidden()
    {
        revealedMaterial ??= blockPart.Material;
        topPart.Object.Active = false;
        blockPart.Material = hiddenMaterialRef;
    }

    public void Reveal()
    {
        topPart.Object.Active = !isTopPartHidden;
        if (revealedMaterial is not null)
            blockPart.Material = revealedMaterial;
    }

    /// <summary>Hides the part of the block above a height. A block that is cut like this casts no shadow.</summary>
    public void ShowUpTo(float height)
    {
        float share = Maths.Clamp01(1 + (height - Transform.Position.Y) / BlockHeight);
        if (share == shownShare)
            return;
        shownShare = share;
        var block = blockPart.Transform;
        block.LocalScale = new(1, share, 1);
        block.LocalPosition = new(0, (share - 1) * BlockHeight, 0);
        blockPart.Object.Active = share > 0;
        blockPart.CastsShadow = share == 1;
        if (share < 1)
            Hidden();
        else
            Reveal();
    }

    /// <summary>Hides the tile in the mist. Only its shape is visible until the hero comes near.</summary>
    public void Veil()
    {
        SetClarity(VeiledClarity);
        foreach (var child in topPart.Transform.Children)
            child.Object.Active = false;
    }

    /// <summary>Places an object on the tile. Its shape is visible from far away, even through the mist.</summary>
    public LabyrinthSight PlaceSight(SceneObject template, Vector3 position)
    {
        var sight = template.Instantiate(Transform.Position + position, Quaternion.Identity, topPart.Transform).Add<LabyrinthSight>();
        sights.Add(sight);
        return sight;
    }

    /// <summary>Removes all objects from the tile.</summary>
    public void Clear() => topPart.Transform.DestroyAllChildren();

    /// <summary>Clears the mist from the tile, and makes the objects on it grow.</summary>
    public void Discover()
    {
        const double seconds = 0.4;
        Tweens.To(this, () => blockPart.Tint.A, SetClarity, 1, seconds);
        foreach (var sight in sights)
            sight.Discover();
        foreach (var child in topPart.Transform.Children)
        {
            if (child.Object.Active)
                continue;
            child.Object.Active = true;
            child.TweenScale(child.LocalScale, seconds).From(0).Ease(Ease.OutBack);
        }
    }

    private void SetClarity(float share) => topPart.Tint = blockPart.Tint = Color.White.WithAlpha(share);

    /// <summary>Marks the tile as visited, and leaves the hero's footprints on it.</summary>
    public void MarkWalked(Quaternion rotation)
    {
        isMarkedAsWalkedBefore = true;
        if (ST.ContentManager.InstantiatePrefabNonAsync("Footprints", Transform.Position, rotation, topPart.Transform) is { } prints)
            prints.Transform.TweenScale(1, 0.5).From(0);
    }
}
