namespace Game;

/// <summary>A place in the world where a resource node can appear.</summary>
public class ProfessionInteractSpawnPoint : Component
{
    public ProfessionType professionType;

    /// <summary>Identifies this place in the save.</summary>
    public string uniqueId = "";

    /// <summary>Whether <see cref="oneTimeUseNodeType"/> appears here and never comes back once it is used up. Otherwise the nodes are random.</summary>
    public bool isOneTimeUse;

    public ResourceNodeType oneTimeUseNodeType;

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.World, OnHeroSpawned);

    private void OnHeroSpawned()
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
