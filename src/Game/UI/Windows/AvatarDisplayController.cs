namespace Game;

/// <summary>Shows the player's current avatar, or an avatar that the player can choose.</summary>
public class AvatarDisplayController : Component
{
    public Image avatarImage = null!;

    /// <summary>Border that marks the avatar in use.</summary>
    public Image? feedbackBorder;
    public Button? button;

    /// <summary>Whether to always show the player's current avatar.</summary>
    public bool ShouldListenPlayerAvatarChange;

    [NotAuthored] public bool loaded;

    private static PlayerAccountData Account => ST.SaveManager.playerAccountData;

    public Button? GetButton() => button;

    public void SetUp()
    {
        if (!ShouldListenPlayerAvatarChange)
            return;
        SetAvatar(Account.avatarIndex);
        Account.OnAvatarIndexChanged.While(this, OnAvatarChange);
    }

    public void OnAvatarChange()
    {
        if (ShouldListenPlayerAvatarChange)
            SetAvatar(Account.avatarIndex);
    }

    public void SetAvatar(int avatarIndex) => avatarImage.Sprite = ST.UIManager.GetAvatarSprite(avatarIndex);

    public void SetInUse(bool inUse)
    {
        if (feedbackBorder is null)
            return;
        Tweens.Stop(feedbackBorder);
        feedbackBorder.Object.Active = inUse;
        if (!inUse)
            return;
        feedbackBorder.Color = Color.Green;
        feedbackBorder.TweenAlpha(1, 0.25).From(0);
    }

    protected override void FirstFrame()
    {
        loaded = true;
        SetUp();
    }

    protected override void Activated()
    {
        if (loaded)
            SetUp();
    }
}
