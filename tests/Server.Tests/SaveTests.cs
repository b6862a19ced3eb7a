using Microsoft.Data.Sqlite;

namespace Server.Tests;

public sealed class SaveTests : IDisposable
{
    /// <summary>All that reading and writing a tree again would change: long numbers, fractions, dates, escapes, order and blanks.</summary>
    private const string Delicate =
        """, "spawner": 5250000000000000123, "f": 1.10, "e": 1E+2, "date": "2026-01-01T00:00:00.1230000+02:00", "name": "Zo\u00eb é 😀", "b" : [ ]""";

    private readonly TestWorld world = new(onDisk: true);

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_save_survives_a_restart_to_the_letter()
    {
        string player = world.NewPlayer().Player;
        string save = TestWorld.Save(2, 7, Delicate);
        Assert.Equal("SaveGameSuccess", world.Enter(player).Save(save)["type"]!.ToString());

        world.Restart();

        Assert.Equal(save, world.Server.Saves.Text(player));
        var game = world.Connect();
        game.LogIn(world.TokenOf(player), TestWorld.Save(2, 6));
        Assert.Contains($"\"save_data\":{save},", game.LastHeard);
    }

    [Theory]
    [InlineData("null")]
    [InlineData("\"text\"")]
    [InlineData("{}")]
    [InlineData("""{"playerProgressData":{},"playerWorldData":{}}""")]
    [InlineData("""{"playerProgressData":{},"playerWorldData":{},"playerAccountData":null}""")]
    public void Half_a_save_never_replaces_a_whole_one(string broken)
    {
        string player = world.NewPlayer().Player;
        string save = TestWorld.Save(2, 7);
        var game = world.Enter(player, save);

        Assert.Equal("SaveGameError", game.Save(broken)["data"]!["code"]!.ToString());
        Assert.Equal(save, world.Server.Saves.Text(player));
    }

    [Fact]
    public void A_save_that_was_overtaken_on_the_way_is_confirmed_and_left_out()
    {
        string player = world.NewPlayer().Player;
        var game = world.Enter(player);
        game.Save(TestWorld.Save(2, 8));

        Assert.Equal("SaveGameSuccess", game.Save(TestWorld.Save(2, 7))["type"]!.ToString());
        Assert.Equal(TestWorld.Save(2, 8), world.Server.Saves.Text(player));
    }

    [Fact]
    public void An_imported_save_reaches_the_next_run_whatever_the_counters_say()
    {
        string player = world.NewPlayer().Player;
        var running = world.Enter(player, TestWorld.Save(9, 900));
        string file = Path.Combine(world.Folder, "import.json");
        File.WriteAllText(file, TestWorld.Save(1, 1));

        world.Say($"save import {player} {file}");
        running.Save(TestWorld.Save(9, 902));
        var next = world.Connect();
        var answer = next.LogIn(world.TokenOf(player), TestWorld.Save(9, 902));

        Assert.Equal(TestWorld.Save(1, 1), answer["data"]!["save_data"]!.ToJsonString());
        next.Save(TestWorld.Save(2, 3));
        Assert.Equal(TestWorld.Save(2, 3), world.Server.Saves.Text(player));
        Assert.Null(world.Connect().LogIn(world.TokenOf(player), TestWorld.Save(3, 4))["data"]!["save_data"]);
    }

    [Fact]
    public void A_save_with_a_few_damaged_bytes_gives_way_to_the_one_that_the_player_brings()
    {
        const string damaged = """{"playerProgressData":{"sessionC""";
        string player = world.NewPlayer().Player;
        world.Enter(player, TestWorld.Save(5, 9));
        world.Server.Data.Run("UPDATE save SET text = $2 WHERE player = $1", player, damaged);

        Assert.Null(world.Connect().LogIn(world.TokenOf(player), TestWorld.Save(5, 8))["data"]!["save_data"]);

        Assert.Equal(TestWorld.Save(5, 8), world.Server.Saves.Text(player));
        Assert.Equal(damaged, File.ReadAllText(Path.Combine(world.Folder, $"save-{player}.damaged")));
    }

    [Theory]
    [InlineData("garbage")]
    [InlineData("torn")]
    public void A_damaged_world_is_put_aside_and_refilled_by_the_next_login(string damage)
    {
        string player = world.NewPlayer().Player;
        world.Enter(player, TestWorld.Save(5, 5));
        string file = Path.Combine(world.Folder, "world.db");
        byte[] damaged = [];

        world.Restart(meanwhile: () =>
        {
            damaged = File.ReadAllBytes(file);
            damaged = damage == "garbage" ? [.. "this is no database"u8, .. damaged] : Torn(damaged);
            File.WriteAllBytes(file, damaged);
        });

        string aside = Assert.Single(Directory.GetFiles(world.Folder, "world.db.damaged-*"));
        Assert.Equal(damaged, File.ReadAllBytes(aside));
        Assert.Null(world.Server.Saves.Text(player));
        world.Server.Accounts.Create(player);
        world.Enter(player, TestWorld.Save(6, 6));
        Assert.Equal(TestWorld.Save(6, 6), world.Server.Saves.Text(player));
    }

    [Fact]
    public void A_world_of_a_newer_version_is_left_alone()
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

    /// <summary>Today's counts and today's raid of a world from before they belonged to the player.</summary>
    [Fact]
    public void An_older_world_is_taken_over_whole()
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
    public void Changes_are_kept_wholly_or_not_at_all()
    {
        string player = world.NewPlayer().Player;

        Assert.Throws<SqliteException>(() => world.Server.Data.Transaction(() =>
        {
            world.Server.Accounts.SetTester(player, true);
            world.Server.Data.Run("INSERT INTO nowhere VALUES (1)");
        }));

        Assert.False(world.Server.Accounts.Find(player)!.Tester);
    }

    [Fact]
    public void A_second_copy_on_the_same_folder_is_told_what_to_do()
    {
        var refusal = Assert.Throws<FolderInUseException>(() => new GameServer(new ServerOptions { DataFolder = world.Folder }));

        Assert.Contains("--server", refusal.Message);
        Assert.Contains("--data", refusal.Message);
    }

    /// <summary>A page in the middle is gone, as after a failing disk.</summary>
    private static byte[] Torn(byte[] file)
    {
        file.AsSpan(4096, 4096).Clear();
        return file;
    }
}
