namespace Protocol;

public enum NotificationPermission
{
    NotDetermined,
    Denied,
    Authorized,
    Provisional,
}

[Flags]
public enum NotificationKinds
{
    None = 0,
    Badge = 1,
    Sound = 2,
    Alert = 4,
}

/// <summary>A notification that the device shows at a given date and time, accurate to the minute.</summary>
public sealed record LocalNotification(string Id, string Title, string Body, DateTime FiresAt, bool Repeats);

/// <summary>Notifications that the device itself schedules and shows.</summary>
public interface INotifications
{
    /// <summary>Last permission reported by the device, or null if it has never been asked.</summary>
    NotificationPermission? CachedPermission { get; }

    IReadOnlyList<LocalNotification> Planned { get; }

    void RequestPermission(NotificationKinds kinds, bool explainFirst, Action<NotificationPermission> completed);

    void Schedule(LocalNotification notification);

    void Cancel(string id);
}
