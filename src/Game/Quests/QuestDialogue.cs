using System.Numerics;

namespace Game;

/// <summary>
/// The window in which an NPC offers a quest. The edges of the screen darken, the camera shows the hero and the NPC, and the player accepts or declines.
/// </summary>
public class QuestDialogue : Component
{
    private const double SlideSeconds = 0.5;

    /// <summary>How far below the hero and the NPC the camera looks, so that both are visible above the panel.</summary>
    private const float RoomForPanel = 3.1f;

    public GenericPopUpBehaviourScaleDown genericPopUp = null!;

    /// <summary>Images that darken the edges of the screen.</summary>
    public List<Image> vignettes = [];

    public RectTransform bottomSlidePanel = null!;
    public Label npcNameText = null!;
    public Label npcTitleText = null!;
    public Label questNameText = null!;
    public Label questTypeText = null!;
    public Label questDescriptionText = null!;
    public RectTransform questRewardsContainer = null!;
    public Button acceptButton = null!;
    public Button declineButton = null!;

    /// <summary>Not used by the code.</summary>
    public Button closeButton = null!;

    /// <summary>Template for each reward.</summary>
    public ItemContainer rewardSlot = null!;

    [NotAuthored] public int bindQuestId;

    /// <summary>The temporary target of the camera.</summary>
    [NotAuthored] public SceneObject? tempObj;

    public void SetUp(int questId)
    {
        var quests = ST.QuestManager;
        if (quests.GetExistingQuestNpc(questId) is not { holdingQuest: { } quest } npc)
        {
            Log.Error($"Quest NPC not found for questId {questId}");
            Object.Destroy();
            return;
        }
        bindQuestId = questId;
        declineButton.Click.Clear();
        declineButton.Click.Add(genericPopUp.Close);
        acceptButton.Click.Clear();
        acceptButton.Click.Add(Accept);
        Appear();
        var content = ST.ContentManager;
        (npcNameText.Text, npcTitleText.Text) = (content.GetNpcName(npc.npcId), content.GetNpcTitle(npc.npcId));
        bool isMain = quest.type == QuestType.Main;
        questNameText.Text = QuestManager.GetQuestName(questId);
        questNameText.Color = isMain ? QuestManager.MAIN_QUEST_COLOR_UI : QuestManager.SIDE_QUEST_COLOR_UI;
        questTypeText.Text = ST.Text(isMain ? "main" : "side");
        questDescriptionText.Text = QuestManager.GetQuestDescription(questId);
        if (content.GetNpcData(npc.npcId) is { } data)
            ST.AudioManager.PlaySound(data.greetSoundEffectKey);
        npc.PlayTalkAnimation();
        npc.StopSpeaking();
        LookAtBoth(npc.StepAside());
        ShowRewards(questId);
    }

    private void Accept()
    {
        genericPopUp.Close();
        ST.QuestManager.StartQuestById(bindQuestId);
        ST.AudioManager.PlaySound("QuestStarted");
    }

    private void Appear()
    {
        foreach (var vignette in vignettes)
        {
            vignette.Color = Color.Black.WithAlpha(0);
            vignette.TweenAlpha(1, 0.25).Delay(0.25).RealTime();
        }
        var fullSize = bottomSlidePanel.ExtraSize;
        Tweens.To(bottomSlidePanel, () => bottomSlidePanel.ExtraSize, size => bottomSlidePanel.ExtraSize = size, fullSize, SlideSeconds)
            .From(fullSize with { Y = 0 })
            .Ease(Ease.OutCubic).RealTime();
        // Hide notifications about the last quest's rewards, which would cover the rewards of this one.
        ST.UIManager.notificationCanvasGroup.TweenAlpha(0, 0.25).RealTime();
        ST.AudioManager.PlaySound("TeleportBookOpen");
    }

    private void LookAtBoth(Vector3 npc)
    {
        var middle = (npc + ST.GameplayManager.player.Transform.Position) / 2;
        tempObj = SceneObject.Create("TempPos");
        var camera = ST.CameraManager;
        var up = Vector3.Transform(Vector3.UnitY, camera.GetCameraTransform(camera.currentCameraState).Rotation);
        tempObj.Transform.Position = middle + (npc - middle).Unit() * 0.15f - up * RoomForPanel;
        camera.SmoothCamera(true);
        ST.UIManager.joyStick.OrNull()?.OnPointerUp();
        this.CallAfter(() =>
        {
            if (!tempObj.Alive())
                return;
            camera.BindCurrentCameraTo(tempObj.Transform);
            camera.Zoom(0.75f, 1);
        }, 0.5f);
    }

    protected override void Destroyed()
    {
        if (ST.UIManager.OrNull() is { } ui)
        {
            ui.questUiOpen = false;
            Tweens.Stop(ui.notificationCanvasGroup);
            ui.UnHideNotificationCanvas();
        }
        ST.QuestManager.OrNull()?.GetExistingQuestNpc(bindQuestId)?.StepBack();
        if (!tempObj.Alive())
            return;
        tempObj.Destroy();
        if (ST.CameraManager.OrNull() is not { } camera || ST.Hero is null)
            return;
        camera.SmoothCamera(false);
        camera.ResetZoom(1);
        camera.BindCurrentCameraTo(ST.GameplayManager.player.Transform);
    }

    private void ShowRewards(int questId)
    {
        questRewardsContainer.Object.DestroyChildren();
        var hub = ST.GameplayManager;
        var stats = hub.player.stats;
        int level = hub.playerLevelController.playerLevel, world = hub.GetWorldLevel();
        Slot().SetData(
            GameProgressConfig.CalculateXPReward(level, level, RewardingContentType.Quest, stats.GetActualStatCapped(Stat.XPBuff), world), masteryXp: false);

        // Some drops are random. Show the guaranteed amount and the maximum.
        var totals = new OrderedDictionary<CurrencyType, (long Min, long Max)>();
        foreach (var drop in GameProgressConfig.GetRewards(RewardingContentType.Quest).CurrencyDrops)
        {
            long amount = drop.AmountMax;
            if (drop.CurrencyType == CurrencyType.Gold)
            {
                amount = (long)(amount * GameProgressConfig.GetWorldLevelGoldMultiplier(world));
                amount = (long)(amount + ST.Percent(amount, stats.GetActualStatCapped(Stat.GoldDropBoost)));
            }
            Add(drop.CurrencyType, drop.Chance < 1 ? 0 : amount, amount);
        }
        if (ST.QuestManager.GetSpecificRewardsForQuestId(questId) is { } extras)
        {
            ShowItems(extras);
            foreach (var (currency, amount) in extras.currencyRewards)
                Add(currency, amount, amount);
        }
        foreach (var (currency, (min, max)) in totals)
        {
            var slot = Slot();
            slot.SetData(currency, max);
            if (min < max)
                slot.SetQuantityRange(min, max);
        }

        void Add(CurrencyType currency, long min, long max)
        {
            var sum = totals.GetValueOrDefault(currency);
            totals[currency] = (sum.Min + min, sum.Max + max);
        }
    }

    private void ShowItems(QuestRewardDefinition extras)
    {
        if (extras.itemIds.Length > 0 && extras.isCachedItems)
        {
            var cache = Slot();
            cache.SetData(QuestManager.MakeCache(extras));
            cache.SetOpensOnOverlay(true);
            return;
        }
        foreach (int id in extras.itemIds)
            if (ContentDatabase.CreateItemData(id, extras.itemRank, extras.itemLevel, extras.itemRefinementQuality, 0, extras.itemRankPower) is { } item)
            {
                var slot = Slot();
                slot.SetData(item);
                slot.SetOpensOnOverlay(true);
            }
    }

    private ItemContainer Slot() => rewardSlot.Instantiate(questRewardsContainer);
}
