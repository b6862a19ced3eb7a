using Microsoft.Data.Sqlite;

namespace Server.Tests;

public sealed class SaveTests : IDisposable
{
    /// <summary>JSON that would change if the server parsed it and wrote it again: long numbers, fractions, dates, escapes, order and spaces.</summary>
    private const string SensitiveJson =
        """, "spawner": 5250000000000000123, "f": 1.10, "e": 1E+2, "date": "2026-01-01T00:00:00.1230000+02:00", "name": "Zo\u00eb é 😀", "b" : [ ]""";

    private readonly TestWorld world = new(onDisk: true);

    public void Dispose() => world.Dispose();

    [Fact]
    public void Save_is_unchanged_after_restart()
    {
        string player = world.NewPlayer().Player;
        string save = TestWorld.Save(2, 7, SensitiveJson);
        Assert.Equal("SaveGameSuccess", world.LogIn(player).Save(save)["type"]!.ToString());

        world.Restart();

        Assert.Equal(save, world.Server.Saves.Text(player));
        var game = world.Connect();
        game.LogIn(world.TokenOf(player), TestWorld.Save(2, 6));
        Assert.Contains($"\"save_data\":{save},", game.LastReceived);
    }

    [Theory]
    [InlineData("null")]
    [InlineData("\"text\"")]
    [InlineData("{}")]
    [InlineData("""{"playerProgressData":{},"playerWorldData":{}}""")]
    [InlineData("""{"playerProgressData":{},"playerWorldData":{},"playerAccountData":null}""")]
    public void Incomplete_save_never_replaces_complete_one(string broken)
    {
        string player = world.NewPlayer().Player;
        string save = TestWorld.Save(2, 7);
        var game = world.LogIn(player, save);

        Assert.Equal("SaveGameError", game.Save(broken)["data"]!["code"]!.ToString());
        Assert.Equal(save, world.Server.Saves.Text(player));
    }

    [Fact]
    public void Outdated_save_is_confirmed_but_not_stored()
    {
        string player = world.NewPlayer().Player;
        var game = world.LogIn(player);
        game.Save(TestWorld.Save(2, 8));

        Assert.Equal("SaveGameSuccess", game.Save(TestWorld.Save(2, 7))["type"]!.ToString());
        Assert.Equal(TestWorld.Save(2, 8), world.Server.Saves.Text(player));
    }

    [Fact]
    public void Imported_save_is_used_by_next_session_even_with_less_progress()
    {
        string player = world.NewPlayer().Player;
        var running = world.LogIn(player, TestWorld.Save(9, 900));
        string file = Path.Combine(world.Folder, "import.json");
        File.WriteAllText(file, TestWorld.Save(1, 1));

        world.Execute($"save import {player} {file}");
        running.Save(TestWorld.Save(9, 902));
        var next = world.Connect();
        var answer = next.LogIn(world.TokenOf(player), TestWorld.Save(9, 902));

        Assert.Equal(TestWorld.Save(1, 1), answer["data"]!["save_data"]!.ToJsonString());
        next.Save(TestWorld.Save(2, 3));
        Assert.Equal(TestWorld.Save(2, 3), world.Server.Saves.Text(player));
        Assert.Null(world.Connect().LogIn(world.TokenOf(player), TestWorld.Save(3, 4))["data"]!["save_data"]);
    }

    [Fact]
    public void Damaged_save_is_replaced_by_save_of_game()
    {
        const string damaged = """{"playerProgressData":{"sessionC""";
        string player = world.NewPlayer().Player;
        world.LogIn(player, TestWorld.Save(5, 9));
        world.Server.Data.Run("UPDATE save SET text = $2 WHERE player = $1", player, damaged);

        Assert.Null(world.Connect().LogIn(world.TokenOf(player), TestWorld.Save(5, 8))["data"]!["save_data"]);

        Assert.Equal(TestWorld.Save(5, 8), world.Server.Saves.Text(player));
        Assert.Equal(damaged, File.ReadAllText(Path.Combine(world.Folder, $"save-{player}.damaged")));
    }

    [Theory]
    [InlineData("garbage")]
    [InlineData("torn")]
    public void Damaged_world_is_kept_and_next_login_restores_save(string damage)
    {
        string player = world.NewPlayer().Player;
        world.LogIn(player, TestWorld.Save(5, 5));
        string file = Path.Combine(world.Folder, "world.db");
        byte[] damaged = [];

        world.Restart(meanwhile: () =>
        {
            damaged = File.ReadAllBytes(file);
            damaged = damage == "garbage" ? [.. "this is no database"u8, .. damaged] : WithMissingPage(damaged);
            File.WriteAllBytes(file, damaged);
        });

        string damagedFile = Assert.Single(Directory.GetFiles(world.Folder, "world.db.damaged-*"));
        Assert.Equal(damaged, File.ReadAllBytes(damagedFile));
        Assert.Null(world.Server.Saves.Text(player));
        world.Server.Accounts.Create(player);
        world.LogIn(player, TestWorld.Save(6, 6));
        Assert.Equal(TestWorld.Save(6, 6), world.Server.Saves.Text(player));
    }

    [Fact]
    public void World_that_can_be_read_a_moment_later_is_not_replaced()
    {
        string player = world.NewPlayer().Player, file = Path.Combine(world.Folder, "world.db");
        world.LogIn(player, TestWorld.Save(5, 5));

        world.Restart(meanwhile: () =>
        {
            byte[] intact = File.ReadAllBytes(file);
            File.WriteAllText(file, "This is no database.");
            Task.Delay(100).ContinueWith(_ => File.WriteAllBytes(file, intact), TaskScheduler.Default);
        });

        Assert.Equal(TestWorld.Save(5, 5), world.Server.Saves.Text(player));
    }

    /// <summary>On Windows, a virus scanner can block a file for a moment. Here, a folder does.</summary>
    [Fact]
    public void Server_starts_although_a_file_is_blocked_for_a_moment() =>
        world.Restart(meanwhile: () =>
        {
            string settings = Path.Combine(world.Folder, "server.json");
            File.Delete(settings);
            Directory.CreateDirectory(settings);
            Task.Delay(250).ContinueWith(_ => Directory.Delete(settings), TaskScheduler.Default);
        });

    /// <summary>A server for others makes a backup as soon as it starts, even if the world has just been replaced with an empty one.</summary>
    [Fact]
    public void New_world_does_not_replace_backup_of_lost_one()
    {
        string file = Path.Combine(world.Folder, "world.db");
        world.Restart(meanwhile: () =>
        {
            File.Copy(file, file + ".daily");
            File.WriteAllText(file, "This is no database.");
        });

        Assert.False(File.Exists(file + ".daily"));
        Assert.Single(Directory.GetFiles(world.Folder, "world.db.daily-*"));
    }

    [Fact]
    public void World_of_newer_version_is_not_changed()
    {
        var refusal = Assert.Throws<ServerStartException>(() => world.Restart(meanwhile: () =>
        {
            using var file = new SqliteConnection($"Data Source={Path.Combine(world.Folder, "world.db")};Pooling=False");
            file.Open();
            using var command = file.CreateCommand();
            command.CommandText = "PRAGMA user_version = 999";
            command.ExecuteNonQuery();
        }));

        Assert.Contains("newer version", refusal.Message);
        Assert.Empty(Directory.GetFiles(world.Folder, "*damaged*"));
    }

    /// <summary>In older worlds, daily limits and raids belong to the guild instead of the player. The data of the current day must be kept.</summary>
    [Fact]
    public void Data_of_older_world_is_converted()
    {
        world.Restart(meanwhile: () =>
        {
            foreach (string part in Directory.GetFiles(world.Folder, "world.db*"))
                File.Delete(part);
            using var file = new SqliteConnection($"Data Source={Path.Combine(world.Folder, "world.db")};Pooling=False");
            file.Open();
            using var command = file.CreateCommand();
            command.CommandText = string.Join('\n', Schema.Steps.Take(2)) + """
                INSERT INTO guild VALUES ('old', 'Old', 'old', 'O', 'o', '', 0, 0, 0, 0, 1, 0, NULL, 0, 0);
                INSERT INTO contribution VALUES ('old', 20454, 'ann', 1, 5);
                INSERT INTO bounty VALUES ('old', 20454, 0, 5, 7, 10, 300, NULL, NULL, NULL);
                INSERT INTO raid VALUES ('raid', 'old', 20454, 0, 3, 900, 1000);
                INSERT INTO raider VALUES ('raid', 'ann', 100, 1, 2, 3, 4, 5, 6);
                PRAGMA user_version = 2;
                """;
            command.ExecuteNonQuery();
        });

        Assert.Equal(5u, world.Server.Economy.GivenBy("ann", CurrencyType.Gold));
        Assert.Equal(7u, world.Server.Economy.BountiesOf("old")[0].Record.QuestProgress);
        Assert.Equal(new Raid("raid", "old", 20454, 3, 900, 1000), world.Server.Raids.Today("old"));
        Assert.Equal((100, 6f), world.Server.Data.First("SELECT damage, z FROM raider WHERE player = 'ann'", row => (row.GetInt32(0), row.GetFloat(1))));
    }

    [Fact]
    public void Failed_transaction_changes_nothing()
    {
        string player = world.NewPlayer().Player;

        Assert.Throws<SqliteException>(() => world.Server.Data.Transaction(() =>
        {
            world.Server.Accounts.SetTester(player, true);
            world.Server.Data.Run("INSERT INTO nowhere VALUES (1)");
        }));

        Assert.False(world.Server.Accounts.Find(player)!.Tester);
    }

    /// <summary>Otherwise the next transaction that fails would run the action.</summary>
    [Fact]
    public void Nothing_can_be_undone_outside_a_transaction() =>
        Assert.Throws<InvalidOperationException>(() => world.Server.Data.OnRollback(() => { }));

    [Fact]
    public void Second_server_in_same_folder_explains_what_to_do()
    {
        var refusal = Assert.Throws<FolderInUseException>(() => new GameServer(new ServerOptions { DataFolder = world.Folder }));

        Assert.Contains("--server", refusal.Message);
        Assert.Contains("--data", refusal.Message);
    }

    /// <summary>Clears a part of the file, as a failing disk could.</summary>
    private static byte[] WithMissingPage(byte[] file)
    {
        file.AsSpan(4096, 4096).Clear();
        return file;
    }
}
