using System.Numerics;

namespace Workshop;

/// <summary>
/// Sample data for buildings and professions: buildings in every state, one resource node of each kind, and a hero who has learned all professions.
/// </summary>
public sealed class TradeSamples : Component
{
    private const float Spacing = 5;

    /// <summary>Level of each building, by its ID.</summary>
    public OrderedDictionary<string, int> levels = [];

    /// <summary>IDs of buildings that are being upgraded.</summary>
    public List<string> beingBuilt = [];

    /// <summary>Seconds until the upgrades are complete.</summary>
    public int secondsLeft = 30;

    /// <summary>Hours of income that the player can collect.</summary>
    public float hours;

    protected override void Created()
    {
        var saved = ST.SaveManager.playerWorldData.Buildings;
        foreach (var site in Scene.FindAll<WorldBuilding>())
        {
            var building = saved[site.uniqueID] = new(site.buildingPresentationData.buildingType) { level = levels.GetValueOrDefault(site.uniqueID) };
            building.lastAccumulationTime -= TimeSpan.FromHours(hours);
            if (!beingBuilt.Contains(site.uniqueID))
                continue;
            building.StartConstruction(secondsLeft * 2);
            building.constructionStartTime -= TimeSpan.FromSeconds(secondsLeft).Ticks;
        }
        foreach (var profession in ProfessionController.GetProfessions())
        {
            ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(ProfessionController.GetTeachQuestIdFor(profession));
            ProfessionController.GetProfessionSaveData(profession).Rank = ProfessionRank.Grandmaster;
        }
        foreach (var node in Enum.GetValues<ResourceNodeType>())
        {
            var profession = ProfessionController.GetProfessionTypeFor(node);
            var place = SceneObject.Create(node.ToString(), Transform);
            var at = Transform.Point(new Vector3((int)node % 5, 0, (int)profession) * Spacing);
            place.Transform.Position = at.WithY(Terrain.HeightAt(at));
            var point = place.Add<ProfessionInteractSpawnPoint>();
            point.uniqueId = $"sample_{node}";
            point.professionType = profession;
            point.isOneTimeUse = true;
            point.oneTimeUseNodeType = node;
        }
    }
}
