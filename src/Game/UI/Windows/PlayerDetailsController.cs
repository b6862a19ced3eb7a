namespace Game;

/// <summary>The window in which players change their name and avatar. Closing it without applying restores both.</summary>
public class PlayerDetailsController : PanelWindow
{
    public Label playerId = null!;
    public Button copyToClipboardButton = null!;
    public Button applyButton = null!;
    public GridGroup avatarGrid = null!;
    public TextInput playerNameInput = null!;

    [NotAuthored] public List<AvatarDisplayController> avatarDisplays = [];
    [NotAuthored] public int cachedAvatarIndex;

    /// <summary>Name to restore, or null before the window has been set up.</summary>
    [NotAuthored] public string? cachedPlayerName;
    [NotAuthored] public bool revertChanges = true;

    private static PlayerAccountData Account => ST.SaveManager.playerAccountData;

    protected override string? CloseSound => null;

    protected override void Opening() => SetUp();

    public void SetUp()
    {
        var accounts = OutsideServices.Current.Accounts;
        if (!accounts.IsSignedIn)
        {
            Close();
            return;
        }
        OnPlayerNameChange();
        (cachedPlayerName, cachedAvatarIndex) = (Account.playerName, Account.avatarIndex);
        applyButton.Click.Clear();
        applyButton.Click.Add(ApplyButtonOnClick);
        copyToClipboardButton.Click.Clear();
        copyToClipboardButton.Click.Add(CopyId);
        foreach (int id in ST.UIManager.avatarSpriteDictionary.Keys)
            AddAvatar(id);
        playerId.Text = accounts.PlayerId ?? "";
        Account.OnPlayerNameChanged.While(this, OnPlayerNameChange);
    }

    private void AddAvatar(int id)
    {
        var tile = ST.UIManager.avatarDisplayPrefab!.Instantiate(avatarGrid.Transform);
        tile.SetAvatar(id);
        tile.SetInUse(id == Account.avatarIndex);
        tile.GetButton()!.Click.Add(() =>
        {
            Account.avatarIndex = id;
            Account.OnAvatarIndexChanged.Raise();
            tile.Transform.ClickEffect();
            foreach (var other in avatarDisplays)
                other.SetInUse(false);
            tile.SetInUse(true);
        });
        avatarDisplays.Add(tile);
    }

    private void CopyId()
    {
        ST.UIManager.BubbleNotification(copyToClipboardButton.Transform, ST.Text("copied"), 2.5f, offset: new(0, -100, 0));
        Device.Clipboard = OutsideServices.Current.Accounts.PlayerId ?? "";
    }

    public void OnPlayerNameChange()
    {
        playerNameInput.Text = Account.playerName;
        playerNameInput.Placeholder?.Text = RichText.Literal(Account.playerName);
    }

    public void AccountButton() => ST.UIManager.OpenAccountSettings();

    public void ApplyButtonOnClick()
    {
        Account.playerName = playerNameInput.Text;
        Account.OnPlayerNameChanged.Raise();
        Account.OnAvatarIndexChanged.Raise();
        revertChanges = false;
        ST.SaveManager.SavePlayerAccountData();
        Close();
    }

    protected override void Closing()
    {
        if (!revertChanges || cachedPlayerName is null)
            return;
        Account.playerName = cachedPlayerName;
        Account.avatarIndex = cachedAvatarIndex;
        Account.OnPlayerNameChanged.Raise();
        Account.OnAvatarIndexChanged.Raise();
        ST.AudioManager.PlaySound("ButtonNegative", isForced: true);
    }
}
