namespace Game;

/// <summary>Makes a vendor of the person on its object: who comes near is offered his wares and his craft.</summary>
public abstract partial class AutoSetupVendor : Component
{
    public QVNpc npc = null!;

    private BottomPopUpController? prompt;

    /// <summary>Key of what he says to those who come near.</summary>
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

    protected override void Started() => this.CallAfter(npc.EnlargeTriggerSize, 0);

    private void Show()
    {
        if (prompt.Alive())
            return;
        ST.AudioManager.PlaySound(ST.ContentManager.GetNpcData(npc.npcId)?.greetSoundEffectKey ?? "");
        prompt = ST.UIManager.ShowBottomPopUp(ST.ContentManager.GetNpcName(Person), ST.Text(Description), Offers, Icon, false);
    }

    private void Hide()
    {
        ST.AudioManager.PlaySound(ST.ContentManager.GetNpcData(npc.npcId)?.byeSoundEffectKey ?? "");
        prompt.OrNull()?.Close();
    }
}
