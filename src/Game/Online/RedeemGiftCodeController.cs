namespace Game;

/// <summary>The window in which the player enters gift codes. An account can use each code only once.</summary>
public partial class RedeemGiftCodeController : PanelWindow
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
        IsValidCode(code, rewards => this.CallAfter(() => CodeSuccess(code, rewards), 0.5f, isTimeScaleDependent: false));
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
        timeout = Calls.After(this, AnswerTimeout, () => Once(() => CodeFailed(ST.Text("gift_code_no_answer"))), realTime: true);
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
        Grant(rewardCollection);
        ST.SaveManager.playerProgressData.claimedGiftCodes.Add(code);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.UIManager.RewardsClaimed(rewardCollection, false);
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
        ST.AudioManager.PlaySound("ButtonPositive");
        discordButton.Transform.ClickEffect();
        ST.UIManager.OpenDiscordMenu();
    }

    protected override void Destroyed() => HideLoading();

    private static void Grant(RewardCollection rewards)
    {
        var inventory = ST.GameplayManager.player.inventory;
        foreach (var currency in rewards.currencyRewards ?? [])
            ST.CurrencyManager.AddAmount(currency.currencyType, currency.currencyAmount);
        foreach (var item in rewards.itemRewards ?? [])
            if (item.consumableItemType is { } consumable)
                inventory.AddConsumableItemToInventory(new(consumable, item.itemId));
            else
                inventory.AddItemToInventory(item.itemId, item.itemGrade, item.upgradeLevel, item.itemRefinementQuality, false);
        foreach (var consumable in rewards.consumableItems ?? [])
            inventory.AddConsumableItemToInventory(consumable);
        if (rewards.xpReward > 0)
            ST.GameplayManager.playerLevelController.GainXp(rewards.xpReward);
        if (rewards.masteryXpReward > 0)
            ST.MasteryManager.AddMasteryXp(rewards.masteryXpReward);

        // The player can own each jewel only once, so remove those that are already unlocked. They aren't shown as rewards either.
        var jewels = ST.SaveManager.playerProgressData.jewelsData;
        rewards.jewelIdentifications?.RemoveAll(jewel => jewels.IsJewelUnlocked(jewel.rank, jewel.family));
        foreach (var jewel in rewards.jewelIdentifications ?? [])
            jewels.UnlockJewel(jewel.rank, jewel.family);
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
