namespace Game;

/// <summary>Shows the position of another player in a raid: a light with their name and avatar.</summary>
public class PlayerWispController : Component
{
    /// <summary>Distance in units between the avatar's center and the name.</summary>
    private const float Gap = 0.5f;

    public WorldLabel playerName = null!;
    public SpriteRenderer avatar = null!;

    [NotAuthored] public string id = "";

    public void SetPlayerWisp(string playerid, string pName, int avatarid)
    {
        id = playerid;
        // Players choose their own names, so tags in them must not have an effect.
        playerName.Text = RichText.Literal(pName);
        if (ST.UIManager.GetAvatarSprite(avatarid) is { } picture)
            avatar.Sprite = picture;
        float width = playerName.Label is { } label ? label.PreferredWidth * label.Rect.LocalScale.X : 0;
        avatar.Transform.LocalPosition = new(-width / 2 - Gap, 0, 0);
    }
}
