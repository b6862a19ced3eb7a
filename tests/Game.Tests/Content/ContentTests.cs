using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Game.Tests;

/// <summary>Loads all content once. Problems in it are logged as errors.</summary>
public class ContentTests
{
    public static TheoryData<string> TemplateFiles => [.. ContentFiles.List("templates", ".xml")];

    [Theory]
    [MemberData(nameof(TemplateFiles))]
    public void Templates_of_each_file_run_for_a_second_without_errors(string file)
    {
        using var online = new OnlineGame();
        online.SignIn();
        ArmedHero.Create();
        SceneObject.Create("World").Add<WorldManager>();
        foreach (string key in Templates.KeysOf(file))
        {
            Log.Clear();
            var template = Templates.Get(key);
            var parent = template?.Transform is RectTransform ? CreateCanvas() : null;
            var copy = template?.Instantiate(parent);
            for (int i = 0; i < 4; i++)
                GameLoop.Step(0.25);
            copy?.DestroyNow();
            GameLoop.Step(0.1);
            Check.NoErrors($"{key}: ");
        }
    }

    [Fact]
    public void Every_scene_can_be_read()
    {
        TestGame.Start();
        Log.Clear();
        Assert.All(Scene.Keys, key => Assert.True(Scene.Check(key), key));
        Check.NoErrors();
    }

    [Fact]
    public void Every_model_and_its_clips_can_be_read()
    {
        Log.Clear();
        foreach (string key in Models.Keys)
            Assert.True(Models.Get(key) is { } model && (model.Plan.Length == 0 || AnimationSet.Get(model.Plan).Clips.Count > 0), key);
        Check.NoErrors();
    }

    [Fact]
    public void Every_record_can_be_read_and_its_images_exist()
    {
        Data.Reload();
        Log.Clear();
        foreach (var type in typeof(RootManager).Assembly.GetTypes().Where(t => t.IsSubclassOf(typeof(DataAsset)) && !t.IsAbstract))
            typeof(Data).GetMethod(nameof(Data.All))!.MakeGenericMethod(type).Invoke(null, null);
        Check.NoErrors();
    }

    /// <summary>If a text can't be formatted, for example because of nested braces, players see its key instead.</summary>
    [Fact]
    public void Every_text_can_be_formatted()
    {
        var invalid = from table in ContentFiles.List("texts", ".json").Select(file => Path.GetFileName(file).Split('.')[0]).Distinct()
                      from key in StringTables.Keys(table)
                      where Regex.IsMatch(StringTables.Get(table, key), @"\{\d")
                          && Record.Exception(() => StringTables.Get(table, key, 1, 2, 3, 4, 5, 6, 7, 8)) is FormatException
                      select $"{table}: {key}";
        Check.None(invalid);
    }

    [Fact]
    public void Every_text_used_in_code_exists()
    {
        var callPattern = new Regex(
            """GetLocalizedString\(\s*LocalizationTable\.(?<table>\w+),\s*"(?<key>\w+)"\s*[,)]|\b(?<table>Buildings)?Text\("(?<key>\w+)"\s*[,)]|"(?<key>tutorial_\w+_\d+)\x22""");
        var builtKeyPattern = new Regex("""\b(Text|Clan|Say|GetLocalizedString)\((\s*LocalizationTable\.\w+,)?\s*\$"(?<key>[^"]*\{[^"]*)\x22""");
        string[] all = [.. ContentFiles.List("texts", ".json").SelectMany(file => StringTables.Keys(Path.GetFileName(file).Split('.')[0]))];
        var files = Sources();
        var missing =
            from file in files
            from Match match in callPattern.Matches(file.Text)
            let key = match.Groups["key"].Value
            let table = match.Groups["table"] is { Success: true } named ? named.Value : key.StartsWith("tutorial_") ? "Tutorial" : "Generic"
            where !StringTables.Has(table, key)
            select $"{table}: {key} ({file.Name})";
        Check.None(missing);

        // A key that is built at run time must match at least one text.
        var unmatched =
            from file in files
            from Match match in builtKeyPattern.Matches(file.Text)
            let key = new Regex($"^{Regex.Replace(match.Groups["key"].Value, @"\{[^}]*\}", @"\w+")}$", RegexOptions.IgnoreCase)
            where !all.Any(key.IsMatch)
            select $"{match.Groups["key"].Value} ({file.Name})";
        Check.None(unmatched);
    }

    /// <summary>Checks the images that code, data and texts refer to by name. Image fields are checked when their record is loaded.</summary>
    [Fact]
    public void Every_image_referred_to_by_name_exists()
    {
        // Matches everything between the parentheses of a call. The names are found in it below.
        var callPattern = new Regex("""\b(SetSpriteAsync|GetSprite|ShowBottomPopUp)(?<names>\((?>[^()]+|(?<open>\()|(?<-open>\)))*(?(open)(?!))\))""");
        var dataPattern = new Regex("""(icon|sprite)\w*key":\s*(?<names>"\w+")""", RegexOptions.IgnoreCase);
        var tagPattern = new Regex("""<sprite name=[\\"]*(?<name>\w+)""");
        var data = ContentFiles.List("data", ".json").Select(static file => (Name: file, Text: ContentFiles.ReadText(file)!));
        var texts = ContentFiles.List("texts", ".json").Select(static file => (Name: file, Text: ContentFiles.ReadText(file)!));
        var sources = Sources();
        var missing =
            from file in sources.Concat(data)
            from Match match in callPattern.Matches(file.Text).Concat(dataPattern.Matches(file.Text))
            from Match name in Regex.Matches(match.Groups["names"].Value, "\"[A-Z]\\w+\"")
            let key = name.Value.Trim('"')
            where !Theme.Current.Icons.ContainsKey(key)
            select $"{key} ({file.Name})";
        Check.None(missing);
        var unknown =
            from file in sources.Concat(texts)
            from Match match in tagPattern.Matches(file.Text)
            let name = match.Groups["name"].Value
            let fault = Theme.Current.FaultOf(Sprite.Icon(Theme.Current.Symbol(name)))
            where fault is not null
            select $"{fault} ({file.Name})";
        Check.None(unknown);
    }

    /// <summary>If a sound doesn't exist, the game only logs a warning and stays silent.</summary>
    [Fact]
    public void Every_sound_used_in_code_exists()
    {
        // Matches everything between the parentheses of a call. The names are found in it below.
        var callPattern = new Regex("""\bPlay(Sound|SoundFrom|Step)(?<names>\((?>[^()]+|(?<open>\()|(?<-open>\)))*(?(open)(?!))\))""");
        var sounds = Data.Single<AudioData>().SoundsListAsync;
        var missing =
            from file in Sources()
            from Match match in callPattern.Matches(file.Text)
            from Match name in Regex.Matches(match.Groups["names"].Value, "(?<!\\$)\"\\w+\"")
            let key = name.Value.Trim('"')
            where !sounds.ContainsKey(key)
            select $"{key} ({file.Name})";
        Check.None(missing);
    }

    private static List<(string Name, string Text)> Sources([CallerFilePath] string callerPath = "") =>
        [.. Directory.EnumerateFiles(Path.Combine(Path.GetDirectoryName(callerPath)!, "../../../src/Game"), "*.cs", SearchOption.AllDirectories)
            .Select(static file => (Path.GetFileName(file), File.ReadAllText(file)))];

    [Fact]
    public void Every_enemy_required_by_a_quest_spawns_in_its_world()
    {
        EnemyType[] spawnedByTutorials = [EnemyType.PracticeDummy, EnemyType.TrainingDummy, EnemyType.TargetDummy];
        var missing =
            from quest in Data.All<QuestData>()
            let scene = $"scenes/World{quest.data.worldId}.xml"
            where File.Exists(ContentFiles.PathOf(scene))
            from task in quest.data.objectives
            where task.type == QuestObjectiveType.Kill && !spawnedByTutorials.Contains(task.targetEnemyType)
                && !ContentFiles.List("templates", ".xml").Where(file => file.Contains($"world{quest.data.worldId}/")).Prepend(scene)
                    .Any(file => Regex.IsMatch(ContentFiles.ReadText(file)!, $"enemy(Type)?=\"{task.targetEnemyType}\""))
            select $"{quest.Key}.json: no {task.targetEnemyType} spawns in {scene}";
        Check.None(missing);
    }

    private static Transform CreateCanvas()
    {
        var canvas = SceneObject.Create("Canvas", null, typeof(RectTransform));
        canvas.Add<Canvas>();
        return canvas.Transform;
    }
}
