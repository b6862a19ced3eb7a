using System.Numerics;

namespace Game;

/// <summary>
/// Detects idle players by how long their hero stays in one place. While a player is idle, enemies respawn more slowly, and chests push the hero away when they
/// refill.
/// </summary>
public class AfkController : Component
{
    public const float distanceToMoveToPreventAfk = 4.5f;

    private const float MightBeAfkAfter = 15;
    private const float CheckInterval = 2;

    private Vector3 lastPlayerPosition;
    private float checkTimer;
    private bool initialized;

    /// <summary>Seconds since the hero last moved by more than <see cref="distanceToMoveToPreventAfk"/>.</summary>
    [NotAuthored] public float afkTimer;

    /// <summary>Whether the hero has stayed in one place for <see cref="MightBeAfkAfter"/> seconds.</summary>
    public static bool PlayerMightBeAfk { get; private set; }

    public bool isPlayerAfk => afkTimer >= maxAfkTime;

    /// <summary>Seconds without movement after which the player counts as idle. Passes that the player owns increase it.</summary>
    public float maxAfkTime
    {
        get
        {
            if (ST.Hero is null)
                return 99999999;
            return Math.Min(GameProgressConfig.PlayerLevelingSettings.defaultPlayerMaxAfkTime + PassPerks.Sum(static pass => pass.AfkTime), 10800);
        }
    }

    protected override void Created() => PlayerMightBeAfk = false;

    protected override void FirstFrame() =>
        this.WhenHeroIsHere(HeroSpawnOrder.World, () => (initialized, lastPlayerPosition) = (true, ST.GameplayManager.player.Transform.Position));

    protected override void Frame()
    {
        if (!initialized || ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive())
            return;
        afkTimer += Time.Step;
        checkTimer += Time.Step;
        if (checkTimer < CheckInterval)
            return;
        checkTimer = 0;
        if (afkTimer >= MightBeAfkAfter)
            PlayerMightBeAfk = true;
        var here = hub.player.Transform.Position;
        if (Vector3.Distance(here, lastPlayerPosition) <= distanceToMoveToPreventAfk)
            return;
        afkTimer = 0;
        lastPlayerPosition = here;
        PlayerMightBeAfk = false;
    }
}
