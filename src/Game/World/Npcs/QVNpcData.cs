namespace Game;

/// <summary>Data for an NPC.</summary>
[DataFolder("npcs")]
public sealed class QVNpcData : DataAsset
{
    public WorldNpcType npcId;
    public string greetSoundEffectKey = "VendorWelcomeMale";
    public string byeSoundEffectKey = "VendorByeMale";

    /// <summary>Template with a <see cref="QVNpc"/>.</summary>
    public TemplateReference prefab;

    protected override int Rank => (int)npcId;
}
