namespace Game;

/// <summary>How often something may be used in a period, and was.</summary>
public partial class LimitedUsagesData
{
    public SecureInt MaxLimit;

    /// <summary>Below 0 when uses were given back.</summary>
    public SecureInt UsedLimit;

    /// <summary>On the server's clock.</summary>
    public DateTime NextResetDate;

    public ResetType ResetType;
    public SecureInt IntervalInSeconds;
    public SecureInt IntervalInDays;
}
