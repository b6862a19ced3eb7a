namespace Game;

// Pictures by key.
public partial class UIManager
{
    /// <summary>Number 0 stands in for unknown ones.</summary>
    public OrderedDictionary<int, Sprite> avatarSpriteDictionary = [];

    /// <summary>Shown while a picture loads.</summary>
    public Sprite transparentPlaceholder = Sprite.Panel("Clear");

    /// <summary>The picture of a key; none when there is no such key.</summary>
    [NotBuilt]
    public Task<Sprite?> GetSprite(string spriteKey)
    {
        NotBuilt.Report();
        return Task.FromResult<Sprite?>(null);
    }

    /// <summary>Puts a picture into an image as soon as it is there.</summary>
    [NotBuilt]
    public void SetSpriteAsync(Image? image, string? spriteKey) => NotBuilt.Report();

    public Sprite? GetAvatarSprite(int avatarId) =>
        avatarSpriteDictionary.TryGetValue(avatarId, out var sprite) ? sprite : avatarSpriteDictionary.GetValueOrDefault(0);
}
