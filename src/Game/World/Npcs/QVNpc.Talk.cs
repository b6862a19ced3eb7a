using System.Numerics;

namespace Game;

// Speech bubbles, and the shops of vendors.
public partial class QVNpc
{
    private const float SecondsPerCharacter = 0.03f;
    private const float HoldSeconds = 3.5f;
    private const float MinTalkSeconds = 6;
    private const float CalmDownSeconds = 8;
    private const float LoudTextHeight = 0.5f;
    private const int GreetingCount = 5;
    private const int VeryAnnoyedGreetingCount = 10;
    private static readonly Vector3 hiddenPosition = new(0, -2000, 0);

    [NotAuthored] public int annoyedCount;
    [NotAuthored] public int _veryAnnoyedMessageIndex;
    [NotAuthored] public ShopVendorController? activeVendorWindow;

    private Call calmDown, nameReturns;

    public void PlayTalkAnimation() => animator.PlayAnim("Talk", isSpammable: true);

    /// <summary>Turns toward the hero and waves.</summary>
    public void Beckon()
    {
        if ((ST.GameplayManager.player.Transform.Position - body.Position).Flat() is var toHero && toHero != Vector3.Zero)
            body.TweenRotation(Rotations.Look(toHero), 0.3);
        animator.PlayAnim("Wave", isSpammable: true, isForced: true);
    }

    /// <summary>Speaks in larger letters, which can be read from farther away. Returns the same as <see cref="Speak"/>.</summary>
    public float SpeakUp(string message)
    {
        bubbleText.Height = LoudTextHeight;
        return Speak(message);
    }

    /// <summary>
    /// Shows a speech bubble instead of the NPC's name and mark. Returns how many seconds it takes to read it, at least <see cref="MinTalkSeconds"/>.
    /// </summary>
    public float Speak(string message)
    {
        if (string.IsNullOrEmpty(message))
            return MinTalkSeconds;
        float typing = SecondsPerCharacter * message.Length;
        animator.PlayAnim("Talk", isSpammable: true, isForced: true);
        if (isTriggerNpc && !dontTurnToPlayer && (ST.GameplayManager.player.Transform.Position - body.Position).Flat() is var toHero && toHero != Vector3.Zero)
            body.TweenRotation(Rotations.Look(toHero), 0.4);
        ShowMark(false);
        nameText.Object.Active = false;
        // Every NPC has his own timer. Otherwise another NPC who speaks in the meantime would keep this name hidden.
        nameReturns.Cancel();
        nameReturns = Calls.After(this, HoldSeconds + typing + 0.5, () =>
        {
            nameText.Object.Active = true;
            Tweens.Stop(nameText);
            nameText.Alpha = 0;
            Tweens.To(nameText, () => nameText.Alpha, alpha => nameText.Alpha = alpha, 1, 0.5);
            ShowMark(holdingQuest is { state: not QuestState.Finished });
        });
        ST.UIManager.OrNull()?.DelayMenu(typing + HoldSeconds);
        Tweens.Stop(bubbleText);
        bubbleText.Object.Active = true;
        bubbleText.Alpha = 1;
        bubbleText.Text = message;
        Tweens.Stop(bubbleText.Label!);
        bubbleText.Label!.TweenText(message, typing).Link(bubbleText);
        // The bubble disappears before the name returns to the same place.
        Tweens.To(bubbleText, () => bubbleText.Alpha, alpha => bubbleText.Alpha = alpha, 0, 0.5).Delay(typing + HoldSeconds);
        return Math.Max(HoldSeconds + typing, MinTalkSeconds);
    }

    /// <summary>Fades out the speech bubble, for example because it would cover the hero's face during a conversation.</summary>
    public void StopSpeaking()
    {
        Tweens.Stop(bubbleText);
        bubbleText.TweenAlpha(0, 0.2).RealTime();
    }

    private void ShowMark(bool isShown)
    {
        if (activeMark.Alive())
            activeMark.Active = isShown;
    }

    /// <summary>Returns whether the vendor is available. Vendors who buy the materials of a profession appear after the quest that teaches it.</summary>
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
        Transform.Position = ignorePoiRegistration ? hiddenPosition : cachedPosition;
        if (ignorePoiRegistration)
            return;
        ST.QuestManager.OnQuestComplete -= OnAnyQuestComplete;
        bindedMapPOI.OrNull()?.ForcedUpdatePoiStatus();
        RegisterPoi();
    }

    private void Greet()
    {
        VisibleInstance.Speak(GetRandomVendorWelcomeMessage());
        if (ST.ContentManager.GetNpcData(npcId) is { } data)
            ST.AudioManager.PlaySound(data.greetSoundEffectKey);
        var prompt = ST.UIManager.ShowBottomPopUp(
            nameText.Text, $"{Line("normal", Rng.Index(GreetingCount))}<br>{ST.Text("npc_what_can_i_do_for_you")}",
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

    /// <summary>Returns a greeting. The vendor gets annoyed if the hero comes too often.</summary>
    private string GetRandomVendorWelcomeMessage()
    {
        calmDown.Cancel();
        calmDown = Calls.After(this, CalmDownSeconds, () => annoyedCount = _veryAnnoyedMessageIndex = 0);
        annoyedCount++;
        if (annoyedCount <= 4)
            return Line("normal", Rng.Index(GreetingCount));
        if (annoyedCount <= 7)
            return Line("annoyed", Rng.Index(GreetingCount));
        string line = Line("veryannoyed", _veryAnnoyedMessageIndex);
        _veryAnnoyedMessageIndex = (_veryAnnoyedMessageIndex + 1) % VeryAnnoyedGreetingCount;
        return line;
    }

    private static string Line(string mood, int number) => ST.Text($"npc_talk_{mood}_{number}");
}
