namespace Game;

/// <summary>Marks where another player of the raid stands: a light with his name and picture.</summary>
public partial class PlayerWispController : Component
{
    /// <summary>Between the picture's middle and the name.</summary>
    private const float Gap = 0.5f;

    public WorldLabel playerName = null!;
    public SpriteRenderer avatar = null!;

    /// <summary>The shown player.</summary>
    [NotAuthored] public string id = "";

    public void SetPlayerWisp(string playerid, string pName, int avatarid)
    {
        id = playerid;
        // Names are written by players: they never act as tags.
        playerName.Text = RichText.Literal(pName);
        if (ST.UIManager.GetAvatarSprite(avatarid) is { } picture)
            avatar.Sprite = picture;
        float width = playerName.Label is { } label ? label.PreferredWidth * label.Rect.LocalScale.X : 0;
        avatar.Transform.LocalPosition = new(-width / 2 - Gap, 0, 0);
    }
}
