using System.Numerics;

namespace Engine;

/// <summary>Place, turn and size of an object, and its spot in the tree. Left-handed: x right, y up, z forward.</summary>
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

    /// <summary>Colliders and body of this object; null for most.</summary>
    internal Followers? Followers;

    /// <summary>Wants to be woken when this object moves.</summary>
    internal Renderer? Resting;

    public Transform? Parent { get; private set; }

    public int ChildCount => ChildList.Count;

    public IReadOnlyList<Transform> Children => ChildList;

    /// <summary>Counts up whenever the world pose may have changed: compare it to know whether to look again.</summary>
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

    /// <summary>The size in the world: the product of all scales up to the top.</summary>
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

    /// <summary>Local to world, for row vectors as System.Numerics has them.</summary>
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

    /// <summary>A point of this object's space in the world.</summary>
    public Vector3 Point(Vector3 local)
    {
        Refresh();
        return position + Vector3.Transform(local * scale, rotation);
    }

    /// <summary>A point of the world in this object's space.</summary>
    public Vector3 InversePoint(Vector3 world)
    {
        Refresh();
        var turned = Vector3.Transform(world - position, Quaternion.Conjugate(rotation));
        return new(Divide(turned.X, scale.X), Divide(turned.Y, scale.Y), Divide(turned.Z, scale.Z));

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

    /// <summary>Hangs the object below another (or at the top), keeping its world pose or its local one.</summary>
    public void SetParent(Transform? parent, bool keepWorldPose = true)
    {
        if (ReferenceEquals(parent, Parent) || IsDestroyed)
            return;
        for (var t = parent; t is not null; t = t.Parent)
            if (ReferenceEquals(t, this))
                throw new InvalidOperationException($"{Name} cannot hang below itself.");
        var (worldPosition, worldRotation, worldScale) = (Position, Rotation, Scale);
        Detach();
        Parent = parent;
        if (parent is not null)
            parent.ChildList.Add(this);
        else if (Object.IsLive)
            Scene.AddRoot(Object);
        Rehung();
        Touch();
        if (keepWorldPose)
        {
            var parentScale = parent?.Scale ?? Vector3.One;
            LocalScale = new(Ratio(worldScale.X, parentScale.X), Ratio(worldScale.Y, parentScale.Y), Ratio(worldScale.Z, parentScale.Z));
            Rotation = worldRotation;
            Position = worldPosition;
        }
        if (Object.IsLive && parent is { Object.IsLive: false })
            throw new InvalidOperationException($"{Name} is live and cannot hang below the template {parent.Name}.");
        if (!Object.IsLive && parent is { Object.IsLive: true })
            return; // The caller makes the whole tree live at once.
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

    /// <summary>Place among the siblings; too large means last.</summary>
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

    /// <summary>Says that the world pose of this object and all below it must be found anew.</summary>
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

    /// <summary>What counts below a parent; a rectangle may be shown smaller than its own scale says.</summary>
    private protected virtual Vector3 ShownScale => localScale;

    /// <summary>Called when the parent is another one, before the pose is found anew.</summary>
    protected virtual void Rehung() { }

    /// <summary>Called when a child came, went or changed its place.</summary>
    protected internal virtual void ChildrenChanged() { }

    protected virtual void ParentChanged() => Parent?.ChildrenChanged();

    private void Refresh()
    {
        if (!dirty)
            return;
        var local = LocalPosition;
        if (Parent is null)
            (position, rotation, scale) = (local, localRotation, localScale);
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
