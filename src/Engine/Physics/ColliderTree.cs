using System.Numerics;

namespace Engine;

internal static class BoxMath
{
    /// <summary>Returns whether a ray of limited length hits an axis-aligned box.</summary>
    /// <param name="inverse">1 / direction of the ray.</param>
    public static bool RayMeets(Vector3 min, Vector3 max, Vector3 origin, Vector3 inverse, float length)
    {
        float enter = 0, leave = length;
        for (int i = 0; i < 3; i++)
        {
            if (float.IsInfinity(inverse[i]))
            {
                if (origin[i] < min[i] || origin[i] > max[i])
                    return false;
                continue;
            }
            float one = (min[i] - origin[i]) * inverse[i], two = (max[i] - origin[i]) * inverse[i];
            enter = MathF.Max(enter, MathF.Min(one, two));
            leave = MathF.Min(leave, MathF.Max(one, two));
        }
        return enter <= leave;
    }
}

internal interface ITreeVisitor
{
    void Visit(Collider collider);
}

internal interface IRayVisitor
{
    /// <summary>Checks a collider whose box the ray hits. Returns the distance beyond which other colliders no longer matter.</summary>
    float Visit(Collider collider, float length);
}

/// <summary>
/// All active colliders in a bounding volume hierarchy. The boxes of the leaves are slightly larger than the colliders, so small movements don't change the
/// tree.
/// </summary>
internal sealed class ColliderTree
{
    private const int None = -1;
    private const float Margin = 0.1f;
    private Node[] nodes = new Node[1024];
    private int root = None, free = None, used;

    private struct Node
    {
        public Vector3 Min, Max;
        public Collider? Item;
        public int Parent, Left, Right, Height;
    }

    public int Add(Collider item, Vector3 min, Vector3 max)
    {
        int leaf = Take();
        nodes[leaf].Item = item;
        nodes[leaf].Min = min - new Vector3(Margin);
        nodes[leaf].Max = max + new Vector3(Margin);
        Insert(leaf);
        return leaf;
    }

    public void Remove(int leaf)
    {
        Detach(leaf);
        Give(leaf);
    }

    public void Move(int leaf, Vector3 min, Vector3 max)
    {
        ref var node = ref nodes[leaf];
        if (Holds(node, min, max) && (node.Max - node.Min - (max - min)).LengthSquared() < 1)
            return;
        Detach(leaf);
        nodes[leaf].Min = min - new Vector3(Margin);
        nodes[leaf].Max = max + new Vector3(Margin);
        Insert(leaf);
    }

    public void Overlap<T>(Vector3 min, Vector3 max, ref T visitor) where T : struct, ITreeVisitor, allows ref struct
    {
        if (root == None)
            return;
        Span<int> open = stackalloc int[128];
        int count = 1;
        open[0] = root;
        while (count > 0)
        {
            ref var node = ref nodes[open[--count]];
            if (node.Min.X > max.X || node.Min.Y > max.Y || node.Min.Z > max.Z || node.Max.X < min.X || node.Max.Y < min.Y || node.Max.Z < min.Z)
                continue;
            if (node.Item is { } item)
                visitor.Visit(item);
            else
            {
                open[count++] = node.Right;
                open[count++] = node.Left;
            }
        }
    }

    /// <summary>Visits colliders whose boxes may be hit by a ray, or by a sphere with the given radius that moves along it. Roughly nearest first.</summary>
    public void Ray<T>(Vector3 origin, Vector3 direction, float radius, float length, ref T visitor) where T : struct, IRayVisitor, allows ref struct
    {
        if (root == None)
            return;
        var inverse = Vector3.One / direction;
        var grow = new Vector3(radius);
        Span<int> open = stackalloc int[128];
        int count = 1;
        open[0] = root;
        while (count > 0)
        {
            ref var node = ref nodes[open[--count]];
            if (!BoxMath.RayMeets(node.Min - grow, node.Max + grow, origin, inverse, length))
                continue;
            if (node.Item is { } item)
            {
                length = visitor.Visit(item, length);
                continue;
            }
            ref var left = ref nodes[node.Left];
            ref var right = ref nodes[node.Right];
            bool leftFirst = Vector3.Dot(left.Min + left.Max - right.Min - right.Max, direction) <= 0;
            open[count++] = leftFirst ? node.Right : node.Left;
            open[count++] = leftFirst ? node.Left : node.Right;
        }
    }

    private static bool Holds(in Node node, Vector3 min, Vector3 max) =>
        Vector3.Min(node.Min, min) == node.Min && Vector3.Max(node.Max, max) == node.Max;

    private static float SurfaceArea(Vector3 min, Vector3 max)
    {
        var size = max - min;
        return size.X * size.Y + size.Y * size.Z + size.Z * size.X;
    }

    private int Take()
    {
        int index = free;
        if (index != None)
            free = nodes[index].Parent;
        else
        {
            if (used == nodes.Length)
                Array.Resize(ref nodes, used * 2);
            index = used++;
        }
        nodes[index] = new() { Parent = None, Left = None, Right = None };
        return index;
    }

    private void Give(int index)
    {
        nodes[index] = new() { Parent = free };
        free = index;
    }

    private void Insert(int leaf)
    {
        if (root == None)
        {
            root = leaf;
            nodes[leaf].Parent = None;
            return;
        }
        Vector3 min = nodes[leaf].Min, max = nodes[leaf].Max;
        int sibling = root;
        while (nodes[sibling].Item is null)
        {
            ref var node = ref nodes[sibling];
            float ownArea = SurfaceArea(node.Min, node.Max), joinedArea = SurfaceArea(Vector3.Min(node.Min, min), Vector3.Max(node.Max, max));
            float siblingCost = 2 * joinedArea, inheritedCost = 2 * (joinedArea - ownArea);
            float left = Cost(node.Left) + inheritedCost, right = Cost(node.Right) + inheritedCost;
            if (siblingCost < left && siblingCost < right)
                break;
            sibling = left < right ? node.Left : node.Right;
        }
        int oldParent = nodes[sibling].Parent, parent = Take();
        nodes[parent].Parent = oldParent;
        nodes[parent].Left = sibling;
        nodes[parent].Right = leaf;
        nodes[sibling].Parent = parent;
        nodes[leaf].Parent = parent;
        if (oldParent == None)
            root = parent;
        else if (nodes[oldParent].Left == sibling)
            nodes[oldParent].Left = parent;
        else
            nodes[oldParent].Right = parent;
        FitAncestors(parent);

        float Cost(int child)
        {
            ref var node = ref nodes[child];
            float joinedArea = SurfaceArea(Vector3.Min(node.Min, min), Vector3.Max(node.Max, max));
            return node.Item is null ? joinedArea - SurfaceArea(node.Min, node.Max) : joinedArea;
        }
    }

    private void Detach(int leaf)
    {
        if (leaf == root)
        {
            root = None;
            return;
        }
        int parent = nodes[leaf].Parent, grandparent = nodes[parent].Parent;
        int sibling = nodes[parent].Left == leaf ? nodes[parent].Right : nodes[parent].Left;
        nodes[sibling].Parent = grandparent;
        if (grandparent == None)
            root = sibling;
        else
        {
            if (nodes[grandparent].Left == parent)
                nodes[grandparent].Left = sibling;
            else
                nodes[grandparent].Right = sibling;
            FitAncestors(grandparent);
        }
        Give(parent);
    }

    private void FitAncestors(int index)
    {
        while (index != None)
        {
            index = Balance(index);
            Fit(index);
            index = nodes[index].Parent;
        }
    }

    private void Fit(int index)
    {
        ref var node = ref nodes[index];
        ref var left = ref nodes[node.Left];
        ref var right = ref nodes[node.Right];
        node.Min = Vector3.Min(left.Min, right.Min);
        node.Max = Vector3.Max(left.Max, right.Max);
        node.Height = 1 + Math.Max(left.Height, right.Height);
    }

    /// <summary>Rotates the tree if one side of a node is at least two levels deeper than the other. Returns the node that is now at the top.</summary>
    private int Balance(int top)
    {
        ref var node = ref nodes[top];
        int heightDifference = nodes[node.Right].Height - nodes[node.Left].Height;
        if (heightDifference is >= -1 and <= 1)
            return top;
        bool toRight = heightDifference > 1;
        int child = toRight ? node.Right : node.Left;
        int one = nodes[child].Left, two = nodes[child].Right;
        nodes[child].Parent = node.Parent;
        if (node.Parent == None)
            root = child;
        else if (nodes[node.Parent].Left == top)
            nodes[node.Parent].Left = child;
        else
            nodes[node.Parent].Right = child;
        node.Parent = child;
        (int deepChild, int flatChild) = nodes[one].Height > nodes[two].Height ? (one, two) : (two, one);
        nodes[child].Left = top;
        nodes[child].Right = deepChild;
        if (toRight)
            node.Right = flatChild;
        else
            node.Left = flatChild;
        nodes[flatChild].Parent = top;
        Fit(top);
        return child;
    }
}
