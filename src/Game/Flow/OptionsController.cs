using System.Collections;

namespace Game;

/// <summary>
/// The options window. Every change is kept at once; the game stands still while it is open, so all its movements run on real time.
/// One file a concern; this one opens and closes it.
/// </summary>
public partial class OptionsController : PanelWindow
{
    public enum OptionTab
    {
        General = 0,
        Gameplay = 1,
        Interface = 2,
    }

    private const string LastTab = "OptionsLastTab";

    /// <summary>Selecting a tab shows its page.</summary>
    public OrderedDictionary<OptionTab, GenericTabButton> tabButtons = [];
    public Image bg2 = null!;
    public Button doneButton = null!;

    [NotAuthored] public OptionTab? currentTab;

    /// <summary>Something stands above the window: it no longer pulls itself to the front.</summary>
    [NotAuthored] public bool stopUpdate;

    /// <summary>The player has moved the slider of the quality.</summary>
    [NotAuthored] public bool qualityChanged;
    [NotAuthored] public bool settingsChanged;

    private static GameplayManager Hub => ST.GameplayManager;

    private static UIManager UI => ST.UIManager;

    private static Options Options => SaveManager.options;

    /// <summary>The invitation to the community's chat.</summary>
    public static string? discordInviteLink => ST.ConfigManager.GetConfigString("discord_invite");

    public void ChangeTab(OptionTab tab)
    {
        if (currentTab == tab)
            return;
        if (currentTab is { } old && tabButtons.TryGetValue(old, out var before))
            before.SetSelected(false);
        currentTab = tab;
        if (tabButtons.TryGetValue(tab, out var now))
            now.SetSelected(true);
    }

    protected override Pace Motion => Pace.Usual with { Darkness = 0.975f, Settle = 0.15, Shrink = 0.95f };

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

    protected override void Deactivated() => StringTables.LanguageChanged -= ShowQuality;

    protected override void Opening()
    {
        StringTables.LanguageChanged += ShowQuality;
        restorePurchasesButton.Object.Active = false;
        SetUpSupport();
        Run(KeepInFront());
        Hub.Pause(this, true);
        bg2.TweenAlpha(0.975f, 0.25).From(0).RealTime();
        OfferExits();
    }

    protected override void Grow()
    {
        groupRect.Squash(0.04f, 0.1, true);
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
            UIManager.ApplyOptions(true, true);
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
        bg2.TweenAlpha(0, 0.2).RealTime();
        if (currentTab is { } tab)
            Preferences.SetInt(LastTab, (int)tab);
    }

    /// <summary>Forced: it sounds although the game stands still.</summary>
    private static void Play(string sound) => ST.AudioManager.PlaySound(sound, isForced: true);
}
