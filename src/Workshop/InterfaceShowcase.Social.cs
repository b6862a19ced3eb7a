using Protocol;

namespace Workshop;

// Windows of the online services, with sample data.
public partial class InterfaceShowcase
{
    private static readonly string[] names = ["Ilva", "Borin Ashbeard", "<b>Loud", "Quill", "Nettle", "Sun over the Harbour", "Oro", "Pim", "Wanda", "Thorn"];

    public void Leaderboards() => UI.OpenLeaderboardHub();

    public void Leaderboard()
    {
        UI.OpenLeaderboard(LeaderboardDataFactory.bossTowerData);
        this.CallAfter(static () =>
        {
            var page = UI.activeLeaderboard!;
            // Select the weekly tab, because it also shows when the week ends.
            page.leaderboardTypeTabButtonsContainer.GetAllInChildren<Button>()[0].Press();
            page.LeaderboardViewDataReceived(new()
            {
                Score = 3_120,
                Rank = 14,
                EntityType = LeaderboardEntityType.Player,
                Name = "The Tower",
                Rewards = [new() { MinRank = 1, MaxRank = 1, Reward = new() }],
                Entries = [.. names.Select(
                    static (name, i) => new LeaderboardEntityData { Id = name, Name = name, AvatarIndex = (uint)i, Score = 98_400 - i * 7_130 })],
            });
        }, 0.8f);
    }

    public void LeaderboardRewards() => UI.OpenLeaderboardRewards(
        [.. new[] { (1, 1, 5000u), (2, 2, 3000u), (3, 3, 2000u), (4, 10, 1000u), (11, 100, 500u) }.Select(static band => new LeaderboardRankReward
        {
            MinRank = band.Item1, MaxRank = band.Item2,
            Reward = new() { Currencies = [new() { CurrencyType = (int)CurrencyType.Gem, CurrencyAmount = band.Item3 },
                new() { CurrencyType = (int)CurrencyType.LeaderboardMedal, CurrencyAmount = band.Item3 / 50 }] },
        })],
        "The Tower", LeaderboardDataFactory.bossTowerData);

    public void Mailbox()
    {
        UI.OpenMailbox();
        this.CallAfter(static () => UI.activeMailbox!.OnInboxMenu(new()
        {
            Messages =
            [
                new()
                {
                    MessageType = "PlainMessage",
                    Id = "1",
                    SenderName = "The Lighthouse",
                    Title = "Thank you for the flame",
                    Content = "It burns again, and everybody on the coast sleeps better.",
                    Date = new(2026, 12, 1),
                    Loot = new()
                    {
                        Currencies = [new() { CurrencyType = (int)CurrencyType.Gem, CurrencyAmount = 250 }],
                        Items = [new() { ItemId = 1, ItemGrade = ItemRank.Epic, UpgradeLevel = 12 }],
                    },
                },
                new()
                {
                    MessageType = "GuildInvite",
                    Id = "2",
                    SenderName = "Borin Ashbeard",
                    Title = "Join the Lamplighters",
                    Content = "We have soup.",
                    Date = new(2026, 12, 3),
                    IsRead = true,
                },
                new()
                {
                    MessageType = "PlainMessage",
                    Id = "3",
                    SenderName = "<b>Loud",
                    Title = "News of the week",
                    Content = "Read all about it.",
                    Date = new(2026, 12, 4),
                    ButtonData = [new() { Url = "https://example.org", Text = "Open the news", ColorHex = "#4f9dff" }],
                },
            ],
        }), 0.8f);
    }

    public void OpenedMail()
    {
        Mailbox();
        this.CallAfter(static () => UI.activeMailbox!.GetAllInChildren<MailListItemUI>()[^1].selfButton.Click.Raise(UI.activeMailbox), 1.4f);
    }

    public void HeroPowerParts()
    {
        var account = ST.SaveManager.playerAccountData;
        account.totalItemPower = 86_400;
        account.totalMasteryPower = 9_300;
        account.totalMountPower = 2_150;
        account.totalPathOfAscensionPower = 12_700;
        UI.OpenHeroPowerPopUp(110_550, 112_000);
    }

    public void OtherPlayer()
    {
        UI.OpenPlayerInspect("someone");
        this.CallAfter(static () => Scene.FindAll<InspectPlayer>()[0].PlayerInspectDataReceived(new()
        {
            Name = "Borin <b>Ashbeard",
            AvatarIndex = 4,
            AttackPower = 84_300,
            MaxAttackPower = 90_120,
            ItemPower = 60_000,
            MasteryPower = 9_000,
            MountPower = 4_000,
            PrestigeLevel = 6,
            CharLevel = 74,
            Guild = new() { GuildName = "Lamplighters", GuildAbbreviation = "LMP", GuildEmblemIndex = 2, GuildIconIndex = 3 },
            AccountCreationDate = new(2026, 3, 1),
            IsOnline = true,
            EquippedItems = [.. new uint[] { 1, 37, 38, 39, 40, 41, 42 }.Select(
                static id => new ItemData { ItemId = id, ItemGrade = ItemRank.Epic, UpgradeLevel = 60, RankRoll = 1 })],
        }), 0.8f);
    }

    public void Community() => UI.OpenDiscordMenu();
}
