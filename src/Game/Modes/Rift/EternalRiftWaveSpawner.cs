using System.Numerics;
using static Game.EternalRiftController;

namespace Game;

/// <summary>Finds positions for the enemies of a wave on the path grid of the arena, and creates them one after another.</summary>
public class EternalRiftWaveSpawner : Component
{
    private const int EnemyLevels = GameProgressConfig.EternalRiftSettings.baseEnemyLevel;
    private const int HeroicLevels = GameProgressConfig.EternalRiftSettings.heroicEquivalentNormalLevelOffset;
    private const float HeroicLevelFactor = GameProgressConfig.EternalRiftSettings.heroicRiftEnemyLevelMultiplier;
    private const float AppearSeconds = 0.85f, BossWarningSeconds = 3, BossAppearSeconds = 4.9f;
    private const double EffectSeconds = 2.5;

    /// <summary>First level at which bosses have their full strength.</summary>
    private const int FullStrengthLevel = 10;

    /// <summary>
    /// Armor that a boss loses for each level below <see cref="FullStrengthLevel"/>. Every point below zero increases the damage that he takes by 1%.
    /// </summary>
    private const float ArmorLoss = 30;

    /// <summary>A boss loses this fraction (0 to 1) of his damage for each level below <see cref="FullStrengthLevel"/>.</summary>
    private const float DamageLoss = 0.085f;

    /// <summary>Tag of all delayed calls of a run. They are canceled when the run ends, so that they can't affect a later one.</summary>
    internal const string Tag = "EternalRiftWaves";

    /// <summary>Living enemies that the run has created.</summary>
    public readonly List<Enemy> spawnedEnemies = [];

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    private static GridGraph Grid => Rift.gridGraph!;

    /// <summary>Returns the level of the enemies on the current floor.</summary>
    public int CalculateEnemyLevelAddition() => EnemyLevelAt(Rift.activeLevel, Rift.floorCount, Rift.heroicModeOn);

    public static int EnemyLevelAt(int riftLevel, int floor, bool isHeroic)
    {
        int level = riftLevel + floor + EnemyLevels;
        return isHeroic ? (int)((level + HeroicLevels) * HeroicLevelFactor) : level;
    }

    public EnemyType GetEnemyType(EternalRiftEnemyClass enemyClass) => GetEnemyTypeForSetting(enemyClass, Rift.levelEnvironmentSetting);

    public static EnemyType GetEnemyTypeForSetting(EternalRiftEnemyClass enemyClass, EnvironmentSetting setting) => Rng.Pick(setting.enemies[enemyClass]);

    public void SpawnWave(WaveLayout wave)
    {
        var cells = CellsOf(wave);
        var used = new HashSet<GridNode>();
        var type = GetEnemyType(wave.enemyType);
        for (int i = 0; i < cells.Count; i++)
        {
            var cell = cells[i];
            this.CallAfterStringTag(() => Place(cell, type, wave.enemyType == EternalRiftEnemyClass.Boss, used), wave.spawnInterval * i, Tag);
        }
    }

    /// <summary>Returns a grid cell for each enemy. Several enemies can get the same one.</summary>
    public List<(int X, int Z)> CellsOf(WaveLayout wave)
    {
        int amount = wave.GetAmount(), offset = wave.offset, width = Grid.Columns, depth = Grid.Rows;
        int left = offset, right = width - offset, bottom = offset, top = depth - offset, middleX = width / 2, middleZ = depth / 2;
        const RectangleOrientation wide = RectangleOrientation.Horizontal, deep = RectangleOrientation.Vertical;
        switch (wave.shape)
        {
            case WavePreset.FourDirectionOfMap:
                return Groups((middleX, top, wide), (middleX, bottom, wide), (left, middleZ, deep), (right, middleZ, deep));
            case WavePreset.TwoDirectionOfMapVertical:
                return Groups((middleX, top, wide), (middleX, bottom, wide));
            case WavePreset.TwoDirectionOfMapHorizontal:
                return Groups((left, middleZ, deep), (right, middleZ, deep));
            case WavePreset.FourCornersOfMap:
                return Groups((left, top, wide), (right, top, wide), (left, bottom, wide), (right, bottom, wide));
            case WavePreset.TwoCornerOfMapHorizontal:
                return Groups((left, top, wide), (right, bottom, wide));
            case WavePreset.TwoCornerOfMapVertical:
                return Groups((right, top, wide), (left, bottom, wide));
            case WavePreset.CenterOfMap:
                return Groups((middleX, middleZ, AnyOrientation()));
            case WavePreset.InFrontOfPlayer:
                return Beside(offset);
            case WavePreset.BehindPlayer:
                return Beside(-offset);
            case WavePreset.CircleAroundPlayer:
                var center = CellOf(Vector3.Zero);
                return GenerateCircleEdge(center.X, center.Z, amount, wave.radius);
            case WavePreset.RandomInsideCircleAroundPlayer:
                center = CellOf(Vector3.Zero);
                return GenerateFilledCircle(center.X, center.Z, amount, wave.spacing);
            case WavePreset.Random:
                return [.. Enumerable.Range(0, amount).Select(_ => (Rng.Index(left, right), Rng.Index(bottom, top)))];
            default:
                throw new ArgumentOutOfRangeException(nameof(wave), wave.shape, "shape");
        }

        // If the enemies can't be distributed evenly, the first groups are larger. If there are only two groups, the second one is larger.
        List<(int X, int Z)> Groups(params ReadOnlySpan<(int X, int Z, RectangleOrientation Orientation)> groups)
        {
            var cells = new List<(int, int)>();
            for (int i = 0; i < groups.Length; i++)
            {
                int extraCount = groups.Length == 2 ? i * (amount % 2) : i < amount % groups.Length ? 1 : 0;
                cells.AddRange(Group(groups[i].X, groups[i].Z, amount / groups.Length + extraCount, groups[i].Orientation));
            }
            return cells;
        }

        List<(int X, int Z)> Beside(float distance)
        {
            var (x, z) = CellOf(ST.GameplayManager.player.Transform.Forward * distance);
            return Group(x, z, amount, AnyOrientation());
        }

        List<(int X, int Z)> Group(int x, int z, int count, RectangleOrientation orientation) => wave.subShape switch
        {
            WaveSubShape.Circle => GenerateFilledCircle(x, z, count, wave.spacing),
            WaveSubShape.Rectangle => GenerateRectangle(x, z, count, wave.spacing, orientation),
            WaveSubShape.CircleEdge => GenerateCircleEdge(x, z, count, wave.radius),
            _ => throw new ArgumentOutOfRangeException(nameof(wave), wave.subShape, "subShape"),
        };

        static RectangleOrientation AnyOrientation() => Rng.Value > 0.5f ? wide : deep;
    }

    /// <summary>Returns the walkable cell nearest to a position that is relative to the hero.</summary>
    private static (int X, int Z) CellOf(Vector3 fromHero)
    {
        int index = Grid.Nearest(ST.GameplayManager.player.Transform.Position + fromHero)?.Index ?? 0;
        return (index % Grid.Columns, index / Grid.Columns);
    }

    public static List<(int X, int Z)> GenerateRectangle(int centerX, int centerZ, int amount, int spacing, RectangleOrientation orientation)
    {
        int longSide = (int)Math.Ceiling(Math.Sqrt(amount)), shortSide = longSide == 0 ? 0 : (amount + longSide - 1) / longSide;
        var (columns, rows) = orientation == RectangleOrientation.Horizontal ? (longSide, shortSide) : (shortSide, longSide);
        int startX = centerX - columns * spacing / 2, startZ = centerZ - rows * spacing / 2;
        return [.. Enumerable.Range(0, amount).Select(i => (startX + i % columns * spacing, startZ + i / columns * spacing))];
    }

    public static List<(int X, int Z)> GenerateCircleEdge(double centerX, double centerZ, int amount, double radius) =>
        [.. Enumerable.Range(0, amount).Select(i => OnCircle(centerX, centerZ, radius, Math.Tau / amount * i))];

    /// <summary>Returns random cells in a circle. Its area grows with the number of enemies.</summary>
    public static List<(int X, int Z)> GenerateFilledCircle(double centerX, double centerZ, int amount, double spacing)
    {
        double radius = spacing * Math.Sqrt(amount);
        return [.. Enumerable.Range(0, amount).Select(_ => OnCircle(centerX, centerZ, radius * Math.Sqrt(Rng.Value), Math.Tau * Rng.Value))];
    }

    private static (int X, int Z) OnCircle(double x, double z, double radius, double angle)
    {
        // Without this, rounding errors could turn a whole number into the next lower one.
        const double tolerance = 1e-9;
        return ((int)(Math.Cos(angle) * radius + x + tolerance), (int)(Math.Sin(angle) * radius + z + tolerance));
    }

    private void Place((int X, int Z) cell, EnemyType type, bool isBoss, HashSet<GridNode> used)
    {
        if (Rift.activeRiftEnded)
            return;
        var node = Grid.Node(cell.X, cell.Z);
        if (node is not { Walkable: true } || used.Contains(node))
            node = FindUnoccupiedNode(Grid.CellPoint(cell.X, cell.Z), used);
        if (node is null)
        {
            Rift.CountWaveEnemy();
            return;
        }
        used.Add(node);
        var position = node.Position;
        if (isBoss)
        {
            ST.UIManager.ShowWarningUI(ST.Text("danger"), ST.Text("boss_incoming")).Forget();
            this.CallAfterStringTag(() => ShowArrival("BossAppearVfx", position, 3), BossWarningSeconds, Tag);
        }
        else
            ShowArrival("EnemyAppearVfx", position);
        this.CallAfterStringTag(() => Create(type, position), isBoss ? BossAppearSeconds : AppearSeconds, Tag);
    }

    internal static void ShowArrival(string effect, Vector3 position, float size = 1)
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync(effect, position) is not { } created)
            return;
        created.Transform.LocalScale *= size;
        created.Destroy(EffectSeconds);
    }

    private void Create(EnemyType type, Vector3 position)
    {
        if (Rift.activeRiftEnded)
            return;
        Enemy enemy;
        try
        {
            enemy = ST.EnemyManager.InstantiateEnemy(type, position, Quaternion.Identity, ST.WorldManager.world, CalculateEnemyLevelAddition());
        }
        catch (InvalidOperationException e)
        {
            Log.Exception(e, "Failed to spawn enemy during rift");
            Rift.CountWaveEnemy();
            return;
        }
        var rotation = Rotations.Look((ST.GameplayManager.player.Transform.Position - position).Flat().Unit());
        enemy.Transform.Rotation = rotation;
        if (enemy.rb.Alive())
            enemy.rb.Rotation = rotation;
        spawnedEnemies.Add(enemy);
        if (enemy.IsBoss)
            MakeBossOfLevel(enemy);
    }

    private static void MakeBossOfLevel(Enemy boss)
    {
        boss.level = Rift.activeLevel + (Rift.heroicModeOn ? HeroicLevels : 0);
        int highest = ST.SaveManager.playerProgressData.eternalRiftData.GetHighest(Rift.heroicModeOn);
        boss.bossDropReducedToElite = highest >= boss.level;
        if (boss is EnemyBossSwampHound hound)
            hound.SetMaterial(Rift.GetActiveEnvironment());
        if (FullStrengthLevel - boss.level is > 0 and var missingLevels)
            Weaken(boss, missingLevels);
        const float maxHeroicSeconds = 25;
        if (boss is EnemyBoss guardian && Rift.activeLevel > highest)
            guardian.ProlongFirstFight(boss.level < FullStrengthLevel ? 0.03f : 0.06f, Rift.heroicModeOn ? maxHeroicSeconds : float.MaxValue);
    }

    /// <summary>Weakens the bosses of the first levels, because new heroes have neither the strength nor the upgrades to defeat them.</summary>
    private static void Weaken(Enemy boss, int levels)
    {
        boss.stats.AddStat(Stat.Armor, -levels * ArmorLoss);
        // Delay this by two frames. Otherwise the boss would overwrite it with his normal damage.
        boss.CallAfter(
            () => boss.CallAfter(() => boss.stats.SetStat(Stat.AllDamage, boss.stats.GetActualStatCapped(Stat.AllDamage) * (1 - levels * DamageLoss)), 0), 0);
    }

    private static GridNode? FindUnoccupiedNode(Vector3 start, HashSet<GridNode> used)
    {
        const int attempts = 20;
        for (int i = 0; i < attempts; i++)
        {
            if (Grid.Nearest(start) is { } near && !used.Contains(near))
                return near;
            start += new Vector3(Rng.Whole(-1, 1), 0, Rng.Whole(-1, 1));
        }
        var all = Grid.WalkableNodes;
        return all.Where(node => !used.Contains(node)).ToArray() is { Length: > 0 } free ? Rng.Pick(free) : all.FirstOrDefault();
    }
}
