namespace Game;

/// <summary>Lets the leader disband the guild after typing a word as confirmation.</summary>
public class DisbandGuildController : Component
{
    public TextInput inputField = null!;
    public Button confirmButton = null!;
    public Label disbandDesc = null!;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private static string Word => GuildController.Clan("disband");

    protected override void FirstFrame()
    {
        confirmButton.Click.Add(OnConfirm);
        disbandDesc.Text = GuildController.Clan("clan_disband_confirm_desc", Word);
    }

    public void OnConfirm()
    {
        if (inputField.Text == Word)
            Server?.Ask(this, static server => server.SendGuildDisband(), refused: OnError, showWaiting: isWaiting => confirmButton.Interactable = !isWaiting);
        else
            ST.UIManager.ShowError(ST.Text("type_x_in_textbox", Word));
    }

    public void OnError(ErrorData data)
    {
        // After a second click, the guild may already be gone. That isn't an error.
        if (ST.GameplayManager.guildController.IsPlayerInGuild())
            ST.UIManager.ShowError(ST.Text("disband_clan_failed", data.Message));
    }
}
