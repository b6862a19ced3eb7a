using System.Numerics;

namespace Game;

/// <summary>Shows a socket, either empty or with a jewel.</summary>
public class JewelSocketDisplayer : Component
{
    public Sprite emptyStarSprite = Sprite.Icon("StarEmpty");
    public Sprite filledStarSprite = Sprite.Icon("Star");

    /// <summary>Template for the row of stars, with one image per star.</summary>
    public SceneObject starsContainerPrefab = null!;

    /// <summary>Visual effect that only eternal jewels have.</summary>
    public SceneObject uniqueJewelVfx = null!;

    public Image jewelIconImage = null!;
    public Image bg = null!;
    public Button button = null!;
    [NotAuthored] public SceneObject? starsContainerInstance;

    public void SetJewel(ItemRank rank, JewelFamily family, bool enlargeIcon)
    {
        uniqueJewelVfx.Active = rank > ItemRank.Celestial3;
        jewelIconImage.Sprite = ST.GameplayManager.jewelsController.OrNull()?.GetJewelDefinition(rank, family)?.icon;
        jewelIconImage.Object.Active = true;
        jewelIconImage.Transform.LocalScale = new(enlargeIcon ? 1.3f : 1.1f);
    }

    public void SetEmpty()
    {
        jewelIconImage.Object.Active = uniqueJewelVfx.Active = false;
        button.Click.Clear();
        button.Object.Active = false;
    }

    public void SetStars(int starCount)
    {
        starsContainerInstance.OrNull()?.Destroy();
        starsContainerInstance = starsContainerPrefab.Instantiate(Transform);
        starsContainerInstance.Active = true;
        int i = 0;
        foreach (var star in starsContainerInstance.GetAllInChildren<Image>(includeInactive: false))
            star.Sprite = i++ < starCount ? filledStarSprite : emptyStarSprite;
    }

    /// <summary>Moves the row of stars up or down and sets its spacing.</summary>
    public void StarsVisual(float addAnchorPosY, float horizontalGroupSpacing)
    {
        if (!starsContainerInstance.Alive())
            return;
        ((RectTransform)starsContainerInstance.Transform).AnchoredPosition += new Vector2(0, addAnchorPosY);
        if (starsContainerInstance.Get<HorizontalGroup>() is { } row)
            row.Spacing = horizontalGroupSpacing;
    }

    /// <summary>Not used by the game.</summary>
    public Button GetButton() => button;

    public Image GetBg() => bg;
}
