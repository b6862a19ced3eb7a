using System.Numerics;

namespace Game;

/// <summary>Notices a hero who stays where he is: enemies come back more slowly for him, and chests push him away.</summary>
public partial class AfkController : Component
{
    public const float distanceToMoveToPreventAfk = 4.5f;

    private const float MightBeAfkAfter = 15;
    private const float CheckInterval = 2;

    private Vector3 lastPlayerPosition;
    private float checkTimer;
    private bool initialized;

    /// <summary>Seconds since he last went somewhere.</summary>
    [NotAuthored] public float afkTimer;

    /// <summary>He has not gone anywhere for a while.</summary>
    public static bool PlayerMightBeAfk { get; private set; }

    public bool isPlayerAfk => afkTimer >= maxAfkTime;

    /// <summary>Seconds; the passes give more.</summary>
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

    protected override void Started() =>
        this.WhenHeroIsHere(HeroStep.World, () => (initialized, lastPlayerPosition) = (true, ST.GameplayManager.player.Transform.Position));

    protected override void Frame()
    {
        if (!initialized || ST.GameplayManager is not { gameState: GameState.InGame } hub || !hub.player.Alive())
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
        (afkTimer, lastPlayerPosition, PlayerMightBeAfk) = (0, here, false);
    }
}
