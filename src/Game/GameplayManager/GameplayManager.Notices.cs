using System.Numerics;

namespace Game;

// Messages at the start of the game, special offers, and reminders on the device.
public partial class GameplayManager
{
    private const string LastAnnouncement = "LastAnnouncementId";
    private const int StarterPacksAbove = 25;
    private const int AscendanceQuest = 25, DivineQuest = 34;

    private static readonly Vector3 promoPosition = new(121.22f, 0, 386);
    private static readonly string[] starterPacks = ["bundle_starterpack_melee", "bundle_starterpack_ranged"];
    private static readonly string[] ascendancePacks = ["bundle_ascendancepack_melee", "bundle_ascendancepack_ranged"];
    private static readonly string[] divinePacks = ["bundle_divinepack_knight", "bundle_divinepack_ranged", "bundle_divinepack_melee"];

    /// <summary>An NPC in the first world who advertises special offers, or null while he isn't there.</summary>
    private QVNpc? starterPackPromoNpc;

    /// <summary>Shows the developers' latest announcement, once per device.</summary>
    public void HandleAnnouncement()
    {
        var configuration = ST.ConfigManager;
        int id = configuration.GetConfigInt("announcement_id");
        if (id == 0 || Preferences.GetInt(LastAnnouncement, 0) >= id || playerLevelController.playerLevel < configuration.GetConfigInt("announcement_minLevel"))
            return;
        string? message = configuration.GetConfigString("announcement_message");
        if (string.IsNullOrEmpty(message))
            return;
        UI.ShowBasicPopUp(ST.Text("i_understand"), ST.Text("announcement"), message, 940);
        Preferences.SetInt(LastAnnouncement, id);
        Preferences.Flush();
    }

    /// <summary>Warns guests that their hero is lost if they lose the device. Starts with the third session.</summary>
    public async Task DoGuestAccountCheck()
    {
        if (ST.SaveManager.GetSessionCount() < 2 || !OutsideServices.AreSet)
            return;
        PlayerInformation account;
        try
        {
            account = await OutsideServices.Current.Accounts.GetPlayerInformation();
        }
        catch (ServiceException e)
        {
            Log.Warning("The account information couldn't be loaded: " + e.Message);
            return;
        }
        if (!this.Alive() || account.AppleId.Length + account.GooglePlayGamesId.Length + account.FacebookId.Length > 0)
            return;
        UI.ShowGenericPopUpForced(
            ST.Text("guest_warning_title"), ST.Text("guest_warning_desc"),
            [
                new(ST.Text("take_the_risk_button"), ButtonGenericTypes.Positive),
                new(ST.Text("sign_in_now_button"), ButtonGenericTypes.Neutral, UI.OpenAccountSettings),
            ],
            700, hideCloseButtons: true);
    }

    /// <summary>Updates which packs the shop offers to this player, and whether an NPC in the world advertises them.</summary>
    public void UpdateShopBundleEligibility()
    {
        var quests = ST.QuestManager;
        Offer(starterPacks, playerLevelController.playerLevel > StarterPacksAbove);
        bool hasAscendance = quests.IsQuestCompleted(AscendanceQuest);
        Offer(ascendancePacks, hasAscendance);
        if (!hasAscendance)
        {
            if (starterPackPromoNpc.Alive())
                starterPackPromoNpc.Object.Destroy();
            starterPackPromoNpc = null;
        }
        else if (!starterPackPromoNpc.Alive() && gameMode == GameMode.OpenWorld && GetWorldLevel() == 1)
            PlacePromoNpc();
        Offer(divinePacks, quests.IsQuestCompleted(DivineQuest));

        static void Offer(string[] bundles, bool isEligible)
        {
            foreach (string bundle in bundles)
                ST.SaveManager.playerAccountData.shopData.SetEligibleForShopBundle(bundle, isEligible);
        }
    }

    private void PlacePromoNpc()
    {
        if (ST.ContentManager.GetNpcData(WorldNpcType.ThalionSwiftswipe) is not { } data
            || ST.ContentManager.InstantiatePrefabNonAsync(data.prefab.Key, promoPosition, Rotations.FromEuler(0, -200, 0))?.Get<QVNpc>() is not { } npc)
            return;
        npc.isTriggerNpc = true;
        npc.npcTalkWhenClose = ST.Text("special_offer");
        starterPackPromoNpc = npc;
        BottomPopUpController? popUp = null;
        npc.OnNpcTriggerEnter += ShowPopUp;
        npc.OnNpcTriggerExit += HidePopUp;

        void ShowPopUp()
        {
            if (!popUp.Alive())
                popUp = UI.ShowBottomPopUp(
                    ST.Text("starter_pack_title"), ST.Text("starter_pack_desc"), ST.Text("check_it_out_button"), UI.RedirectToOffers, "ShopBundlePromo");
        }

        void HidePopUp() => popUp.OrNull()?.Close();
    }

    /// <summary>Schedules a daily reminder to play, starting one day from now.</summary>
    public void ComeBackNotification() =>
        Remind("1", ST.Text("ready_for_more_notif_title"), ST.Text("ready_for_more_notif_desc"), ZavikTimeManager.ServerTime.AddDays(1), repeats: true);

    /// <summary>Schedules a reminder for the time when epic treasure chests are available again.</summary>
    public void DailyChestNotification() =>
        Remind("2", ST.Text("epic_treasure_notif_title"), ST.Text("epic_treasure_notif_desc"), DateTime.Now.AddSeconds(42060), repeats: false);

    /// <summary>Schedules a notification on the device. Replaces the previous one with the same id. The time is rounded down to the minute.</summary>
    internal static void Remind(string id, string title, string body, DateTime at, bool repeats)
    {
        if (!OutsideServices.AreSet)
            return;
        var reminders = OutsideServices.Current.Notifications;
        reminders.Cancel(id);
        reminders.Schedule(new(id, title, body, new(at.Year, at.Month, at.Day, at.Hour, at.Minute, 0), repeats));
    }
}
