using System.Numerics;

namespace Game;

/// <summary>Shows a guild in the search results.</summary>
public class SearchGuildResultItemController : Component
{
    public Button inspectButton = null!;
    public Button applyButton = null!;
    public Label guildNameText = null!;
    public Label guildLevelText = null!;
    public Label guildLeaderNameText = null!;
    public Label guildMemberCountText = null!;
    public Label guildLanguageText = null!;
    public Label applyButtonText = null!;
    public Label clanPowerText = null!;
    public Label requiredPowerText = null!;
    public Image guildLeaderAvatarImage = null!;
    public GuildEmblemController guildEmblem = null!;
    public SceneObject boostedGuild = null!;

    /// <summary>Distance that the remaining button moves if there is no apply button.</summary>
    private const float ShiftWithoutApply = 50;

    [NotAuthored] public string guildId = "";

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    public void SetGuildData(PublicGuildDataSmall guildData)
    {
        guildId = guildData.GuildId;
        guildNameText.Text = RichText.Literal($"{guildData.GuildName} [{guildData.GuildAbbreviation}]");
        guildLevelText.Text = ST.Text("level_x", guildData.GuildLevel);
        var language = ST.UIManager.languagePresentationData.GetLanguagePresentation(guildData.GuildLanguage);
        guildLanguageText.Text = $"<sprite name=\"{language.textIconTag}\"> {language.languageTitle}";
        guildLeaderNameText.Text = RichText.Literal(guildData.GuildMaster.PlayerName);
        guildLeaderAvatarImage.Sprite = ST.UIManager.GetAvatarSprite((int)guildData.GuildMaster.PlayerAvatarIndex);
        bool hasRoom = guildData.GuildMemberCount < guildData.GuildMaxMemberCount;
        guildMemberCountText.Text = $"<color={(hasRoom ? "white" : "red")}>{guildData.GuildMemberCount} / {guildData.GuildMaxMemberCount}</color>";
        clanPowerText.Text = $"<sprite name=heroPower> {ST.FormatNumber(guildData.GuildTotalAttackPower)}";

        uint required = guildData.GuildMinimumAttackPowerToApply;
        bool isStrong = ST.SaveManager.playerAccountData.maxHeroPower >= required;
        requiredPowerText.Object.Active = required > 1;
        requiredPowerText.Text = "<sprite name=heroPower> " + GuildController.Clan("power_required", ST.FormatNumber((long)required));
        requiredPowerText.Color = isStrong ? Color.White : Color.Red;

        guildEmblem.SetEmblem((int)guildData.GuildEmblemIndex);
        guildEmblem.SetIcon((int)guildData.GuildIconIndex);
        boostedGuild.Active = guildData.GuildBoostEndDate > ZavikTimeManager.ServerTime;
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() => ST.UIManager.OpenGuildInspect(guildId));
        applyButton.Click.Clear();
        applyButton.Click.Add(Apply);
        ShowApplied(false);
        applyButton.Object.Active = !ST.GameplayManager.guildController.IsPlayerInGuild() && hasRoom && isStrong;
        if (!applyButton.Object.Active)
            inspectButton.Rect.AnchoredPosition += new Vector2(ShiftWithoutApply, 0);
    }

    private void Apply() => Server?.Ask(this, server => server.SendGuildApplication(guildId), OnSuccess, GuildApplication.ShowRefused, ShowApplied);

    /// <summary>Shows whether the player has applied. The application may also have been sent from the guild's own window.</summary>
    internal void ShowApplied(bool hasApplied)
    {
        applyButton.Interactable = !hasApplied;
        applyButtonText.Text = GuildController.Clan(hasApplied ? "applied_to_clan" : "apply_to_clan");
    }

    private void OnSuccess()
    {
        ShowApplied(true);
        GuildApplication.ShowSent();
    }
}
