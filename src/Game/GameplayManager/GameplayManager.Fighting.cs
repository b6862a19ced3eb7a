using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    private const int MaxColliders = 50;

    private readonly Collider[] colliders = new Collider[MaxColliders];
    private VfxPool? vfxPool;

    /// <summary>Returns the actors on the enemy layer within a radius. An actor with several colliders there is listed several times.</summary>
    public List<QVActor> GetEnemiesInArea(Vector3 center, float radius, QVActor? except = null) =>
        ActorOfEachCollider(Physics.OverlapSphere(center, radius, colliders, enemyLayerMask), except);

    /// <summary>Returns the actors on the enemy layer within a rotated box. An actor with several colliders there is listed several times.</summary>
    /// <param name="bounds">Half the size of the box.</param>
    public List<QVActor> GetEnemiesInBox(Vector3 center, Vector3 bounds, Quaternion orientation, QVActor? except = null) =>
        ActorOfEachCollider(Physics.OverlapBox(center, bounds, colliders, orientation, enemyLayerMask), except);

    /// <summary>Shows a visual effect for a number of seconds.</summary>
    /// <param name="rot">Ignored if there is no parent. The effect then keeps the rotation of its template.</param>
    public SceneObject SpawnVfx(SceneObject vfxGo, Vector3 pos, Quaternion rot, float duration, Transform? parent = null, Color? color = null)
    {
        var effect = vfxGo.Instantiate(pos, parent.Alive() ? rot : null, parent.OrNull());
        if (color is { } tint)
            foreach (var system in effect.GetAllInChildren<ParticleSystem>())
            {
                system.Color = tint;
                system.SecondColor = null;
            }
        effect.Destroy(duration);
        return effect;
    }

    /// <summary>
    /// Shows a short visual effect, such as that of a hit or a death. Effects are reused, which is faster than creating a new one with <see cref="SpawnVfx"/>.
    /// </summary>
    /// <param name="rotation">Rotation of the effect. Sparks fly forward.</param>
    /// <param name="size">Factor for the template's own size.</param>
    /// <returns>The effect's transform. Change it immediately if necessary, but don't store it, because the effect is reused.</returns>
    public Transform ShowVfx(SceneObject vfx, Vector3 position, Quaternion rotation, float duration, float size = 1) =>
        (vfxPool.OrNull() ?? (vfxPool = Object.GetOrAdd<VfxPool>())).Show(vfx, position, rotation, duration, size);

    /// <summary>
    /// Returns a factor for the size of the effect on each enemy that an attack hits. It is below 1 if there are more than six. Otherwise the effects would hide
    /// them.
    /// </summary>
    public static float HitVfxSize(int hitCount) => MathF.Sqrt(6f / Math.Max(6, hitCount));

    /// <summary>Creates a marker for the position of another player. It remains until the caller destroys it.</summary>
    public async Task<PlayerWispController> SpawnWisp(string id, Vector3 pos, string playerName, int avatarIndex)
    {
        var created = await ST.ContentManager.InstantiatePrefab("PlayerWisp", pos)
            ?? throw new InvalidOperationException("The template PlayerWisp can't be loaded.");
        var wisp = created.Get<PlayerWispController>()!;
        wisp.SetPlayerWisp(id, playerName, avatarIndex);
        wisp.Transform.SetParent(null);
        created.SurvivesSceneLoads = true;
        return wisp;
    }

    private List<QVActor> ActorOfEachCollider(int colliderCount, QVActor? except)
    {
        var actors = new List<QVActor>();
        for (int i = 0; i < colliderCount; i++)
            if (colliders[i].Get<QVActor>() is { } actor && !ReferenceEquals(actor, except))
                actors.Add(actor);
        Array.Clear(colliders, 0, colliderCount);
        return actors;
    }
}
