namespace Game;

/// <summary>Turns an NPC into a vendor. A prompt offers the vendor's goods and services when the hero comes near.</summary>
public abstract class AutoSetupVendor : Component
{
    public QVNpc npc = null!;

    private BottomPopUpController? prompt;

    /// <summary>Key of the text that the vendor says when the hero first comes near.</summary>
    protected abstract string Talk { get; }
    protected abstract string Description { get; }
    protected abstract WorldNpcType Person { get; }
    protected abstract string Icon { get; }
    protected abstract List<(string, Action?, ButtonGenericTypes)> Offers { get; }

    protected override void Created()
    {
        npc.isTriggerNpc = true;
        npc.npcTalkWhenClose = ST.Text(Talk);
        npc.OnNpcTriggerEnter += Show;
        npc.OnNpcTriggerExit += Hide;
    }

    protected override void FirstFrame() => this.CallAfter(npc.EnlargeTriggerSize, 0);

    private void Show()
    {
        if (prompt.Alive())
            return;
        ST.AudioManager.PlaySound(ST.ContentManager.GetNpcData(npc.npcId)?.greetSoundEffectKey ?? "");
        prompt = ST.UIManager.ShowBottomPopUp(ST.ContentManager.GetNpcName(Person), ST.Text(Description), Offers, Icon, isActionAutoClose: false);
    }

    private void Hide()
    {
        ST.AudioManager.PlaySound(ST.ContentManager.GetNpcData(npc.npcId)?.byeSoundEffectKey ?? "");
        prompt.OrNull()?.Close();
    }
}
