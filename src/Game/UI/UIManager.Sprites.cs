namespace Game;

// Pictures by key: each is loaded once, whoever asks.
public partial class UIManager
{
    /// <summary>Number 0 stands in for unknown ones.</summary>
    public OrderedDictionary<int, Sprite> avatarSpriteDictionary = [];

    /// <summary>Shown while a picture loads.</summary>
    public Sprite transparentPlaceholder = Sprite.Panel("Transparent");

    private readonly Dictionary<string, Sprite> _loadedSprites = [];
    private readonly Dictionary<string, Loading<Sprite>> _spriteHandles = [];
    private readonly Dictionary<string, Task<Sprite?>> _loadingSprites = [];

    /// <summary>What each image was asked to show last: a picture that comes late does not replace a newer wish.</summary>
    private readonly Dictionary<EngineObject, string> wishes = [];

    /// <summary>All known keys, with the pictures behind them.</summary>
    public IReadOnlyDictionary<string, string> addressableSpriteDictionary => Theme.Current.Icons;

    /// <summary>The picture of a key; none when there is no such key.</summary>
    public async Task<Sprite?> GetSprite(string spriteKey)
    {
        if (_loadedSprites.TryGetValue(spriteKey, out var known))
            return known;
        if (_loadingSprites.TryGetValue(spriteKey, out var running))
            return await running;
        if (!addressableSpriteDictionary.ContainsKey(spriteKey))
        {
            Log.Error($"There is no picture \"{spriteKey}\".");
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
        Log.Error($"The picture \"{spriteKey}\" cannot be loaded.");
        return null;
    }

    /// <summary>Puts a picture into an image as soon as it is there.</summary>
    public void SetSpriteAsync(Image? image, string? spriteKey) => SetSprite(image, spriteKey, static (image, sprite) => image.Sprite = sprite).Forget();

    /// <inheritdoc cref="SetSpriteAsync(Image?, string?)"/>
    public void SetSpriteAsync(SpriteRenderer? image, string? spriteKey) =>
        SetSprite(image, spriteKey, static (image, sprite) => image.Sprite = sprite).Forget();

    private async Task SetSprite<T>(T? target, string? spriteKey, Action<T, Sprite> show) where T : Component
    {
        if (!target.Alive())
            return;
        show(target, transparentPlaceholder);
        wishes.Remove(target);
        if (string.IsNullOrEmpty(spriteKey))
            return;
        wishes[target] = spriteKey;
        try
        {
            var sprite = await GetSprite(spriteKey);
            if (wishes.GetValueOrDefault(target) != spriteKey)
                return;
            wishes.Remove(target);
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
