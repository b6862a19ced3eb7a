using System.Numerics;

namespace Game.Tests;

/// <summary>Plays whole boss fights with the hero at the edge of danger zones. He must not be hit before he has had time to leave them.</summary>
public sealed class BossDangerZoneTests
{
    /// <summary>How long the hero takes to leave a danger zone, in seconds.</summary>
    private const double EscapeSeconds = 0.4;

    /// <summary>Maximum number of seconds between the end of a danger zone and its hit.</summary>
    private const double MaxHitDelay = 0.35;

    /// <summary>Danger zones that contain the hero or have just contained him, with the times at which he entered and was last inside.</summary>
    private readonly Dictionary<SceneObject, (double Since, double Until)> zonesAroundHero = [];

    /// <param name="attacks">Methods of the boss that show a danger zone before they hit, separated by spaces.</param>
    [Theory]
    [InlineData(EnemyType.BossElderDragon, "ElderDragon", "DropMeteor Land")]
    [InlineData(EnemyType.BossGravemaw, "Gravemaw", "SendSeekingProjectile Burst AbsorbShieldExplosion")]
    [InlineData(EnemyType.BossZozivoda, "Zozivoda", "DestroyBox Blow Blast")]
    [InlineData(EnemyType.BossGlaciron, "Glaciron", "Drop")]
    [InlineData(EnemyType.BossWargoth, "Wargoth", "OnShockwaveTouch CreateNormalRock VoidShieldExplode")]
    [InlineData(EnemyType.BossSwampHound, "SwampHound", "BigSmash")]
    public void Danger_zones_give_the_hero_time_to_escape(EnemyType type, string arena, string attacks)
    {
        const int seconds = 45;
        var boss = TestGame.EnterArena(type, arena);
        var hero = ST.GameplayManager.player;
        TestGame.SetHealth(hero, 1e12f);
        hero.actualDamageTakenPrevented = true;
        hero.stats.SetStat(Stat.Dodge, 0);
        Rng.Seed(11);
        boss.InCombat(hero, alsopullCloseEnemies: false);
        var unfairHits = new List<string>();
        int hits = 0;
        hero.OnGetHit += _ =>
        {
            if (!attacks.Split(' ').Contains(hero.lastHit.Name))
                return;
            hits++;
            if (!zonesAroundHero.Values.Any(times => Time.Now - times.Since >= EscapeSeconds))
                unfairHits.Add($"{hero.lastHit.Name} after {Time.Now:0.0} s");
        };
        float maxHealth = boss.stats.GetActualStatCapped(Stat.MaxHp);
        for (int frame = 0; frame < seconds * 30; frame++)
        {
            if (frame == seconds * 15)
                boss.TurnBerserk();
            boss.stats.SetStat(Stat.CurrentHp, maxHealth * (frame < seconds * 15 ? 0.9f : 0.4f));
            MoveToEdge(hero, boss.birthPosition, frame);
            GameLoop.Step(1 / 30.0);
            TrackZones(hero.Transform.Position);
        }
        Assert.Empty(unfairHits);
        Assert.NotEqual(0, hits);
    }

    /// <summary>Moves the hero to the edge of the newest danger zone, alternately just inside and just outside.</summary>
    private static void MoveToEdge(PlayerController hero, Vector3 home, int frame)
    {
        if (!hero.CanOperate || DangerZones().LastOrDefault() is not { Zone: not null } last)
            return;
        float offset = frame / 90 % 2 == 0 ? -0.5f : 0.7f;
        var position = last.Start + last.Forward * (last.Length / 2)
            + (last.Length > 0 ? Vector3.Cross(last.Forward, Vector3.UnitY) : Vector3.UnitX) * MathF.Max(0, last.Width / 2 + offset);
        if (Vector3.Distance(position.Flat(), home.Flat()) < 15)
            hero.Transform.Position = hero.rb.Position = position.WithY(hero.Transform.Position.Y);
    }

    private void TrackZones(Vector3 hero)
    {
        foreach (var (zone, start, forward, width, length) in DangerZones())
        {
            var heroOffset = (hero - start).Flat();
            float distance = Math.Clamp(Vector3.Dot(heroOffset, forward), 0, length);
            if ((heroOffset - forward * distance).Length() < width / 2 + 0.35f)
                zonesAroundHero[zone] = (zonesAroundHero.TryGetValue(zone, out var times) ? times.Since : Time.Now, Time.Now);
        }
        foreach (var (zone, times) in zonesAroundHero.ToList())
            if (Time.Now - times.Until > (zone.Alive() ? 0 : MaxHitDelay))
                zonesAroundHero.Remove(zone);
    }

    /// <summary>Returns the danger zones that can hurt the hero. The length of circles is 0.</summary>
    private static IEnumerable<(SceneObject Zone, Vector3 Start, Vector3 Forward, float Width, float Length)> DangerZones() =>
    [
        .. Scene.FindAll<WarningMark>().Where(static circle => !circle.Object.Name.StartsWith("Good", StringComparison.Ordinal))
            .Select(static circle => (circle.Object, circle.Transform.Position, Vector3.Zero, circle.Transform.Scale.X, 0f)),
        .. Scene.FindAll<RectangularDangerZoneController>().Select(static strip =>
            (strip.Object, strip.Transform.Position, strip.Transform.Forward.Flat().Unit(), strip.spriteRenderer.Size.X, strip.spriteRenderer.Size.Y)),
    ];
}
