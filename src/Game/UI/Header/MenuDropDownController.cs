using System.Numerics;

namespace Game;

/// <summary>The small menu that opens from the header. Its entries are the children of <see cref="dropDownContent"/> that have a button.</summary>
public class MenuDropDownController : Component
{
    private const float EntrySize = 65;
    private const float EntryDelay = 0.09f;

    public RectTransform dropDownContent = null!;
    public CanvasGroup canvasGroup = null!;
    public Image bg = null!;

    /// <summary>Line between the general entries and the entry that leaves a game mode.</summary>
    public SceneObject separator = null!;
    public SceneObject mailBoxRedDot = null!;
    public SceneObject discordRedDot = null!;

    [NotAuthored] public List<Button> buttons = [];
    [NotAuthored] public bool isOpen;

    /// <summary>Whether a click outside has just closed the menu. If that click was on the header's button, it must not open the menu again.</summary>
    [NotAuthored] public bool justClosed;

    /// <summary>Frame in which the menu has opened. A short click that opens it is pressed in the same frame, and must not close it again.</summary>
    private int openedIn;

    private static GameplayManager Hub => ST.GameplayManager;

    public void Open()
    {
        isOpen = true;
        Object.Active = true;
    }

    public void Close()
    {
        isOpen = false;
        Object.Active = false;
    }

    // The entries in the template call these methods by name.

    public void OptionsButton() => ST.UIManager.OpenMainMenuSettings();

    public void AccountButton() => ST.UIManager.OpenAccountSettings();

    public void MailButton() => ST.UIManager.OpenMailbox();

    public void DiscordButton() => ST.UIManager.OpenDiscordMenu();

    public void LeaveRiftButton() => Leave(Hub.eternalRiftController);

    public void LeaveLabyrinthButton() => Leave(Hub.labyrinthController);

    public void LeaveProvingGroundsButton() => Leave(Hub.provingGroundsController);

    private void Leave(IGameMode mode)
    {
        if (ModeExit.IsOpen(mode))
            ModeExit.Ask(mode, Close);
    }

    protected override void Created()
    {
        separator.Active = false;
        foreach (var child in dropDownContent.Children)
        {
            if (child.Get<Button>() is not { } entry)
                continue;
            buttons.Add(entry);
            entry.Click.Add(Close);
            entry.Click.Add(() => ST.AudioManager.PlaySound("UI_ButtonClick"));
            entry.Click.Add(() => ClickEffect(entry.Transform));
            entry.Object.Active = false;
        }
    }

    protected override void Deactivated() => Time.Stopped.Set(this, false);

    protected override void Activated()
    {
        openedIn = Time.Frame;
        Time.Stopped.Set(this, Hub.Rules.waitsForMenu);
        Tweens.Stop(canvasGroup);
        Tweens.Stop(bg);
        canvasGroup.TweenAlpha(1, 0.1).From(0).RealTime();
        bg.TweenAlpha(1, 0.2).From(0).RealTime();
        int count = 0;
        bool withSeparator = false;
        foreach (var entry in buttons)
        {
            IGameMode? exit = entry.Name switch
            {
                "LeaveRift" => Hub.eternalRiftController,
                "LeaveLabyrinth" => Hub.labyrinthController,
                "LeaveProvingGrounds" => Hub.provingGroundsController,
                _ => null,
            };
            entry.Object.Active = false;
            if (exit is not null && !ModeExit.IsOpen(exit))
            {
                separator.Active = false;
                continue;
            }
            withSeparator |= exit is not null;
            bool separates = withSeparator;
            entry.Interactable = true;
            var picture = (entry.Face ?? entry.Get<Image>()!).Rect;
            Tweens.Stop(picture);
            picture.TweenSize(new Vector2(EntrySize), 0.3).From(Vector2.Zero).Delay(count * EntryDelay).Ease(Ease.OutBack).RealTime().OnStart(() =>
            {
                entry.Object.Active = true;
                if (separates)
                    separator.Active = true;
            });
            count++;
        }
    }

    protected override void Frame()
    {
        if (Pointer.WasPressed && openedIn != Time.Frame && !dropDownContent.ContainsScreenPoint(Pointer.Position))
        {
            justClosed = true;
            ResetJustClosed();
            Close();
            return;
        }
        mailBoxRedDot.Active = Hub.playerClientData.UnreadMailCount > 0;
        discordRedDot.Active = !ST.SaveManager.playerAccountData.discordLinkRewardClaimed;
    }

    /// <summary>Resets <see cref="justClosed"/> after the pointer has been released, because the header's button only reacts to the click then.</summary>
    private void ResetJustClosed() => this.CallAfter(
        () =>
        {
            if (Pointer.IsHeld)
                ResetJustClosed();
            else
                justClosed = false;
        },
        0.1f);

    private static void ClickEffect(Transform entry)
    {
        entry.TweenPunchScale(new Vector3(0.25f, 0.25f, 0), 0.2).RealTime();
        ST.AudioManager.PlaySound("ButtonPositive", isForced: true);
    }
}
