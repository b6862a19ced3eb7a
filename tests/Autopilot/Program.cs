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
    --careless        he stays in the marks of common enemies
    --spare           nothing takes his health: so long a fight lasts, and so many lives it would cost
    """;
string? folder = null;
double minutes = 9;
int from = 0, to = 99, talks = 0;
bool isSpared = false, isNew = false, isCareless = false;
(GameMode Mode, int Level)? visit = null;
for (int i = 0; i < args.Length; i++)
    if (args[i] == "--minutes" && ++i < args.Length)
        minutes = double.Parse(args[i], CultureInfo.InvariantCulture);
    else if (args[i] == "--talk" && ++i < args.Length)
        talks = int.Parse(args[i], CultureInfo.InvariantCulture);
    else if (args[i] == "--from" && ++i < args.Length)
        from = int.Parse(args[i], CultureInfo.InvariantCulture);
    else if (args[i] == "--to" && ++i < args.Length)
        to = int.Parse(args[i], CultureInfo.InvariantCulture);
    else if (args[i] == "--visit" && ++i < args.Length && args[i].Split(',') is [var mode, var level])
        visit = (Enum.Parse<GameMode>(mode), int.Parse(level, CultureInfo.InvariantCulture));
    else if (args[i] == "--newcomer")
        isNew = true;
    else if (args[i] == "--mastery" && ++i < args.Length)
        Upkeep.Mastery = Enum.Parse<WeaponMasteryType>(args[i]);
    else if (args[i] == "--careless")
        isCareless = true;
    else if (args[i] == "--spare")
        isSpared = true;
    else
        folder = args[i];
if (folder is null)
{
    Console.Error.WriteLine(help);
    return 2;
}

var journey = Journey.Load(Path.GetFullPath(folder));
using (var session = new Session(journey))
{
    var pilot = new Pilot(session, journey) { TalksEvery = talks, IsSpared = isSpared, IsNewcomer = isNew, IsCareless = isCareless };
    pilot.Begin(from);
    if (visit is { } run)
        pilot.Visit(run.Mode, run.Level, TimeSpan.FromMinutes(minutes));
    else
        pilot.Play(TimeSpan.FromMinutes(minutes), to);
}
journey.Save();
Console.WriteLine(journey.Describe());
return journey.Errors.Count > 0 ? 1 : 0;
