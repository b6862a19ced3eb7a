using System.Globalization;
using Newtonsoft.Json;

namespace Game;

// Support, the player's account, and buttons for leaving the game or a game mode.
public partial class OptionsController
{
    private const string LastRescue = "LastImStuckTime1";

    /// <summary>Seconds until the player can rescue a stuck hero again.</summary>
    private const int RescueCooldown = 1800;

    /// <summary>Address of the privacy policy. Replace this placeholder before you publish the game.</summary>
    public static string PrivacyPolicyAddress { get; set; } = "https://wanderer.example/privacy";

    public Button imStuckButton = null!;
    public Button deviceInfoButton = null!;
    public Button accountButton = null!;
    public Button discordButton = null!;
    public Button privacyPolicyButton = null!;
    public Button restorePurchasesButton = null!;
    public Button quitButton = null!;
    public Button exitEternalRiftButton = null!;
    public Button exitLabyrinthButton = null!;

    public static void OpenPrivacyPolicy() => UI.OpenPage(PrivacyPolicyAddress, ST.Text("privacy_policy"), ST.Text("privacy_in_short"));

    private void SetUpSupport()
    {
        imStuckButton.Click.Add(ImStuck);
        discordButton.Click.Add(() => OpenAbove(discordButton, UI.OpenDiscordMenu));
        privacyPolicyButton.Click.Add(() => OpenAbove(privacyPolicyButton, OpenPrivacyPolicy));
        accountButton.Click.Add(() => OpenAbove(accountButton, UI.OpenAccountSettings));
        deviceInfoButton.Click.Add(DeviceInfoButtonOnClick);
        quitButton.Click.Add(Quit);
    }

    /// <summary>
    /// Closes the game in the same way as the window's close button, which saves first. If a run would be lost, the player is asked to confirm.
    /// </summary>
    private void Quit()
    {
        if (Hub.ActiveMode?.LostByQuitting is not { } loss)
        {
            End();
            return;
        }
        stopUpdate = true;
        UI.ShowGenericPopUpForced(
            ST.Text("quit_game"), loss, [new(ST.Text("cancel"), ButtonGenericTypes.Neutral), new(ST.Text("quit"), ButtonGenericTypes.Negative, End)], 430,
            hideCloseButtons: true);

        void End()
        {
            Close();
            GameLoop.RequestQuit();
        }
    }

    private void OpenAbove(Button button, Action open)
    {
        button.Transform.ClickEffect();
        stopUpdate = true;
        open();
    }

    /// <summary>Offers to take a hero who can't move anymore back to the start of the world.</summary>
    private void ImStuck()
    {
        if (!Hub.IsInGame() || Hub.gameMode != GameMode.OpenWorld || Hub.player.IsDead)
        {
            ShowError(ST.Text("rescue_not_now"), isAttached: false);
            return;
        }
        var now = ZavikTimeManager.Now();
        double passedSeconds = (now - ReadLastRescue()).TotalSeconds;
        if (passedSeconds is >= 0 and < RescueCooldown)
        {
            ShowError(ST.Text("rescue_again_in", ST.FormatSeconds((int)(RescueCooldown - passedSeconds))), isAttached: true);
            return;
        }
        stopUpdate = true;
        Play("ButtonPositive");
        UI.ShowGenericPopUpForced(
            ST.Text("im_stuck"), ST.Text("im_stuck_desc"),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Neutral),
                new(ST.Text("yes"), ButtonGenericTypes.Positive, () => Rescue(now)),
            ],
            450, hideCloseButtons: true);
    }

    private void ShowError(string text, bool isAttached)
    {
        stopUpdate = true;
        UI.BubbleNotification(imStuckButton.Transform, text, attachToTarget: isAttached, offset: new(0, 40, 0));
    }

    private static DateTime ReadLastRescue()
    {
        try
        {
            return Preferences.GetString(LastRescue) is { Length: > 0 } text
                ? JsonConvert.DeserializeObject<DateTime>(text, SaveManager.jsonSettings)
                : DateTime.MinValue;
        }
        catch (JsonException)
        {
            // If the stored date is damaged, allow the rescue.
            return DateTime.MinValue;
        }
    }

    private void Rescue(DateTime pressed)
    {
        Close();
        Preferences.SetString(LastRescue, JsonConvert.SerializeObject(pressed, SaveManager.jsonSettings));
        Preferences.Flush();
        var start = ContentDatabase.GetWorldDefaultSpawnPoint(Hub.GetWorldLevel());
        // Replace the last checkpoint, because it may be where the hero got stuck.
        ST.SaveManager.SetPlayerLastCheckpoint(start);
        Hub.player.Teleport(start, isWithLoading: true, isWithHeroicLanding: true);
    }

    private void DeviceInfoButtonOnClick()
    {
        stopUpdate = true;
        string variant = ST.ConfigManager.GetConfigString("variant_id") is { } id && id != "default" ? "/" + id : "";
        UI.ShowBasicPopUp(
            ST.Text("done"), ST.Text("support_information_title"),
            string.Create(CultureInfo.InvariantCulture, $"""
                <b>OS:</b> {Device.System}
                <b>Device Model:</b> {Device.Model}
                <b>Device Type:</b> {Device.Kind}

                <b>Graphics Memory Size:</b> {Device.GraphicsMemory} MB
                <b>System Memory Size:</b> {Device.Memory} MB

                <b>Game Resolution:</b> {Screen.Width} x {Screen.Height}
                <b>Screen DPI:</b> {Device.Dpi}

                <b>Player ID:</b> {OutsideServices.Current.Accounts.PlayerId}
                <b>Version:</b> {Device.GameVersion}{variant}
                """),
            920);
    }

    private void OfferExits()
    {
        Offer(exitEternalRiftButton, Hub.eternalRiftController);
        Offer(exitLabyrinthButton, Hub.labyrinthController);

        void Offer(Button button, IGameMode mode)
        {
            if (!ModeExit.IsOpen(mode))
                return;
            button.Object.Active = true;
            button.Click.Clear();
            button.Click.Add(() =>
            {
                stopUpdate = true;
                ModeExit.Ask(mode, Close);
            });
        }
    }
}
