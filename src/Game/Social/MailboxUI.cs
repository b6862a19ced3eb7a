namespace Game;

/// <summary>The mailbox.</summary>
[NotBuilt]
public partial class MailboxUI : Component;
