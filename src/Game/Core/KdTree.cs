using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// Not used by the game: finds the component that is closest to a position. Call <see cref="UpdatePositions()"/> when components have moved. Until then, the
/// result may be wrong.
/// </summary>
public class KdTree<T>(bool just2D = false) : IEnumerable<T> where T : Component
{
    private sealed class KdNode(T component)
    {
        internal T component = component;
        internal int level;
        internal KdNode? left;
        internal KdNode? right;

        /// <summary>The node that was added after this one.</summary>
        internal KdNode? next;
        internal KdNode? _oldRef;
    }

    private KdNode? _root;
    private KdNode? _last;
    private int _count;
    private readonly bool _just2D = just2D;
    private float _LastUpdate = -1;
    private KdNode?[] _open = [];

    public int Count => _count;

    public bool IsReadOnly => false;

    /// <summary>Number of nodes that a search visits, as a running average.</summary>
    public float AverageSearchLength { get; private set; }

    /// <summary>Depth at which a search finds its result, as a running average.</summary>
    public float AverageSearchDeep { get; private set; }

    public T this[int index]
    {
        get
        {
            ArgumentOutOfRangeException.ThrowIfNegative(index);
            ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(index, _count);
            var node = _root!;
            while (index-- > 0)
                node = node.next!;
            return node.component;
        }
    }

    public void Add(T item) => Add(new KdNode(item));

    public void AddAll(List<T> items)
    {
        foreach (var item in items)
            Add(item);
    }

    public T? Find(Predicate<T> match)
    {
        foreach (var item in this)
            if (match(item))
                return item;
        return null;
    }

    public KdTree<T> FindAll(Predicate<T> match)
    {
        var found = new KdTree<T>(_just2D);
        foreach (var item in this)
            if (match(item))
                found.Add(item);
        return found;
    }

    public int CountAll(Predicate<T> match) => this.Count(item => match(item));

    public void RemoveAt(int index)
    {
        var nodes = Nodes().ToList();
        nodes.RemoveAt(index);
        Rebuild(nodes);
    }

    public void RemoveAll(Predicate<T> match)
    {
        var nodes = Nodes().ToList();
        nodes.RemoveAll(node => match(node.component));
        Rebuild(nodes);
    }

    public void Clear()
    {
        _root = null;
        _last = null;
        _count = 0;
    }

    /// <summary>Rebuilds the tree from the current positions.</summary>
    public void UpdatePositions()
    {
        foreach (var node in Nodes())
            node._oldRef = node.next;
        var current = _root;
        Clear();
        while (current is not null)
        {
            var following = current._oldRef;
            current._oldRef = null;
            current.next = null;
            Add(current);
            current = following;
        }
    }

    /// <summary>Rebuilds the tree from the current positions, but at most <paramref name="rate"/> times per second.</summary>
    public void UpdatePositions(float rate)
    {
        float now = (float)Time.SinceSceneLoaded;
        // `SinceSceneLoaded` restarts in every scene, so it can be lower than at the last update.
        if (now >= _LastUpdate && now - _LastUpdate < 1 / rate)
            return;
        _LastUpdate = now;
        UpdatePositions();
    }

    public List<T> ToList() => [.. this];

    public IEnumerator<T> GetEnumerator()
    {
        for (var node = _root; node is not null; node = node.next)
            yield return node.component;
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public T? FindClosest(Vector3 position) => Search(position, visited: null);

    /// <summary>Returns the items that a search for the closest one visits, in the same order.</summary>
    public IEnumerable<T> FindClose(Vector3 position)
    {
        var visited = new List<T>();
        Search(position, visited);
        return visited;
    }

    private IEnumerable<KdNode> Nodes()
    {
        for (var node = _root; node is not null; node = node.next)
            yield return node;
    }

    private void Rebuild(List<KdNode> nodes)
    {
        Clear();
        foreach (var node in nodes)
        {
            node.next = null;
            node._oldRef = null;
        }
        foreach (var node in nodes)
            Add(node);
    }

    private void Add(KdNode node)
    {
        _count++;
        node.left = null;
        node.right = null;
        node.level = 0;
        var position = node.component.Transform.Position;
        var parent = Parent(position);
        if (_last is not null)
            _last.next = node;
        _last = node;
        if (parent is null)
        {
            _root = node;
            return;
        }
        node.level = parent.level + 1;
        if (Coordinate(parent.level, position) < Split(parent))
            parent.left = node;
        else
            parent.right = node;
    }

    private KdNode? Parent(Vector3 position)
    {
        KdNode? parent = null;
        for (var node = _root; node is not null;)
        {
            parent = node;
            node = Coordinate(node.level, position) < Split(node) ? node.left : node.right;
        }
        return parent;
    }

    private float Coordinate(int level, Vector3 position) =>
        _just2D ? (level % 2 == 0 ? position.X : position.Z) : position[level % 3];

    private float Split(KdNode node) => Coordinate(node.level, node.component.Transform.Position);

    private float SquaredDistance(Vector3 a, Vector3 b)
    {
        var difference = a - b;
        if (_just2D)
            difference.Y = 0;
        return difference.LengthSquared();
    }

    private T? Search(Vector3 position, List<T>? visited)
    {
        if (_root is null)
            return null;
        if (_open.Length < _count)
            _open = new KdNode?[_count];
        Array.Clear(_open);
        _open[0] = _root;

        int read = 0, write = 1;
        float nearest = float.MaxValue;
        var best = _root;
        while (read < _open.Length && _open[read] is { } node)
        {
            read++;
            visited?.Add(node.component);
            float distance = SquaredDistance(position, node.component.Transform.Position);
            float toSplit = Split(node) - Coordinate(node.level, position);
            var (near, far) = toSplit > 0 ? (node.left, node.right) : (node.right, node.left);
            if (near is not null)
                _open[write++] = near;
            if (far is not null && MathF.Min(distance, nearest) > toSplit * toSplit)
                _open[write++] = far;
            if (distance < nearest)
            {
                nearest = distance;
                best = node;
            }
        }
        AverageSearchLength = (AverageSearchLength * 99 + read) / 100;
        AverageSearchDeep = (AverageSearchDeep * 99 + best.level) / 100;
        return best.component;
    }
}
