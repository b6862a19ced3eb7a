using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    private const int MostFound = 50;

    private readonly Collider[] found = new Collider[MostFound];
    private VfxPool? vfxPool;

    /// <summary>The actors on the enemies' layer around a place, one for each of their colliders.</summary>
    public List<QVActor> GetEnemiesInArea(Vector3 center, float radius, QVActor? except = null) =>
        ActorsOf(Physics.OverlapSphere(center, radius, found, enemyLayerMask), except);

    /// <summary>The actors on the enemies' layer in a turned box.</summary>
    /// <param name="bounds">Half the box's size.</param>
    public List<QVActor> GetEnemiesInBox(Vector3 center, Vector3 bounds, Quaternion orientation, QVActor? except = null) =>
        ActorsOf(Physics.OverlapBox(center, bounds, found, orientation, enemyLayerMask), except);

    /// <summary>Shows an effect for some seconds.</summary>
    /// <param name="rot">Counts only below a parent; else the template's own turn does.</param>
    public SceneObject SpawnVfx(SceneObject vfxGo, Vector3 pos, Quaternion rot, float duration, Transform? parent = null, Color? color = null)
    {
        var effect = vfxGo.Instantiate(pos, parent.Alive() ? rot : null, parent.OrNull());
        if (color is { } tint)
            foreach (var system in effect.GetAllInChildren<ParticleSystem>())
                (system.Color, system.SecondColor) = (tint, null);
        effect.Destroy(duration);
        return effect;
    }

    /// <summary>Shows an effect of the fight that nobody needs to hold: of a blow, a shot, a death. It is not made anew each time.</summary>
    /// <param name="turn">Where sparks fly: forward.</param>
    /// <param name="size">On top of the template's own.</param>
    /// <returns>Only to be changed at once, not to be kept.</returns>
    public Transform ShowVfx(SceneObject vfx, Vector3 place, Quaternion turn, float duration, float size = 1) =>
        (vfxPool.OrNull() ?? (vfxPool = Object.GetOrAdd<VfxPool>())).Show(vfx, place, turn, duration, size);

    /// <summary>Marks another player's place; lives until somebody destroys it.</summary>
    public async Task<PlayerWispController> SpawnWisp(string id, Vector3 pos, string playerName, int avatarIndex)
    {
        var made = await ST.ContentManager.InstantiatePrefab("PlayerWisp", pos) ?? throw new InvalidOperationException("There is no wisp to show.");
        var wisp = made.Get<PlayerWispController>()!;
        wisp.SetPlayerWisp(id, playerName, avatarIndex);
        wisp.Transform.SetParent(null);
        made.SurvivesSceneLoads = true;
        return wisp;
    }

    private List<QVActor> ActorsOf(int count, QVActor? except)
    {
        var actors = new List<QVActor>();
        for (int i = 0; i < count; i++)
            if (found[i].Get<QVActor>() is { } actor && !ReferenceEquals(actor, except))
                actors.Add(actor);
        Array.Clear(found, 0, count);
        return actors;
    }
}
