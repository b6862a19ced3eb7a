namespace Server;

/// <summary>Stores the scheduled notifications. A desktop doesn't show them, but the list can be read.</summary>
internal sealed class Notifications(DeviceFile device, Faults faults) : INotifications
{
    public NotificationPermission? CachedPermission => device.Content.NotificationPermission;

    public IReadOnlyList<LocalNotification> Planned => device.Content.Notifications;

    public void RequestPermission(NotificationKinds kinds, bool explainFirst, Action<NotificationPermission> completed)
    {
        var answer = faults.Has("notifications", "denied") ? NotificationPermission.Denied : NotificationPermission.Authorized;
        device.Change(content => content.NotificationPermission = answer);
        completed(answer);
    }

    public void Schedule(LocalNotification notification)
    {
        if (faults.Has("notifications", "scheduling"))
            return;
        device.Change(content =>
        {
            content.Notifications.RemoveAll(planned => planned.Id == notification.Id);
            content.Notifications.Add(notification);
        });
    }

    public void Cancel(string id) => device.Change(content => content.Notifications.RemoveAll(planned => planned.Id == id));
}
