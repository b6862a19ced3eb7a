using System.Numerics;

namespace Game.Tests;

public class KdTreeTests
{
    private static Transform CreateItem(Vector3 position)
    {
        var transform = SceneObject.Create("Item").Transform;
        transform.Position = position;
        return transform;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nearest_item_is_found_even_after_all_items_have_moved(bool ignoreHeight)
    {
        Rng.Seed(7);
        var tree = new KdTree<Transform>(ignoreHeight);
        tree.AddAll([.. Enumerable.Range(0, 200).Select(_ => CreateItem(Rng.InSphere() * 50))]);
        for (int i = 0; i < 200; i++)
        {
            if (i == 100)
            {
                foreach (var item in tree)
                    item.Position = Rng.InSphere() * 50;
                tree.UpdatePositions();
            }
            var point = Rng.InSphere() * 60;
            Assert.Same(tree.MinBy(item => DistanceSquared(item.Position, point)), tree.FindClosest(point));
        }
        Assert.True(tree.AverageSearchLength < 200);

        float DistanceSquared(Vector3 a, Vector3 b) => ((a - b) * (ignoreHeight ? new Vector3(1, 0, 1) : Vector3.One)).LengthSquared();
    }

    [Fact]
    public void Items_stay_in_the_order_in_which_they_were_added()
    {
        var tree = new KdTree<Transform>();
        Assert.Null(tree.FindClosest(Vector3.Zero));
        var items = Enumerable.Range(0, 6).Select(i => CreateItem(new(10 - i, i, 0))).ToList();
        tree.AddAll(items);
        tree.RemoveAt(0);
        tree.RemoveAll(item => item == items[3]);

        Assert.Equal([items[1], items[2], items[4], items[5]], tree);
        Assert.Same(items[4], tree[2]);
        Assert.Same(items[1], tree.FindClosest(items[0].Position));
        Assert.Equal([items[4], items[5]], tree.FindAll(item => item.Position.Y > 3));
        Assert.Throws<ArgumentOutOfRangeException>(() => tree[4]);
    }
}
