using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>A ball and a goal. The hero is rewarded once for getting the ball into the goal.</summary>
public class BallSystem : Component
{
    private const float DropHeight = 5;
    private const double EffectSeconds = 2.5;
    private const double DestroyDelay = 8;

    /// <summary>The goal. Reports every object that enters it.</summary>
    public TouchTriggerer _triggerer = null!;
    public SceneObject ballPrefab = null!;
    public SceneObject ballSpawnPoint = null!;
    public SceneObject rewardPoint = null!;
    public OrderedDictionary<CurrencyType, int> rewards = [];

    /// <summary>Distance from the spawn point beyond which the ball is replaced.</summary>
    public float ballDistanceCheck = 30;

    /// <summary>Identifies this ball game in the save. Never change it.</summary>
    public string uniqueID = "";

    [NotAuthored] public bool isActive;
    [NotAuthored] public SceneObject? activeBall;

    public bool isCompleted => ST.SaveManager.playerWorldData.mapToyStates.GetValueOrDefault(uniqueID);

    protected override void FirstFrame() => Run(Begin());

    private IEnumerator Begin()
    {
        while (!ST.SaveManager.Alive() || !ST.GameplayManager.Alive())
            yield return null;
        if (isCompleted)
        {
            Object.Destroy();
            yield break;
        }
        isActive = true;
        SpawnBall();
        _triggerer.OnTouchTriggeredObject += OnGoal;
    }

    protected override void Destroyed() => activeBall.OrNull()?.Destroy();

    protected override void Frame()
    {
        if (isActive)
            SpawnBall();
    }

    public bool HasValidBall() => activeBall.Alive()
        && Vector3.Distance(activeBall.Transform.Position, ballSpawnPoint.Transform.Position) <= ballDistanceCheck;

    public void SpawnBall()
    {
        if (!isActive || !ST.GameplayManager.IsInGame() || HasValidBall() || isCompleted)
            return;
        activeBall.OrNull()?.Destroy();
        activeBall = ballPrefab.Instantiate(ballSpawnPoint.Transform.Position + Vector3.UnitY * DropHeight, Quaternion.Identity);
        activeBall.Transform.TweenScale(activeBall.Transform.LocalScale, 0.2).From(Vector3.Zero).Ease(Ease.OutBack);
    }

    private void OnGoal(SceneObject thing)
    {
        if (isActive && thing == activeBall)
            Reward();
    }

    public void Reward()
    {
        if (isCompleted)
            return;
        ST.AudioManager.PlaySound("ForgeSuccess", isForced: true);
        _triggerer.Remove();
        isActive = false;
        ST.SaveManager.playerWorldData.mapToyStates[uniqueID] = true;
        var hub = ST.GameplayManager;
        hub.hapticController.Haptic();
        ST.UIManager.ShowAnimatedNotification(ST.Text("success"), Color.Green, 4);
        var position = rewardPoint.Transform.Position;
        var owed = hub.Owe("ball_game", () =>
        {
            foreach (var (currency, amount) in rewards)
                hub.Drop(currency, amount, position);
        });
        hub.CallAfter(() => hub.Pay(owed, position), 0.5f);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        Show("EnemyDeathPoof", position + Vector3.UnitY, 2);
        Show("Firecracker", activeBall.Alive() ? activeBall.Transform.Position : position, 1.25f);
        Show("Firecracker", position + Vector3.UnitY, 1);
        activeBall.OrNull()?.Destroy(DestroyDelay);
        Object.Destroy(DestroyDelay);
    }

    private static void Show(string effect, Vector3 position, float size)
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync(effect, position) is not { } instance)
            return;
        instance.Transform.LocalScale *= size;
        instance.Destroy(EffectSeconds);
    }
}
