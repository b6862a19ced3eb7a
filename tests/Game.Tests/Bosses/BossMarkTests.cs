using System.Numerics;

namespace Game.Tests;

/// <summary>Whole fights, with a hero who stands at the very edge of the marks: what the ground warns of strikes nobody who had no time to see it.</summary>
public sealed class BossMarkTests
{
    /// <summary>Seconds in which one steps out of a mark.</summary>
    private const double Fair = 0.4;

    /// <summary>A blow may come so much later than its mark goes.</summary>
    private const double Late = 0.35;

    /// <summary>Marks in which he stands, or stood just now: since when, and until when.</summary>
    private readonly Dictionary<SceneObject, (double Since, double Until)> around = [];

    /// <param name="blows">Operations of the fight that announce where they strike.</param>
    [Theory]
    [InlineData(EnemyType.BossElderDragon, "ElderDragon", "DropMeteor Land")]
    [InlineData(EnemyType.BossGravemaw, "Gravemaw", "SendSeekingProjectile Burst AbsorbShieldExplosion")]
    [InlineData(EnemyType.BossZozivoda, "Zozivoda", "DestroyBox Blow Blast")]
    [InlineData(EnemyType.BossGlaciron, "Glaciron", "Drop")]
    [InlineData(EnemyType.BossWargoth, "Wargoth", "OnShockwaveTouch CreateNormalRock VoidShieldExplode")]
    [InlineData(EnemyType.BossSwampHound, "SwampHound", "BigSmash")]
    public void What_is_marked_strikes_nobody_unwarned(EnemyType type, string arena, string blows)
    {
        const int seconds = 45;
        var boss = Playing.EnterArena(type, arena);
        var hero = ST.GameplayManager.player;
        Playing.SetHealth(hero, 1e12f);
        hero.actualDamageTakenPrevented = true;
        hero.stats.SetStat(Stat.Dodge, 0);
        Rng.Seed(11);
        boss.InCombat(hero, false);
        var unfair = new List<string>();
        int hits = 0;
        hero.OnGetHit += _ =>
        {
            if (!blows.Split(' ').Contains(hero.lastBlow.Name))
                return;
            hits++;
            if (!around.Values.Any(stay => Time.Now - stay.Since >= Fair))
                unfair.Add($"{hero.lastBlow.Name} after {Time.Now:0.0} s");
        };
        float most = boss.stats.GetActualStatCapped(Stat.MaxHp);
        for (int frame = 0; frame < seconds * 30; frame++)
        {
            if (frame == seconds * 15)
                boss.TurnBerserk();
            boss.stats.SetStat(Stat.CurrentHp, most * (frame < seconds * 15 ? 0.9f : 0.4f));
            StandAtEdge(hero, boss.birthPosition, frame);
            GameLoop.Step(1 / 30.0);
            Look(hero.Transform.Position);
        }
        Assert.Empty(unfair);
        Assert.NotEqual(0, hits);
    }

    /// <summary>For a while inside of the newest mark's line, then outside.</summary>
    private static void StandAtEdge(PlayerController hero, Vector3 home, int frame)
    {
        if (!hero.CanOperate || Marks().LastOrDefault() is not { Mark: not null } last)
            return;
        float beside = frame / 90 % 2 == 0 ? -0.5f : 0.7f;
        var place = last.Start + last.Ahead * (last.Length / 2)
            + (last.Length > 0 ? Vector3.Cross(last.Ahead, Vector3.UnitY) : Vector3.UnitX) * MathF.Max(0, last.Width / 2 + beside);
        if (Vector3.Distance(place.Flat(), home.Flat()) < 15)
            hero.Transform.Position = hero.rb.Position = place.WithY(hero.Transform.Position.Y);
    }

    private void Look(Vector3 hero)
    {
        foreach (var (mark, start, ahead, width, length) in Marks())
        {
            var way = (hero - start).Flat();
            float along = Math.Clamp(Vector3.Dot(way, ahead), 0, length);
            if ((way - ahead * along).Length() < width / 2 + 0.35f)
                around[mark] = (around.TryGetValue(mark, out var stay) ? stay.Since : Time.Now, Time.Now);
        }
        foreach (var (mark, stay) in around.ToList())
            if (Time.Now - stay.Until > (mark.Alive() ? 0 : Late))
                around.Remove(mark);
    }

    /// <summary>Circles have no length.</summary>
    private static IEnumerable<(SceneObject Mark, Vector3 Start, Vector3 Ahead, float Width, float Length)> Marks() =>
    [
        .. Scene.FindAll<WarningMark>().Where(static circle => !circle.Object.Name.StartsWith("Good", StringComparison.Ordinal))
            .Select(static circle => (circle.Object, circle.Transform.Position, Vector3.Zero, circle.Transform.Scale.X, 0f)),
        .. Scene.FindAll<RectangularDangerZoneController>().Select(static strip =>
            (strip.Object, strip.Transform.Position, strip.Transform.Forward.Flat().Unit(), strip.spriteRenderer.Size.X, strip.spriteRenderer.Size.Y)),
    ];
}
