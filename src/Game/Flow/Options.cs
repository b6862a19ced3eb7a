namespace Game;

/// <summary>The choices of the options window, kept on the device.</summary>
[NotBuilt]
public partial class Options
{
    /// <summary>Damage numbers over enemies.</summary>
    public bool floatingDamageTextOn = true;

    /// <summary>Hit flashes on bodies, coloured pulses at the screen's edge.</summary>
    public bool screenFlashesOn = true;

    public bool showMonsterHealthBars = true;

    /// <summary>Warnings when a stat of the hero nears its cap.</summary>
    public bool showStatCapWarnings;

    /// <summary>Gems are spent only after a question.</summary>
    public bool confirmationOnGemSpend = true;

    public int quality = 1;
    public bool lowPowerModeOn;
    public bool showNotificationFeedMessages = true;
    public bool showNotificationFeedMessagesOnRight;

    /// <summary>A missing kind counts as on.</summary>
    public OrderedDictionary<NotificationType, bool> enabledNotificationTypes = [];

    public event Action? OnOptionsChanged;

    [NotBuilt]
    public void RaiseChanged() => OnOptionsChanged?.Invoke();
}
