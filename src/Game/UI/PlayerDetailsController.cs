using System.Collections;
using Protocol;

namespace Game;

/// <summary>The player's name and picture. Closing without applying puts both back.</summary>
public partial class PlayerDetailsController : Component
{
    public Label playerId = null!;
    public RectTransform groupRect = null!;
    public Image bg = null!;
    public Button bgButton = null!;
    public Button closeButton = null!;
    public Button copyToClipboardButton = null!;
    public Button applyButton = null!;
    public CanvasGroup group = null!;
    public GridGroup avatarGrid = null!;
    public TextInput playerNameInput = null!;
    public bool IgnoreTimeScale;

    [NotAuthored] public List<AvatarDisplayController> avatarDisplays = [];
    [NotAuthored] public bool isDone;
    [NotAuthored] public int cachedAvatarIndex;

    /// <summary>None until the window knows what to put back.</summary>
    [NotAuthored] public string? cachedPlayerName;
    [NotAuthored] public bool revertChanges = true;

    private static PlayerAccountData Account => ST.SaveManager.playerAccountData;

    protected override void Created() => group.Object.Active = false;

    protected override void Started() => Run(Open());

    protected override void Deactivated()
    {
        if (ST.SaveManager.Alive())
            Account.OnPlayerNameChanged -= OnPlayerNameChange;
    }

    private IEnumerator Open()
    {
        SetUp();
        if (isDone)
            yield break;
        yield return WindowMotion.Open(bg, group, groupRect, IgnoreTimeScale);
        bgButton.Click.Add(Close);
        closeButton.Click.Add(Close);
    }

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
        Account.OnPlayerNameChanged -= OnPlayerNameChange;
        Account.OnPlayerNameChanged += OnPlayerNameChange;
    }

    private void AddAvatar(int id)
    {
        var tile = ST.UIManager.avatarDisplayPrefab!.Instantiate(avatarGrid.Transform);
        tile.SetAvatar(id);
        tile.SetInUse(id == Account.avatarIndex);
        tile.GetButton()!.Click.Add(() =>
        {
            Play("ButtonPositive");
            Account.avatarIndex = id;
            Account.OnAvatarIndexChanged?.Invoke();
            tile.Transform.ClickEffect();
            foreach (var other in avatarDisplays)
                other.SetInUse(false);
            tile.SetInUse(true);
        });
        avatarDisplays.Add(tile);
    }

    private void CopyId()
    {
        ST.UIManager.BubbleNotification(
            copyToClipboardButton.Transform, ST.Text("copied"), 2.5f,
            targetType: TutorialTargetType.RectTransformSSOverlay, offset: new(0, -100, 0));
        Play("ButtonPositive");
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
        Account.OnPlayerNameChanged?.Invoke();
        Account.OnAvatarIndexChanged?.Invoke();
        Play("ButtonPositive");
        revertChanges = false;
        ST.SaveManager.SavePlayerAccountData();
        Close();
    }

    public void Close()
    {
        if (isDone)
            return;
        isDone = true;
        if (revertChanges && cachedPlayerName is not null)
        {
            (Account.playerName, Account.avatarIndex) = (cachedPlayerName, cachedAvatarIndex);
            Account.OnPlayerNameChanged?.Invoke();
            Account.OnAvatarIndexChanged?.Invoke();
            Play("ButtonNegative");
        }
        WindowMotion.Close(bg, group, groupRect, IgnoreTimeScale);
        Object.Destroy(0.3, IgnoreTimeScale);
    }

    private static void Play(string sound) => ST.AudioManager.PlaySound(sound, isForced: true);
}
