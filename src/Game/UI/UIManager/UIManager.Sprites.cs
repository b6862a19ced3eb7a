namespace Game;

// Loads images by key. Each image is loaded only once.
public partial class UIManager
{
    /// <summary>Avatars by ID. The avatar with ID 0 replaces unknown ones.</summary>
    public OrderedDictionary<int, Sprite> avatarSpriteDictionary = [];

    /// <summary>Shown while an image loads.</summary>
    public Sprite transparentPlaceholder = Sprite.Panel("Transparent");

    private readonly Dictionary<string, Sprite> _loadedSprites = [];
    private readonly Dictionary<string, Loading<Sprite>> _spriteHandles = [];
    private readonly Dictionary<string, Task<Sprite?>> _loadingSprites = [];

    /// <summary>Key of the last image that was requested for each component, so that an earlier request that takes longer is ignored.</summary>
    private readonly Dictionary<EngineObject, string> requestedKeys = [];

    /// <summary>All known image keys, and the name of the icon that each refers to.</summary>
    public IReadOnlyDictionary<string, string> addressableSpriteDictionary => Theme.Current.Icons;

    /// <summary>Returns the image with a key, or null if it doesn't exist or can't be loaded.</summary>
    public async Task<Sprite?> GetSprite(string spriteKey)
    {
        if (_loadedSprites.TryGetValue(spriteKey, out var cachedSprite))
            return cachedSprite;
        if (_loadingSprites.TryGetValue(spriteKey, out var running))
            return await running;
        if (!addressableSpriteDictionary.ContainsKey(spriteKey))
        {
            Log.Error($"There is no image with the key \"{spriteKey}\".");
            return null;
        }
        var loading = InternalLoadSprite(spriteKey);
        _loadingSprites[spriteKey] = loading;
        var sprite = await loading;
        _loadingSprites.Remove(spriteKey);
        return sprite;
    }

    private async Task<Sprite?> InternalLoadSprite(string spriteKey)
    {
        var handle = Loader.Begin(() => Sprite.Icon(spriteKey));
        _spriteHandles[spriteKey] = handle;
        if (await handle is { } sprite)
            return _loadedSprites[spriteKey] = sprite;
        Log.Error($"The image \"{spriteKey}\" can't be loaded.");
        return null;
    }

    /// <summary>Loads an image by key and then shows it in a component.</summary>
    public void SetSpriteAsync(Image? image, string? spriteKey) => SetSprite(image, spriteKey, static (image, sprite) => image.Sprite = sprite).Forget();

    /// <inheritdoc cref="SetSpriteAsync(Image?, string?)"/>
    public void SetSpriteAsync(SpriteRenderer? image, string? spriteKey) =>
        SetSprite(image, spriteKey, static (image, sprite) => image.Sprite = sprite).Forget();

    private async Task SetSprite<T>(T? target, string? spriteKey, Action<T, Sprite> show) where T : Component
    {
        if (!target.Alive())
            return;
        show(target, transparentPlaceholder);
        requestedKeys.Remove(target);
        if (string.IsNullOrEmpty(spriteKey))
            return;
        requestedKeys[target] = spriteKey;
        try
        {
            var sprite = await GetSprite(spriteKey);
            if (requestedKeys.GetValueOrDefault(target) != spriteKey)
                return;
            requestedKeys.Remove(target);
            if (sprite is not null && target.Alive())
                show(target, sprite);
        }
        catch (Exception e)
        {
            Log.Exception(e, target);
        }
    }

    public Sprite? GetAvatarSprite(int avatarId) =>
        avatarSpriteDictionary.TryGetValue(avatarId, out var sprite) ? sprite : avatarSpriteDictionary.GetValueOrDefault(0);
}
