namespace Game;

/// <summary>The window in which the player enters gift codes. An account can use each code only once.</summary>
public class RedeemGiftCodeController : PanelWindow
{
    public const int CodeLength = 16;

    /// <summary>Seconds of real time to wait for the cloud's answer.</summary>
    private const float AnswerTimeout = 10;

    public Button discordButton = null!;
    public GenericButton claimButton = null!;
    public TextInput inputField = null!;

    private GenericBlockerIndependent? loadingWindow;

    protected override string CloseSound => "ButtonNegative";

    protected override void Opening()
    {
        discordButton.Click.Add(OpenDiscord);
        claimButton.SetButtonOnClick(Claim);
        inputField.Submitted.Add(_ => claimButton.button.Press());
    }

    private void Claim(bool success)
    {
        ShowLoading();
        if (!success)
        {
            CodeFailed(ST.Text("gift_code_no_answer"));
            return;
        }
        string code = inputField.Text;

        // Use real time, because the loading cover pauses the game.
        IsValidCode(code, rewards => this.CallAfter(() => CodeSuccess(code, rewards), 0.5f));
    }

    /// <summary>Checks a code, first on the device and then in the cloud. If it isn't valid, shows an error message.</summary>
    /// <param name="rewardCollection">Receives the rewards if the code is valid.</param>
    public void IsValidCode(string enteredCode, Action<RewardCollection> rewardCollection)
    {
        var cloud = ST.CloudManager;
        if (enteredCode.Length != CodeLength || enteredCode.Contains(' '))
            CodeFailed(ST.Text("gift_code_malformed"));
        else if (ST.SaveManager.playerProgressData.claimedGiftCodes.Any(claimed => claimed.Value == enteredCode))
            CodeFailed(ST.Text("gift_code_claimed"));
        else if (cloud.giftCodeValidationOnCooldown)
            CodeFailed(ST.Text("gift_code_wait"));
        else
            AskCloud(cloud, enteredCode, rewardCollection);
    }

    private void AskCloud(ZavikCloudManager cloud, string enteredCode, Action<RewardCollection> rewardCollection)
    {
        bool isAnswered = false;
        Call timeout = default;
        timeout = Calls.After(this, AnswerTimeout, () => Once(() => CodeFailed(ST.Text("gift_code_no_answer"))));
        cloud.IsValidGiftCode(
            enteredCode,
            rewards => Once(() =>
            {
                if (rewards is null)
                    CodeFailed(ST.Text("gift_code_empty"));
                else
                    rewardCollection(rewards);
            }),
            (_, error) => Once(() => CodeFailed(error)));

        void Once(Action answer)
        {
            if (isAnswered || !this.Alive())
                return;
            isAnswered = true;
            timeout.Cancel();
            answer();
        }
    }

    public void CodeSuccess(string code, RewardCollection rewardCollection)
    {
        HideLoading();
        ST.SaveManager.playerProgressData.claimedGiftCodes.Add(code);
        ST.UIManager.RewardsClaimed(Grant(rewardCollection));
        Close();
    }

    public void CodeFailed(string error)
    {
        HideLoading();
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("error"), error, [new(ST.Text("okay"), ButtonGenericTypes.Negative)], 375);
    }

    public void OpenDiscord()
    {
        discordButton.Transform.ClickEffect();
        ST.UIManager.OpenDiscordMenu();
    }

    protected override void Destroyed() => HideLoading();

    /// <summary>Gives the player the rewards of a code. Returns what they got: the power of items is random, and each jewel can be owned only once.</summary>
    private static RewardCollection Grant(RewardCollection promised)
    {
        var rewards = new RewardCollection();
        foreach (var currency in promised.currencyRewards ?? [])
            rewards.Grant(currency.currencyType, currency.currencyAmount);
        float luck = ST.GameplayManager.player.stats.GetActualStatCapped(Stat.Luck);
        foreach (var item in promised.itemRewards ?? [])
            if (item.consumableItemType is { } type)
                rewards.Grant(new QVInventory.QVConsumableItemData(type, item.itemId));
            else if (ContentDatabase.CreateItemData(item.itemId, item.itemGrade, item.upgradeLevel, item.itemRefinementQuality, luck) is { } created)
                rewards.Grant(created);
        foreach (var consumable in promised.consumableItems ?? [])
            rewards.Grant(consumable);
        if (promised.xpReward > 0)
            rewards.GrantXp(promised.xpReward);
        if (promised.masteryXpReward > 0)
            ST.MasteryManager.AddMasteryXp(promised.masteryXpReward);
        foreach (var jewel in promised.jewelIdentifications ?? [])
            if (!ST.SaveManager.playerProgressData.jewelsData.IsJewelUnlocked(jewel.rank, jewel.family))
                rewards.Grant(jewel);
        return rewards;
    }

    /// <summary>Covers the screen and locks the text field, so that the code can't change during the check.</summary>
    private void ShowLoading()
    {
        HideLoading();
        loadingWindow = GenericBlockerIndependent.Show("");
        inputField.Interactable = false;
    }

    private void HideLoading()
    {
        loadingWindow.OrNull()?.Object.Destroy();
        loadingWindow = null;
        inputField.Interactable = true;
    }
}
