using System.Collections;

namespace Game;

/// <summary>The options window. Changes are saved immediately. The game is paused while the window is open, so all its animations use real time.</summary>
public partial class OptionsController : PanelWindow
{
    public enum OptionTab
    {
        General = 0,
        Gameplay = 1,
        Interface = 2,
    }

    private const string LastTab = "OptionsLastTab";

    /// <summary>A button for each tab. Selecting it shows the tab's page.</summary>
    public OrderedDictionary<OptionTab, GenericTabButton> tabButtons = [];
    public Image bg2 = null!;
    public Button doneButton = null!;

    [NotAuthored] public OptionTab? currentTab;

    /// <summary>Whether another window has been opened above this one. The options window then stops moving itself to the front.</summary>
    [NotAuthored] public bool stopUpdate;

    /// <summary>Whether the player has moved the slider for graphics quality.</summary>
    [NotAuthored] public bool qualityChanged;
    [NotAuthored] public bool settingsChanged;

    private static GameplayManager Hub => ST.GameplayManager;

    private static UIManager UI => ST.UIManager;

    private static Options Options => SaveManager.options;

    /// <summary>Invitation link to the community chat.</summary>
    public static string? discordInviteLink => ST.ConfigManager.GetConfigString("discord_invite");

    public void ChangeTab(OptionTab tab)
    {
        if (currentTab == tab)
            return;
        if (currentTab is { } old && tabButtons.TryGetValue(old, out var oldButton))
            oldButton.SetSelected(false);
        currentTab = tab;
        if (tabButtons.TryGetValue(tab, out var newButton))
            newButton.SetSelected(true);
    }

    protected override Pace Motion => Pace.Usual with { BackgroundOpacity = 0.975f, Settle = 0.15, EndScale = 0.95f };

    protected override string CloseSound => "ButtonNegative";

    protected override void Created()
    {
        base.Created();
        Time.Stopped.While(this);
        foreach (var (tab, button) in tabButtons)
        {
            button.SetSelected(false);
            button.GetButton().Click.Add(() => ChangeTab(tab));
        }
        ChangeTab((OptionTab)Preferences.GetInt(LastTab));
    }

    protected override void Opening()
    {
        StringTables.LanguageChanged += ShowQuality;
        restorePurchasesButton.Object.Active = false;
        SetUpSupport();
        Run(KeepInFront());
        Hub.Pause(this, true);
        bg2.TweenAlpha(0.975f, 0.25).From(0);
        OfferExits();
    }

    protected override void Grow()
    {
        groupRect.Squash(0.04f, 0.1);
        SetUpRows();
        SetUpNotifications();
        SetUpSliders();
        doneButton.Click.Add(Done);
    }

    private IEnumerator KeepInFront()
    {
        while (!stopUpdate)
        {
            Transform.SetAsLastSibling();
            yield return null;
        }
    }

    private void Done()
    {
        if (!qualityChanged || Options.quality != 3)
        {
            ApplyAndClose();
            return;
        }
        stopUpdate = true;
        UI.ShowGenericPopUpForced(
            ST.Text("high_quality_warning_title"), ST.Text("high_quality_warning_desc"),
            [new(ST.Text("i_understand"), ButtonGenericTypes.Positive, ApplyAndClose)],
            430, hideCloseButtons: true);

        void ApplyAndClose()
        {
            UIManager.ApplyOptions(applyCamera: true, fromOptions: true);
            Close();
        }
    }

    protected override void Closing()
    {
        Hub.Pause(this, false);
        PlayWaitingMusic();
        if (settingsChanged)
            Options.RaiseChanged();
        ApplyParticleDensity();
        bg2.TweenAlpha(0, 0.2);
        if (currentTab is { } tab)
            Preferences.SetInt(LastTab, (int)tab);
    }

    /// <summary>Plays a sound, even though the game is paused.</summary>
    private static void Play(string sound) => ST.AudioManager.PlaySound(sound, isForced: true);
}
