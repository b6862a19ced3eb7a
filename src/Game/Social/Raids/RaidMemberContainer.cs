namespace Game;

/// <summary>Shows the health and damage of a participant in the raid.</summary>
public class RaidMemberContainer : Component
{
    public Label playerName = null!;
    public Label playerHealth = null!;
    public Label playerDamageDone = null!;
    public Image playerAvatar = null!;
    public Slider playerHealthBar = null!;
    [NotAuthored] public string playerId = "";

    public void SetUp(string pId, string pName, int avatarIndex, float maxHp, float currentHp)
    {
        playerId = pId;
        playerName.Text = RichText.Literal(pName);
        if (ST.UIManager.GetAvatarSprite(avatarIndex) is { } picture)
            playerAvatar.Sprite = picture;
        playerHealthBar.Max = maxHp;
        UpdateSelf(currentHp, 0);
    }

    public void UpdateSelf(float currentHp, float damageDone)
    {
        if (playerId.Length == 0)
            return;
        playerDamageDone.Text = $"{ST.Text("damage")}: {ST.FormatNumber(damageDone)}";
        playerHealth.Text = currentHp <= 0 ? ST.Text("died") : $"{ST.FormatNumber(currentHp)} / {ST.FormatNumber(playerHealthBar.Max)}";
        playerHealthBar.Value = Math.Max(0, currentHp);
    }
}
