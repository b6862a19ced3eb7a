using System.Numerics;

namespace Engine;

/// <summary>Position, rotation and scale of an object, and its place in the scene tree. The axes are left-handed: x points right, y up and z forward.</summary>
public class Transform : Component
{
    internal readonly List<Transform> ChildList = [];
    [Authored] private Vector3 localPosition;
    [Authored] private Quaternion localRotation = Quaternion.Identity;
    [Authored] private Vector3 localScale = Vector3.One;
    private Vector3 position;
    private Quaternion rotation = Quaternion.Identity;
    private Vector3 scale = Vector3.One;
    private bool dirty = true;

    /// <summary>Colliders and physics body of the object, or null if it has none.</summary>
    internal Followers? Followers;

    /// <summary>The object's renderer while it isn't updated every frame, or null. Wake it when the object moves.</summary>
    internal Renderer? Resting;

    public Transform? Parent { get; private set; }

    public int ChildCount => ChildList.Count;

    public IReadOnlyList<Transform> Children => ChildList;

    /// <summary>
    /// Increases whenever the position, rotation or scale in the world may have changed. Compare it to find out whether cached values are outdated.
    /// </summary>
    public int Version { get; private set; }

    public virtual Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            localPosition = value;
            Touch();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            localRotation = value;
            Touch();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            localScale = value;
            Touch();
        }
    }

    public Vector3 Position
    {
        get
        {
            Refresh();
            return position;
        }
        set => LocalPosition = Parent is null ? value : Parent.InversePoint(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Refresh();
            return rotation;
        }
        set => LocalRotation = Parent is null ? value : Quaternion.Conjugate(Parent.Rotation) * value;
    }

    /// <summary>Scale in the world: the product of the object's scale and those of all its parents.</summary>
    public Vector3 Scale
    {
        get
        {
            Refresh();
            return scale;
        }
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Rotations.Look(value);
    }

    /// <summary>Pitch, yaw and roll in degrees.</summary>
    public Vector3 EulerAngles
    {
        get => Rotations.ToEuler(Rotation);
        set => Rotation = Rotations.FromEuler(value);
    }

    public Vector3 LocalEulerAngles
    {
        get => Rotations.ToEuler(LocalRotation);
        set => LocalRotation = Rotations.FromEuler(value);
    }

    /// <summary>Converts local to world coordinates. For row vectors, as in System.Numerics.</summary>
    public Matrix4x4 WorldMatrix
    {
        get
        {
            Refresh();
            return Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(position);
        }
    }

    public void SetPose(Vector3 worldPosition, Quaternion worldRotation)
    {
        Position = worldPosition;
        Rotation = worldRotation;
    }

    /// <summary>Converts a point from local to world coordinates.</summary>
    public Vector3 Point(Vector3 local)
    {
        Refresh();
        return position + Vector3.Transform(local * scale, rotation);
    }

    /// <summary>Converts a point from world to local coordinates.</summary>
    public Vector3 InversePoint(Vector3 world)
    {
        Refresh();
        var rotated = Vector3.Transform(world - position, Quaternion.Conjugate(rotation));
        return new(Divide(rotated.X, scale.X), Divide(rotated.Y, scale.Y), Divide(rotated.Z, scale.Z));

        static float Divide(float value, float by) => by == 0 ? 0 : value / by;
    }

    public Vector3 Direction(Vector3 local) => Vector3.Transform(local, Rotation);

    public Vector3 InverseDirection(Vector3 world) => Vector3.Transform(world, Quaternion.Conjugate(Rotation));

    public void LookAt(Vector3 point)
    {
        var direction = point - Position;
        if (direction.LengthSquared() > 1e-10f)
            Rotation = Rotations.Look(direction);
    }

    /// <summary>
    /// Moves the object to another parent, or to the top level if the parent is null.
    /// Keeps its position, rotation and scale either in the world or relative to the parent.
    /// </summary>
    public void SetParent(Transform? parent, bool keepWorldPose = true)
    {
        if (ReferenceEquals(parent, Parent) || IsDestroyed)
            return;
        for (var t = parent; t is not null; t = t.Parent)
            if (ReferenceEquals(t, this))
                throw new InvalidOperationException($"{Name} can't be moved into itself or one of its descendants.");
        var (worldPosition, worldRotation, worldScale) = (Position, Rotation, Scale);
        Detach();
        Parent = parent;
        if (parent is not null)
            parent.ChildList.Add(this);
        else if (Object.IsLive)
            Scene.AddRoot(Object);
        Reparented();
        Touch();
        if (keepWorldPose)
        {
            var parentScale = parent?.Scale ?? Vector3.One;
            LocalScale = new(Ratio(worldScale.X, parentScale.X), Ratio(worldScale.Y, parentScale.Y), Ratio(worldScale.Z, parentScale.Z));
            Rotation = worldRotation;
            Position = worldPosition;
        }
        if (Object.IsLive && parent is { Object.IsLive: false })
            throw new InvalidOperationException($"{Name} is in the scene and can't be moved into the template {parent.Name}.");
        if (!Object.IsLive && parent is { Object.IsLive: true })
            return; // The caller then makes the whole tree live.
        Object.RefreshActivity();
        ParentChanged();

        static float Ratio(float value, float by) => by == 0 ? value : value / by;
    }

    public Transform Child(int index) => ChildList[index];

    public bool IsChildOf(Transform other)
    {
        for (var t = this; t is not null; t = t.Parent)
            if (ReferenceEquals(t, other))
                return true;
        return false;
    }

    /// <summary>Index among the siblings. Values outside the valid range are clamped.</summary>
    public int SiblingIndex
    {
        get => Parent?.ChildList.IndexOf(this) ?? Scene.RootList.IndexOf(Object);
        set
        {
            if (Parent is null)
            {
                if (Scene.RootList.Remove(Object))
                    Scene.RootList.Insert(Math.Clamp(value, 0, Scene.RootList.Count), Object);
                return;
            }
            Parent.ChildList.Remove(this);
            Parent.ChildList.Insert(Math.Clamp(value, 0, Parent.ChildList.Count), this);
            Parent.ChildrenChanged();
        }
    }

    public void SetAsFirstSibling() => SiblingIndex = 0;

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    internal void Detach()
    {
        if (Parent is not null)
        {
            Parent.ChildList.Remove(this);
            Parent.ChildrenChanged();
            Parent = null;
        }
        else
            Scene.RootList.Remove(Object);
    }

    /// <summary>Marks the position, rotation and scale in the world as outdated, for this object and all its descendants.</summary>
    protected void Touch()
    {
        if (dirty)
            return;
        dirty = true;
        Version++;
        Followers?.Moved();
        Resting?.WakeUp();
        foreach (var child in ChildList)
            child.Touch();
    }

    /// <summary>Local scale that is applied when the object has a parent. A <see cref="RectTransform"/> can also be scaled to fit its parent.</summary>
    private protected virtual Vector3 ShownScale => localScale;

    /// <summary>Called when the parent has changed, before the position in the world is recalculated.</summary>
    protected virtual void Reparented() { }

    /// <summary>Called when a child has been added, removed or moved to another index.</summary>
    protected internal virtual void ChildrenChanged() { }

    protected virtual void ParentChanged() => Parent?.ChildrenChanged();

    private void Refresh()
    {
        if (!dirty)
            return;
        var local = LocalPosition;
        if (Parent is null)
        {
            position = local;
            rotation = localRotation;
            scale = localScale;
        }
        else
        {
            Parent.Refresh();
            position = Parent.position + Vector3.Transform(local * Parent.scale, Parent.rotation);
            rotation = Parent.rotation * localRotation;
            scale = Parent.scale * ShownScale;
        }
        dirty = false;
    }
}
