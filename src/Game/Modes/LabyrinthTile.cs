using System.Numerics;

namespace Game;

/// <summary>A block of the labyrinth. Its origin is the middle of the upper side.</summary>
public partial class LabyrinthTile : Component
{
    private const float Veiled = 0.08f, Depth = 4;

    public MeshRenderer topPart = null!;
    public MeshRenderer blockPart = null!;

    /// <summary>Worn by what is left of the block while it makes room.</summary>
    public Material hiddenMaterialRef = null!;

    /// <summary>Another tile stands on it.</summary>
    [NotAuthored] public bool isTopPartHidden;
    [NotAuthored] public bool isMarkedAsWalkedBefore;

    private readonly List<LabyrinthSight> sights = [];
    private Material? revealedMaterial;
    private float shown = 1;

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

    /// <summary>Only what lies below a height is seen, and throws no shadow.</summary>
    public void ShowUpTo(float height)
    {
        float share = Maths.Clamp01(1 + (height - Transform.Position.Y) / Depth);
        if (share == shown)
            return;
        shown = share;
        var block = blockPart.Transform;
        (block.LocalScale, block.LocalPosition) = (new(1, share, 1), new(0, (share - 1) * Depth, 0));
        blockPart.Object.Active = share > 0;
        blockPart.CastsShadow = share == 1;
        if (share < 1)
            Hidden();
        else
            Reveal();
    }

    /// <summary>Until the hero comes near, only its shape shows in the mist.</summary>
    public void Veil()
    {
        SetClarity(Veiled);
        foreach (var thing in topPart.Transform.Children)
            thing.Object.Active = false;
    }

    /// <summary>Puts something onto the tile that can be seen from afar.</summary>
    public LabyrinthSight Plant(SceneObject template, Vector3 place)
    {
        var sight = template.Instantiate(Transform.Position + place, Quaternion.Identity, topPart.Transform).Add<LabyrinthSight>();
        sights.Add(sight);
        return sight;
    }

    /// <summary>Nothing stands on it.</summary>
    public void Clear() => topPart.Transform.DestroyAllChildren();

    /// <summary>The mist goes, and what stands on the tile grows.</summary>
    public void Discover()
    {
        const double seconds = 0.4;
        Tweens.To(this, () => blockPart.Tint.A, SetClarity, 1, seconds);
        foreach (var sight in sights)
            sight.Discover();
        foreach (var thing in topPart.Transform.Children)
        {
            if (thing.Object.Active)
                continue;
            thing.Object.Active = true;
            thing.TweenScale(thing.LocalScale, seconds).From(0).Ease(Ease.OutBack);
        }
    }

    private void SetClarity(float share) => topPart.Tint = blockPart.Tint = Color.White.WithAlpha(share);

    /// <summary>The hero leaves his footprints the first time.</summary>
    public void MarkWalked(Quaternion rotation)
    {
        isMarkedAsWalkedBefore = true;
        if (ST.ContentManager.InstantiatePrefabNonAsync("Footprints", Transform.Position, rotation, topPart.Transform) is { } prints)
            prints.Transform.TweenScale(1, 0.5).From(0);
    }
}
