namespace Protocol;

/// <summary>The gathering professions.</summary>
public enum ProfessionType
{
    Mining = 0,
    Logging = 1,
    Fishing = 2,
    Prospecting = 3,
}
