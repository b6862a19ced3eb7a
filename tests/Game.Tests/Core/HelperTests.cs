using System.Numerics;

namespace Game.Tests;

public class HelperTests
{
    [Fact]
    public void Spiral_visits_cells_ring_by_ring()
    {
        Vector2[] cells = [new(0, 0), new(0, -1), new(1, -1), new(1, 0), new(1, 1), new(0, 1), new(-1, 1), new(-1, 0), new(-1, -1), new(-1, -2)];
        Assert.Equal(cells, Enumerable.Range(-1, 10).Select(MathUtil.SpiralPos));
        // Two full rings visit every cell of a 5 × 5 grid exactly once.
        Assert.Equal(25, Enumerable.Range(-1, 25).Select(MathUtil.SpiralPos).Distinct().Count(c => MathF.Abs(c.X) <= 2 && MathF.Abs(c.Y) <= 2));
    }

    [Fact]
    public void Object_that_flies_to_a_moving_target_reaches_it()
    {
        GameLoop.Reset();
        var hero = SceneObject.Create("Hero").Transform;
        var loot = SceneObject.Create("Loot").Transform;
        (loot.Position, hero.Rotation) = (new(10, 0, 0), Rotations.FromEuler(0, 90, 0));
        loot.DOMoveInTargetLocalSpace(hero, new(0, 1, 0), 0.5f);
        GameLoop.Step(0.25);
        hero.Position = new(3, 0, 7);
        GameLoop.Step(0.3);
        Assert.Equal(new Vector3(3, 1, 7), loot.Position);
    }

    [Fact]
    public void Particle_density_is_saved_and_its_change_raises_one_event()
    {
        GameLoop.Reset();
        int before = ST.CurrentParticleDensity, other = before == 2 ? 3 : 2;
        List<int> reported = [];
        ST.OnParticleSettingChange += reported.Add;
        ST.ChangeParticleDensity(other);
        ST.ChangeParticleDensity(other);
        ST.OnParticleSettingChange -= reported.Add;
        Assert.Equal([other], reported);
        Assert.Equal(other, Preferences.GetInt("CurrentParticleDensity", 4));
        ST.ChangeParticleDensity(before);
    }
}
