using System.Globalization;
using Autopilot;

// Plays the story automatically, without a window and faster than real time. Continues where the last run in the same folder ended.

const string help = """
    FOLDER            contains the save and the results
    --minutes NUMBER  ends after this many minutes of real time (default: 9)
    --talk SECONDS    prints what the hero is doing, each time after this many seconds
    --from QUEST      starts a new journey with this quest and the rewards of all earlier ones
    --to QUEST        ends after this quest (default: 99)
    --visit MODE,N    plays one run of a game mode instead of the story: Labyrinth,1, BossTower,4, EternalRift,10 or ClanRaid,1
    --teleport        moves the hero over long distances instead of walking, to measure the balance of the whole story quickly
    --mortal          lets the hero die after each task, to test the ways back
    --newcomer        plays like a new player, who reads everything, and prints how the time is spent
    --mastery NAME    type of the hero's weapon (default: TwoHanded)
    --size WxH        size of the window (default: 1080x1920, or 540x960 with --pictures)
    --slow            runs the game as on a slow computer, with few frames and some long ones
    --keyboard        steers in only eight directions, like a player with a keyboard
    --pictures NUMBER saves a picture in FOLDER/seen each time after this many seconds
    --careless        doesn't avoid the danger zones of normal enemies
    --spare           makes the hero invulnerable, to measure how long fights last and how many lives they would cost
    """;
string? folder = null;
double minutes = 9, pictureInterval = 0;
int from = 0, to = 99, reportInterval = 0;
var switches = new HashSet<string>();
(GameMode Mode, int Level)? visit = null;
(int Width, int Height)? size = null;
try
{
    var arguments = new Queue<string>(args);
    while (arguments.TryDequeue(out string? argument))
        switch (argument)
        {
            case "--minutes":
                minutes = double.Parse(arguments.Dequeue(), CultureInfo.InvariantCulture);
                break;
            case "--talk":
                reportInterval = int.Parse(arguments.Dequeue(), CultureInfo.InvariantCulture);
                break;
            case "--from":
                from = int.Parse(arguments.Dequeue(), CultureInfo.InvariantCulture);
                break;
            case "--to":
                to = int.Parse(arguments.Dequeue(), CultureInfo.InvariantCulture);
                break;
            case "--visit":
                string[] run = arguments.Dequeue().Split(',');
                visit = (Enum.Parse<GameMode>(run[0]), int.Parse(run[^1], CultureInfo.InvariantCulture));
                break;
            case "--size":
                int[] sides = [.. arguments.Dequeue().Split('x').Select(static side => int.Parse(side, CultureInfo.InvariantCulture))];
                size = (sides[0], sides[^1]);
                break;
            case "--teleport" or "--mortal" or "--newcomer" or "--careless" or "--spare" or "--slow" or "--keyboard":
                switches.Add(argument);
                break;
            case "--mastery":
                Upkeep.Mastery = Enum.Parse<WeaponMasteryType>(arguments.Dequeue());
                break;
            case "--pictures":
                pictureInterval = double.Parse(arguments.Dequeue(), CultureInfo.InvariantCulture);
                break;
            default:
                folder = folder is null && !argument.StartsWith('-') ? argument : throw new FormatException();
                break;
        }
}
catch (Exception e) when (e is FormatException or ArgumentException or InvalidOperationException or OverflowException)
{
    folder = null;
}
if (folder is null)
{
    Console.Error.WriteLine(help);
    return 2;
}

var journey = Journey.Load(Path.GetFullPath(folder));
using (var session = new Session(journey, pictureInterval, size, switches.Contains("--slow")))
{
    var pilot = new Pilot(session, journey)
    {
        ReportInterval = reportInterval,
        IsInvulnerable = switches.Contains("--spare"),
        IsNewcomer = switches.Contains("--newcomer"),
        IsCareless = switches.Contains("--careless"),
        IsTeleporting = switches.Contains("--teleport"),
        IsMortal = switches.Contains("--mortal"),
        HasKeyboard = switches.Contains("--keyboard"),
    };
    pilot.Begin(from);
    if (visit is var (mode, level))
        pilot.Visit(mode, level, TimeSpan.FromMinutes(minutes));
    else
        pilot.Play(TimeSpan.FromMinutes(minutes), to);
}
journey.Save();
Console.WriteLine(journey.Describe());
return visit is null && !journey.IsSuccess(to) || journey.Errors.Count > 0 ? 1 : 0;
