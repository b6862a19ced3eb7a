using Newtonsoft.Json;

namespace Game.Tests;

/// <summary>Tests the saves of a signed-in player on a device without a connection.</summary>
public sealed class SaveManagerTests : IDisposable, ITestDialogs
{
    private static readonly DateTime now = new(2026, 1, 5, 10, 0, 0);

    private readonly GameServer server = new(new ServerOptions());

    public SaveManagerTests()
    {
        GameLoop.Reset();
        OutsideServices.Current = StandIns.For(server, new StandInOptions { Dialogs = this });
        OutsideServices.Current.Accounts.SignInAnonymously().GetAwaiter().GetResult();
        ZavikTimeManager.ServerTime = now;
    }

    private static string PlayerId => OutsideServices.Current.Accounts.PlayerId!;

    private static string Key => SaveManager.GetPlayerLocalSaveKey();

    public void Dispose()
    {
        OutsideServices.Current = null!;
        RootManager.cloudManager = null!;
        server.Dispose();
    }

    Task<bool> ITestDialogs.ConfirmPurchase(StoreProduct product, PlayMoney money) => Task.FromResult(false);

    Task<bool> ITestDialogs.ShowVideo(string placement, TimeSpan watchTime) => Task.FromResult(false);

    [Fact]
    public void Save_requests_of_one_frame_are_combined()
    {
        var saves = Start();
        Assert.Equal([2L, 2L, 4L], new[] { SaveCountAfter(0), SaveCountAfter(0.5), SaveCountAfter(0.7) });

        var answers = new List<string>();
        saves.SaveAll_Local(isForced: false);
        saves.ForcedRemoteAndLocalSave(sent => answers.Add($"first {sent}"));
        saves.ForcedRemoteAndLocalSave(sent => answers.Add($"second {sent}"));
        GameLoop.Step(0.01);
        Assert.Equal(5, saves.playerProgressData.saveCount.Value);
        Assert.Equal(["second False"], answers);

        long SaveCountAfter(double seconds)
        {
            GameLoop.Step(seconds);
            for (int i = 0; i < 10; i++)
                saves.SaveAll_Local(isForced: false);
            GameLoop.Step(0.01);
            return saves.playerProgressData.saveCount;
        }
    }

    /// <summary>Periodic saves come every 15 seconds, and never while the game is paused. Changes must not wait that long.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(0)]
    public void Changes_right_after_a_save_are_saved_a_second_later(float scale)
    {
        var saves = Start();
        Time.Scale = scale;
        saves.SaveAll_Local(isForced: false);
        GameLoop.Step(0.1);
        saves.playerAccountData.playerName = "Zoë";
        saves.SaveAll_Local(isForced: false);
        for (int i = 0; i < 12; i++)
            GameLoop.Step(0.1);
        TestGame.WaitForWorker(() => LocalSave()?.playerAccountData.playerName == "Zoë");
        Assert.Equal(4, saves.playerProgressData.saveCount.Value);

        // The extra save is skipped if another save has already included the changes.
        saves.SaveAll_Local(isForced: false);
        GameLoop.Step(0.1);
        saves.ForcedRemoteAndLocalSave();
        for (int i = 0; i < 12; i++)
            GameLoop.Step(0.1);
        Assert.Equal(5, saves.playerProgressData.saveCount.Value);
    }

    [Fact]
    public void Play_time_and_periodic_saves_stop_while_the_game_is_paused()
    {
        var saves = Start();
        for (int i = 0; i < 17; i++)
            GameLoop.Step(1);
        Assert.Equal(16, saves.playerAccountData.playerTimeSpentPlaying.Value);
        Assert.Equal(2, saves.playerProgressData.saveCount.Value);

        Time.Scale = 0;
        int played = saves.playerAccountData.playerTimeSpentPlaying;
        for (int i = 0; i < 16; i++)
            GameLoop.Step(1);
        Assert.Equal(played, saves.playerAccountData.playerTimeSpentPlaying.Value);
        saves.SaveAll_Local(isForced: true);
        GameLoop.Step(1);
        Assert.Equal(4, saves.playerProgressData.saveCount.Value);
    }

    [Fact]
    public void Local_save_can_be_read_only_for_its_player()
    {
        var saves = Start();
        saves.playerAccountData.playerName = "Zoë";
        saves.SaveAll_Local(isForced: false);
        TestGame.WaitForWorker(() => Preferences.Has(Key));

        Assert.Equal("Zoë", LocalSave()!.playerAccountData.playerName);
        Assert.Null(SaveManager.GetDevicePrefs<SaveManager.CombinedPlayerSaveData>(Key, "somebody else"));
        Assert.Null(SaveManager.GetDevicePrefs<SaveManager.CombinedPlayerSaveData>("QVN_CombinedData_nobody", "nobody"));
    }

    [Fact]
    public void Closing_the_game_saves_unless_the_player_has_logged_out()
    {
        var saves = Start();
        saves.playerAccountData.playerName = "Zoë";
        GameLoop.Shutdown();
        Assert.Equal("Zoë", LocalSave()!.playerAccountData.playerName);

        Preferences.Delete(Key);
        saves = Start();
        saves.isApplicationQuitBecauseOfLogout = true;
        GameLoop.Shutdown();
        Assert.Null(LocalSave());
    }

    [Theory]
    [InlineData("no base 64!")]
    [InlineData("AAAA")]
    [InlineData(null)]
    public void Damaged_local_save_is_kept_under_another_key_and_ignored(string? text)
    {
        text ??= SaveManager.EncryptString(
            """{"playerProgressData":{"level":""", SaveManager.ConvertToFixedLength(PlayerId, 32), SaveManager.ConvertToFixedLength(PlayerId, 16));
        Preferences.SetString(Key, text);

        Assert.Null(LocalSave());
        Assert.Equal(text, Preferences.GetString(Key + "_Unreadable"));
    }

    [Fact]
    public void Slow_write_never_replaces_a_newer_one()
    {
        var saves = Start();
        string key = SaveManager.ConvertToFixedLength(PlayerId, 32), iv = SaveManager.ConvertToFixedLength(PlayerId, 16);
        saves.SetDevicePrefs(Key, '"' + new string('x', 30_000_000) + '"', key, iv);
        saves.SetDevicePrefs(Key, "\"new\"", key, iv);
        saves.SetDevicePrefs(Key + 2, '"' + new string('x', 60_000_000) + '"', key, iv);
        TestGame.WaitForWorker(() => Preferences.Has(Key + 2));

        Assert.Equal("new", SaveManager.GetDevicePrefs<string>(Key, PlayerId));
    }

    [Fact]
    public void Loading_removes_expired_data_and_converts_old_formats()
    {
        var save = SaveManager.DefaultCombinedPlayerSaveData();
        var progress = save.playerProgressData;
        progress.sessionCount = 3;
        progress.questSaveData.completedQuestIds.Add(2);
        progress.playerSkillTreeData.activePresetId = 7;
        progress.playerSkillTreeData.presets = new() { [5] = new(), [3] = new() };
        progress.masteryData.masteries =
            [new Mastery(WeaponMasteryType.Bow) { level = 9, currentXp = 2, talentPoints = [new(104, 5) { pointsSpent = 3 }] }];
        progress.loadouts[0] = new() { includeMastery = true, talentPoints = [new(104, 5) { pointsSpent = 2 }] };
        progress.loadouts[1] = new() { talentPoints = [new(104, 5)] };
        save.playerAccountData.shopData.history.purchaseRecords = [new("growth_fund", now), new("growth_fund", now)];
        save.playerWorldData.TreasureChestCooldown = new() { ["over"] = now.ToBinary(), ["runs"] = now.AddSeconds(1).ToBinary() };
        save.playerWorldData.Spawners = new()
        {
            ["over"] = [new() { cooldownEndTime = now.ToBinary() }],
            ["runs"] = [new() { cooldownEndTime = now.ToBinary() }, new() { cooldownEndTime = now.AddHours(1).ToBinary(), deadCount = 2 }],
            ["empty"] = [],
        };

        var saves = Start(save);

        Assert.Equal(4, saves.GetSessionCount());
        Assert.Equal([0f, 0f, 0f], saves.playerWorldData.lastPosition);
        Assert.Equal(5, progress.playerSkillTreeData.activePresetId);
        var bow = progress.masteryData.data![WeaponMasteryType.Bow];
        Assert.Equal((9, 2f, 3), ((int)bow.level, (float)bow.xp, (int)bow.points[104]));
        Assert.Equal([2, 0], progress.loadouts.Values.Select(loadout => loadout.talents!.GetValueOrDefault(104).Value));
        Assert.All(progress.loadouts.Values, loadout => Assert.Null(loadout.talentPoints));
        Assert.Equal(2, save.playerAccountData.shopData.history.shopHistory["growth_fund"]);
        Assert.Equal(["runs"], saves.playerWorldData.TreasureChestCooldown.Keys);
        Assert.Equal(["runs"], saves.playerWorldData.Spawners.Keys);
        Assert.Equal(2, Assert.Single(saves.playerWorldData.Spawners["runs"]).deadCount);
    }

    [Fact]
    public void Missing_parts_of_a_save_get_default_values()
    {
        var saves = Start(JsonConvert.DeserializeObject<SaveManager.CombinedPlayerSaveData>(
            """{"playerProgressData":{"level":4}}""", SaveManager.jsonSettings));

        Assert.Equal(4, saves.playerProgressData.level.Value);
        Assert.Empty(saves.playerProgressData.inventoryData);
        Assert.Equal(8.78f, saves.playerWorldData.lastPosition[0]);
    }

    [Fact]
    public void Options_are_restored_and_unreadable_ones_get_default_values()
    {
        var saves = Start();
        SaveManager.options = new() { quality = 3, selectedSalvageRanks = new() { [ItemRank.Epic] = false }, mapPreferences = { fontSize = 1.5f } };
        saves.SaveOptions();
        string text = Preferences.GetString("QVN_OptionSettings");
        SaveManager.LoadOptions();

        Assert.Contains("""{"_serializedList":[{"Key":3,"Value":false}]}""", string.Concat(text.Where(c => !char.IsWhiteSpace(c))));
        Assert.Equal((3, 1.5f), (SaveManager.options.quality, SaveManager.options.mapPreferences.fontSize));
        Assert.Equal([new(ItemRank.Epic, false)], SaveManager.options.selectedSalvageRanks);
        Assert.Equal(6, SaveManager.options.enabledNotificationTypes.Count);

        Preferences.SetString("QVN_OptionSettings", """{"selectedSalvageRanks":null,"mapPreferences":null}""");
        SaveManager.LoadOptions();
        Assert.Equal((2, 1), (SaveManager.options.selectedSalvageRanks.Count, SaveManager.options.mapPreferences.fontSize));
        Preferences.SetString("QVN_OptionSettings", """{"musicOn":false,"selectedSalvageRanks":{"_serializedList":[null]}}""");
        SaveManager.LoadOptions();
        Assert.True(SaveManager.options.musicOn);

        Preferences.SetString("QVN_OptionSettings", "{\"quality\":");
        foreach (var (memory, quality) in new[] { (800, 1), (1500, 0), (5999, 1), (6000, 2) })
        {
            Device.Memory = memory;
            SaveManager.LoadOptions();
            Assert.Equal(quality, SaveManager.options.quality);
        }
    }

    private static SaveManager Start(SaveManager.CombinedPlayerSaveData? save = null)
    {
        var managers = SceneObject.Create("Managers");
        managers.Add<AnimationManager>();
        managers.Add<ZavikCloudManager>().LoadedCombinedPlayerSaveData = save;
        return managers.Add<SaveManager>();
    }

    private static SaveManager.CombinedPlayerSaveData? LocalSave() => SaveManager.GetDevicePrefs<SaveManager.CombinedPlayerSaveData>(Key, PlayerId);
}
