namespace Game;

/// <summary>Prestige tiers.</summary>
[NotBuilt]
public partial class PrestigeController : Component
{

    /// <summary>Its part of the hero's power.</summary>
    [NotBuilt]
    public int GetTotalPrestigePowerContribution()
    {
        NotBuilt.Report();
        return 0;
    }

    /// <summary>A tier was promoted.</summary>
    public event Action? OnPrestigeLevelUp;

    /// <summary>After every look at the tasks: whether a reward waits.</summary>
    public event Action<bool>? OnPrestigeRewardAvailable;

    /// <summary>Requests a look at the present tier's tasks.</summary>
    [NotBuilt]
    public void CheckProgressForCurrentTierTasks() => NotBuilt.Report();

    /// <summary>Five groups of four steps; nothing before the first promotion.</summary>
    public string GetPrestigeTierName(int tierId)
    {
        if (tierId == -1)
            return "";
        string group = (tierId / 4) switch
        {
            0 => "newcomer",
            1 => "explorer",
            2 => "adventurer",
            3 => "expert",
            4 => "master",
            _ => throw new ArgumentOutOfRangeException(nameof(tierId), tierId, null),
        };
        return ST.Text("prestige_name_" + group, tierId % 4 + 1);
    }

    public string GetPrestigeIconKey(int tierId, bool isBig)
    {
        string key = "prestige" + tierId switch
        {
            < 4 => "Bronze",
            < 8 => "Silver",
            < 12 => "Gold",
            < 16 => "Diamond",
            _ => "Chromatic",
        };
        return isBig ? key + "B" : key;
    }
}
