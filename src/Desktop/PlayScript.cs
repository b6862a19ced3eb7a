using System.Collections;
using System.Globalization;
using System.Numerics;
using Engine;
using Engine.Desktop;
using Game;

/// <summary>
/// Plays the game automatically, using the same input as a player: "click Play; wait 2; stick 0 1 3; shot walk.png". A step that can't be
/// done in time is an error and ends the game. With "-", the steps are read from standard input, line by line, and "done" is printed after
/// each line.
/// </summary>
internal sealed class PlayScript(string steps)
{
    public const string Help = """
        Steps for --play:
          click NAME             Click a button as soon as it can be clicked.
          maybe NAME             Click a button if it can be clicked now.
          until NAME             Wait until a button can be clicked.
          buttons                List all buttons that can be clicked now.
          tap X Y                Click a point: 0 0 is bottom left, 1 1 is top right.
          drag X Y X Y           Drag from the first point to the second.
          key NAME               Press a key, such as Escape.
          stick X Y SECONDS      Hold the movement stick: 1 0 is right, 0 1 is up.
          follow SECONDS         Follow the story: fight, collect loot, do quests.
          call NAME METHOD       Call a method of an object. A value may follow:
                                 call Start StandAt 224,148
          wait SECONDS           Wait.
          shot FILE              Save a picture (PNG).
        The game quits with an error if a button can't be clicked within 60 seconds.
        """;

    private const double MaxSeconds = 60;

    /// <summary>Only one of this many frames is rendered, because nobody is watching between the screenshots.</summary>
    private const int DrawsEvery = 10;

    private readonly IEnumerator run = steps == "-" ? Listen() : Run(steps);

    /// <summary>Continues the script. Call this after every frame. Returns false when the script has ended or failed.</summary>
    public bool GoOn()
    {
        try
        {
            return run.MoveNext();
        }
        catch (Exception e) when (e is TimeoutException or FormatException or IOException)
        {
            Log.Error(e.Message);
            return false;
        }
    }

    private static IEnumerator Listen()
    {
        while (true)
        {
            var reading = Task.Run(Console.ReadLine);
            while (!reading.Wait(100))
                yield return null;          // Ten frames per second are enough to stay signed in.
            if (reading.Result is not { } line)
                yield break;
            for (var script = new PlayScript(line); script.GoOn();)
                yield return null;
            Console.WriteLine("done");
        }
    }

    private static IEnumerator Run(string steps)
    {
        GameWindow.DrawsEvery = DrawsEvery;
        foreach (string step in steps.Split([';', '\n'], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
            for (var frames = Frames(step); frames.MoveNext();)
                yield return null;
    }

    private static IEnumerator Frames(string step)
    {
        double end = Time.RealNow + MaxSeconds;
        switch (step.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            case ["click", var name]:
                Vector2? found = null, before;
                // Wait until the button has stopped moving. Otherwise the click could miss it.
                do
                {
                    before = found;
                    found = TestInput.PositionOf(name);
                    if (found is not null && before is not null && Vector2.Distance(found.Value, before.Value) < 0.5f && !IsStillOpening(found.Value))
                        break;
                    if (Time.RealNow > end)
                        throw new TimeoutException($"{step}: This button couldn't be clicked in time. Use \"buttons\" to list those that can be clicked.");
                    yield return null;
                }
                while (true);
                for (var click = Click(found.Value); click.MoveNext();)
                    yield return null;
                break;
            case ["maybe", var name]:
                if (TestInput.PositionOf(name) is { } position)
                    for (var click = Click(position); click.MoveNext();)
                        yield return null;
                break;
            case ["tap", var x, var y]:
                for (var click = Click(new Vector2(Number(x), Number(y)) * Screen.Size); click.MoveNext();)
                    yield return null;
                break;
            case ["drag", var x, var y, var toX, var toY]:
                for (var drag = Drag(new Vector2(Number(x), Number(y)) * Screen.Size, new Vector2(Number(toX), Number(toY)) * Screen.Size); drag.MoveNext();)
                    yield return null;
                break;
            case ["buttons"]:
                Log.Info(string.Join('\n', Buttons()));
                break;
            case ["until", var name]:
                while (TestInput.PositionOf(name) is null)
                {
                    if (Time.RealNow > end)
                        throw new TimeoutException($"{step}: This button couldn't be clicked in time. Use \"buttons\" to list those that can be clicked.");
                    yield return null;
                }
                break;
            case ["stick", var x, var y, var seconds]:
                TestInput.HoldStick(new(Number(x), Number(y)));
                for (end = Time.RealNow + Number(seconds); Time.RealNow < end;)
                    yield return null;
                TestInput.HoldStick(default);
                break;
            case ["follow", var seconds]:
                double nextClick = 0;
                for (end = Time.RealNow + Number(seconds); Time.RealNow < end;)
                {
                    TestInput.HoldStick(StickForStory());
                    Vector2? answer = ST.TutorialManager.OrNull() is { tutorialActive: true, focusArea: var lit }
                        ? lit.ToScreen(lit.Area.Center)
                        : TestInput.PositionOf("acceptButton") ?? ReviveButton();
                    if (answer is { } button && Time.RealNow > nextClick)
                    {
                        nextClick = Time.RealNow + 1.5;
                        for (var click = Click(button); click.MoveNext();)
                            yield return null;
                    }
                    yield return null;
                }
                TestInput.HoldStick(default);
                break;
            case ["key", var name]:
                var key = Enum.Parse<Key>(name, ignoreCase: true);
                DeviceInput.KeyDown(key);
                yield return null;
                DeviceInput.KeyUp(key);
                yield return null;
                break;
            case ["call", var name, var operation, .. var value]:
                if (Scene.Find(name) is not { } called || !Operations.Call(called, operation, value.FirstOrDefault()))
                    throw new FormatException($"{step}: There is no object with this name, or none of its components has this method.");
                break;
            case ["wait", var seconds]:
                for (end = Time.RealNow + Number(seconds); Time.RealNow < end;)
                    yield return null;
                break;
            case ["shot", var file]:
                GameWindow.DrawsEvery = 1;
                yield return null;
                yield return null;
                GameWindow.DrawsEvery = DrawsEvery;
                if (!GameWindow.SavePicture(Path.GetFullPath(file)))
                    throw new IOException($"The picture {file} can't be saved.");
                break;
            default:
                throw new FormatException($"\"{step}\" isn't a valid step.\n{Help}");
        }
    }

    /// <summary>Returns the joystick direction toward the next enemy, item or goal of the story, or zero if the hero should stand still.</summary>
    private static Vector2 StickForStory()
    {
        const float sightDistance = 11, attackDistance = 2.5f, arrivalDistance = 1.2f;
        if (GameCamera.World is not { } camera || ST.Hero is not { CanOperate: true } hero)
            return default;
        var quests = ST.QuestManager;
        var here = hero.Transform.Position;
        // Ignore practice dummies that belong to a spawner. They are there to try out weapons, and the hero would fight them forever.
        var nearest = ST.EnemyManager.activeEnemies.Where(enemy => enemy.Alive() && enemy.CanBeTargeted
            && !(enemy.type == Protocol.EnemyType.PracticeDummy && enemy.spawner.Alive())).MinBy(enemy => Vector3.Distance(enemy.Transform.Position, here));
        var target = nearest is not null && Vector3.Distance(nearest.Transform.Position, here) < sightDistance ? nearest : null;
        var loot = Scene.FindAll<ItemDropController>().Find(drop => Vector3.Distance(drop.Transform.Position, here) < sightDistance);
        var quest = quests.availableQuestsForTaking.OrderBy(quest => quest.type).FirstOrDefault();
        Vector3? giver = quest is null ? null : quests.GetQuestStartPosition(quest.id);
        var goal = target?.Transform.Position ?? loot?.Transform.Position
            ?? (quest?.type == Protocol.QuestType.Main ? giver : quests.GetNextPosition(here) ?? giver)
            // If the story has no goal, look for a fight.
            ?? nearest?.Transform.Position;
        var move = ((goal ?? here) - here) with { Y = 0 };
        return move.Length() < (target is null ? arrivalDistance : attackDistance) ? default
            : Vector2.Normalize(new(Vector3.Dot(move, camera.Transform.Right.Flat().Unit()), Vector3.Dot(move, camera.Transform.Forward.Flat().Unit())));
    }

    /// <summary>Returns the position of the button that brings a dead hero back, or null if it isn't shown.</summary>
    private static Vector2? ReviveButton() =>
        ST.Hero is { isDead: true } && Scene.FindAll<GenericPopUp>().FirstOrDefault()?.buttons is [var first, ..]
            ? TestInput.PositionOf(first.Object) : null;

    /// <summary>Returns whether a button doesn't react yet because its window is still opening. Disabled buttons don't count.</summary>
    private static bool IsStillOpening(Vector2 position) => Pointer.PartAt(position)?.GetInParents<Control>() is { Interactable: true, Reacts: false };

    private static IEnumerator Click(Vector2 position)
    {
        DeviceInput.Press(position);
        yield return null;
        yield return null;
        DeviceInput.Release(position);
        yield return null;
    }

    private static IEnumerator Drag(Vector2 from, Vector2 to)
    {
        const int frames = 20;
        DeviceInput.Press(from);
        for (int i = 1; i <= frames; i++)
        {
            yield return null;
            DeviceInput.Move(Vector2.Lerp(from, to, (float)i / frames));
        }
        // Hold still before the release. Otherwise the list would keep scrolling.
        for (double end = Time.RealNow + 0.2; Time.RealNow < end;)
            yield return null;
        DeviceInput.Release(to);
        yield return null;
    }

    private static IEnumerable<string> Buttons() =>
        from root in Scene.Roots
        from button in root.GetAllInChildren<Button>(includeInactive: false)
        let place = TestInput.PositionOf(button.Object)
        where place is not null
        let words = button.Object.GetAllInChildren<Label>(includeInactive: false).Select(l => l.Text).Where(t => t != "")
        select string.Create(CultureInfo.InvariantCulture, $"{place.Value.X / Screen.Size.X:0.00} {place.Value.Y / Screen.Size.Y:0.00} ")
            + $"{button.Transform.Parent?.Object.Name}/{button.Object.Name}: {string.Join(" | ", words)}";

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
