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

/// <summary>A notification of the device, planned for a minute of the calendar.</summary>
public sealed record LocalNotification(string Id, string Title, string Body, DateTime FiresAt, bool Repeats);

/// <summary>The device's own notifications.</summary>
public interface INotifications
{
    /// <summary>As last heard from the device; null before it was ever asked.</summary>
    NotificationPermission? CachedPermission { get; }

    IReadOnlyList<LocalNotification> Planned { get; }

    void RequestPermission(NotificationKinds kinds, bool explainFirst, Action<NotificationPermission> completed);

    void Schedule(LocalNotification notification);

    void Cancel(string id);
}
