namespace Game;

/// <summary>Gathering professions.</summary>
[NotBuilt]
public partial class ProfessionController : Component
{
    /// <summary>The hero gathers right now.</summary>
    [NotAuthored] public bool PerformingAction;

    /// <summary>For a moment after that.</summary>
    [NotAuthored] public bool JustPerformedAction;

    /// <summary>What he gathers from, or did last.</summary>
    [NotAuthored] public ProfessionInteractable? activeProfessionInteractable;

    /// <summary>Raised after every gathering.</summary>
    [NotAuthored] public Action<ProfessionType>? OnProfessionSkillComplete;

    public static string GetProfessionName(ProfessionType profession) =>
        ST.Text($"profession_name_{profession.ToString().ToLowerInvariant()}");

    public static string GetProfessionMissionMessage(ProfessionType profession, int targetAmount) =>
        ST.Text($"profession_mission_{profession.ToString().ToLowerInvariant()}", targetAmount);

    public static ProfessionType GetRandomProfessionType() => Rng.Pick(Enum.GetValues<ProfessionType>());

    /// <summary>Its part of the hero's power.</summary>
    [NotBuilt]
    public int GetTotalProfessionHeroPowerContribution()
    {
        NotBuilt.Report();
        return 0;
    }
}

/// <summary>Numbers and quests of the professions.</summary>
public static partial class ProfessionSettings
{
    // -1: nobody teaches it yet.

    [NotBuilt] public static int MiningTeachQuestId => -1;

    [NotBuilt] public static int LoggingTeachQuestId => -1;

    [NotBuilt] public static int FishingTeachQuestId => -1;
}
