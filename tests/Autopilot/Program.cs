using System.Globalization;
using Autopilot;

// Plays the story by itself, without a window and faster than real time. Each run goes on where the last one in the folder has ended.

const string help = """
    FOLDER            where the save and the journey are kept
    --minutes NUMBER  how long it plays by the clock on the wall (9)
    --talk SECONDS    says what he does, so often
    --from QUEST      a new journey begins with this quest, in the gear that the quests before it have given
    --to QUEST        ends after this quest (99)
    --visit MODE,N    instead of the story one run for its boss: Labyrinth,1, BossTower,4, EternalRift,10 or ClanRaid,1
    --newcomer        reads everything, walks every step, and tells where his time goes
    --mastery NAME    with which weapon he fights (TwoHanded)
    --pictures NUMBER what a player would see, every so many seconds, as files in FOLDER/seen
    --careless        he stays in the marks of common enemies
    --spare           nothing takes his health: so long a fight lasts, and so many lives it would cost
    """;
string? folder = null;
double minutes = 9, pictures = 0;
int from = 0, to = 99, talks = 0;
bool isSpared = false, isNew = false, isCareless = false;
(GameMode Mode, int Level)? visit = null;
try
{
    var words = new Queue<string>(args);
    while (words.TryDequeue(out string? word))
        switch (word)
        {
            case "--minutes":
                minutes = double.Parse(words.Dequeue(), CultureInfo.InvariantCulture);
                break;
            case "--talk":
                talks = int.Parse(words.Dequeue(), CultureInfo.InvariantCulture);
                break;
            case "--from":
                from = int.Parse(words.Dequeue(), CultureInfo.InvariantCulture);
                break;
            case "--to":
                to = int.Parse(words.Dequeue(), CultureInfo.InvariantCulture);
                break;
            case "--visit":
                string[] run = words.Dequeue().Split(',');
                visit = (Enum.Parse<GameMode>(run[0]), int.Parse(run[^1], CultureInfo.InvariantCulture));
                break;
            case "--newcomer":
                isNew = true;
                break;
            case "--mastery":
                Upkeep.Mastery = Enum.Parse<WeaponMasteryType>(words.Dequeue());
                break;
            case "--pictures":
                pictures = double.Parse(words.Dequeue(), CultureInfo.InvariantCulture);
                break;
            case "--careless":
                isCareless = true;
                break;
            case "--spare":
                isSpared = true;
                break;
            default:
                folder = folder is null && !word.StartsWith('-') ? word : throw new FormatException();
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
using (var session = new Session(journey, pictures))
{
    var pilot = new Pilot(session, journey) { TalksEvery = talks, IsSpared = isSpared, IsNewcomer = isNew, IsCareless = isCareless };
    pilot.Begin(from);
    if (visit is var (mode, level))
        pilot.Visit(mode, level, TimeSpan.FromMinutes(minutes));
    else
        pilot.Play(TimeSpan.FromMinutes(minutes), to);
}
journey.Save();
Console.WriteLine(journey.Describe());
return journey.Errors.Count > 0 ? 1 : 0;
