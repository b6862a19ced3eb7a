namespace Game;

/// <summary>Shows a member who has fought in the raid.</summary>
public class RaiderListItem : Component
{
    public Sprite? completedIcon;
    public Sprite? diedIcon;
    public Label rank = null!;

    /// <summary>Looked up in code, because templates would confuse this field with the object's own name.</summary>
    public Label name => field ??= Object.Find("Name")!.Get<Label>()!;
    public Label damage = null!;
    public Label damageBarText = null!;
    public Label diedAtText = null!;
    public Image avatar = null!;
    public Image statusIcon = null!;
    public Slider damageBar = null!;
    public Button inspectButton = null!;

    /// <param name="damageBarValue">The member's damage as a fraction (0 to 1) of the boss's health.</param>
    public void SetData(
        int rank, string playerName, long damage, int avatarId, float damageBarValue, string playerId, bool isDead, int diedAtSeconds, bool isInside)
    {
        this.rank.Text = $"{rank}";
        name.Text = RichText.Literal(playerName);
        this.damage.Text = ST.FormatNumber(damage);
        avatar.Sprite = ST.UIManager.GetAvatarSprite(avatarId);
        damageBar.Value = damageBarValue;
        damageBarText.Text = string.Create(TextCulture.Current, $"{ST.FormatNumber(damage)}   {damageBarValue * 100:0}%");
        statusIcon.Object.Active = !isInside;
        statusIcon.Sprite = isDead ? diedIcon : completedIcon;
        diedAtText.Text = isInside ? ST.Text("fighting") : isDead ? ST.FormatSeconds(diedAtSeconds) : "";
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() => ST.UIManager.OpenPlayerInspect(playerId));
    }
}
