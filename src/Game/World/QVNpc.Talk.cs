using System.Numerics;

namespace Game;

// Words, and the trade that follows them.
public partial class QVNpc
{
    private const float SecondsPerLetter = 0.03f;
    private const float HoldSeconds = 3.5f;
    private const float ShortestTalk = 6;
    private const float PatienceReturns = 8;
    private const float LoudLetters = 0.5f;
    private const int Greetings = 5;
    private const int LastGreetings = 10;
    private static readonly Vector3 hiddenPlace = new(0, -2000, 0);

    [NotAuthored] public int annoyedCount;
    [NotAuthored] public int _veryAnnoyedMessageIndex;
    [NotAuthored] public ShopVendorController? activeVendorWindow;

    private Call patience, nameReturns;

    public void PlayTalkAnimation() => animator.PlayAnim("Talk", isSpammable: true);

    /// <summary>To the hero, wherever he is.</summary>
    public void Beckon()
    {
        if ((ST.GameplayManager.player.Transform.Position - body.Position).Flat() is var toHero && toHero != Vector3.Zero)
            body.TweenRotation(Rotations.Look(toHero), 0.3);
        animator.PlayAnim("Wave", isSpammable: true, isForced: true);
    }

    /// <summary>Words that carry further than those for somebody who stands near.</summary>
    public float SpeakUp(string message)
    {
        bubbleText.Height = LoudLetters;
        return Speak(message);
    }

    /// <summary>A speech bubble in place of name and mark; answers how long it stays.</summary>
    public float Speak(string message)
    {
        if (string.IsNullOrEmpty(message))
            return ShortestTalk;
        float typing = SecondsPerLetter * message.Length;
        animator.PlayAnim("Talk", isSpammable: true, isForced: true);
        if (isTriggerNpc && !dontTurnToPlayer && (ST.GameplayManager.player.Transform.Position - body.Position).Flat() is var toHero && toHero != Vector3.Zero)
            body.TweenRotation(Rotations.Look(toHero), 0.4);
        ShowMark(false);
        nameText.Object.Active = false;
        // Each person's own: somebody else who speaks meanwhile must not keep this name away.
        nameReturns.Cancel();
        nameReturns = Calls.After(this, HoldSeconds + typing + 0.5, () =>
        {
            nameText.Object.Active = true;
            Tweens.Stop(nameText);
            nameText.Alpha = 0;
            Tweens.To(nameText, () => nameText.Alpha, alpha => nameText.Alpha = alpha, 1, 0.5);
            ShowMark(holdingQuest is { state: not QuestState.Finished });
        });
        ST.UIManager.OrNull()?.HoldMenusBack(typing + HoldSeconds);
        Tweens.Stop(bubbleText);
        bubbleText.Object.Active = true;
        bubbleText.Alpha = 1;
        bubbleText.Text = message;
        Tweens.Stop(bubbleText.Label!);
        bubbleText.Label!.TweenText(message, typing).Link(bubbleText);
        // Gone when the name returns to the same place.
        Tweens.To(bubbleText, () => bubbleText.Alpha, alpha => bubbleText.Alpha = alpha, 0, 0.5).Delay(typing + HoldSeconds);
        return Math.Max(HoldSeconds + typing, ShortestTalk);
    }

    private void ShowMark(bool isShown)
    {
        if (activeMark.Alive())
            activeMark.Active = isShown;
    }

    // Vendors.

    /// <summary>Those who buy what professions gather come with the quest that teaches the profession.</summary>
    public bool IsQuestRequirementMetForVendor()
    {
        if (!isWorldVendor)
            return false;
        int quest = vendorType switch
        {
            VendorType.MiningVendor => ProfessionSettings.MiningTeachQuestId,
            VendorType.LoggingVendor => ProfessionSettings.LoggingTeachQuestId,
            VendorType.FishingVendor => ProfessionSettings.FishingTeachQuestId,
            _ => -1,
        };
        return quest == -1 || ST.QuestManager.IsQuestCompleted(quest);
    }

    private void OnAnyQuestComplete(Quest quest) => UpdateWorldVendor();

    private void UpdateWorldVendor()
    {
        ignorePoiRegistration = !IsQuestRequirementMetForVendor();
        Transform.Position = ignorePoiRegistration ? hiddenPlace : cachedPosition;
        if (ignorePoiRegistration)
            return;
        ST.QuestManager.OnQuestComplete -= OnAnyQuestComplete;
        bindedMapPOI.OrNull()?.ForcedUpdatePoiStatus();
        RegisterPoi();
    }

    private void Greet()
    {
        Seen.Speak(GetRandomVendorWelcomeMessage());
        if (ST.ContentManager.GetNpcData(npcId) is { } data)
            ST.AudioManager.PlaySound(data.greetSoundEffectKey);
        var prompt = ST.UIManager.ShowBottomPopUp(
            nameText.Text, $"{Line("normal", Rng.Index(Greetings))}<br>{ST.Text("npc_what_can_i_do_for_you")}",
            ST.Text("open"), () => OpenWindow().Forget(), "Vendor");
        prompt.OnClose += CloseVendorWindow;
    }

    private async Task OpenWindow() => activeVendorWindow = await ST.UIManager.OpenVendorWindow(vendorType);

    private void CloseVendorWindow()
    {
        ST.UIManager.TriggerCloseBottomPopUps();
        activeVendorWindow.OrNull()?.Close();
        activeVendorWindow = null;
    }

    /// <summary>Who comes too often hears it.</summary>
    private string GetRandomVendorWelcomeMessage()
    {
        patience.Cancel();
        patience = Calls.After(this, PatienceReturns, () => annoyedCount = _veryAnnoyedMessageIndex = 0);
        annoyedCount++;
        if (annoyedCount <= 4)
            return Line("normal", Rng.Index(Greetings));
        if (annoyedCount <= 7)
            return Line("annoyed", Rng.Index(Greetings));
        string line = Line("veryannoyed", _veryAnnoyedMessageIndex);
        _veryAnnoyedMessageIndex = (_veryAnnoyedMessageIndex + 1) % LastGreetings;
        return line;
    }

    private static string Line(string mood, int number) => ST.Text($"npc_talk_{mood}_{number}");
}
