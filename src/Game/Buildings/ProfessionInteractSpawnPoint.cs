namespace Game;

/// <summary>A place of the world where something to gather may stand.</summary>
public partial class ProfessionInteractSpawnPoint : Component
{
    public ProfessionType professionType;

    /// <summary>Names it in the save.</summary>
    public string uniqueId = "";

    /// <summary>Always the same thing, and only once.</summary>
    public bool isOneTimeUse;

    public ResourceNodeType oneTimeUseNodeType;

    protected override void Started() => this.WhenHeroIsHere(HeroStep.World, Join);

    private void Join()
    {
        var professions = ST.GameplayManager.professionController;
        if (!isOneTimeUse)
        {
            professions.RegisterSpawnPoint(this);
            Object.Active = false;
        }
        else if (ST.SaveManager.playerWorldData.ProfessionOneTimeUseNodes.ContainsKey(uniqueId))
            Object.Destroy();
        else
            professions.SpawnProfessionInteractable(this, oneTimeUseNodeType);
    }
}
