using System.Numerics;

namespace Engine;

/// <summary>
/// The bones of a model in their current pose. To attach a weapon to a bone, for example, add a <see cref="Socket"/> to the weapon's object, or use the object
/// that <see cref="SocketOf"/> returns.
/// </summary>
public sealed class Skeleton : Component
{
    /// <summary>Rate per second at which the rest of a turn decreases. Makes the visible body slow down at the end.</summary>
    private const float EaseRate = 16;

    /// <summary>Distance in units above which an object that moves within one physics step has been teleported.</summary>
    private const float MaxStep = 1;

    private readonly List<Socket> sockets = [];
    private readonly List<BoneConstraint> constraints = [];
    private readonly List<(ModelShape Shape, float Weight)> shapes = [];
    private Quaternion[] rotations = [];
    private Vector3[] positions = [];
    private Vector3[] scales = [];
    private ModelData? loaded;

    /// <summary>Name of the model in <c>content/models</c>.</summary>
    [Authored] private string model = "";

    private Vector3 facing;

    /// <summary>Position of the object after the last physics step, and how far it moved in this step.</summary>
    private Vector3 lastPosition, lastStep;
    private int lastStepCount;

    /// <summary>Offset of the visible body in the space of its object.</summary>
    private Vector3 shift;

    /// <summary>Degrees that the visible body still has to turn.</summary>
    private float remainingTurn;

    /// <summary>
    /// Maximum speed in degrees per second at which the visible body turns after its object, or 0 to turn immediately. Actors often turn to their target within a
    /// single frame.
    /// </summary>
    public float TurnSpeed { get; set; }

    /// <summary>
    /// Whether the visible body moves smoothly although its object only moves in physics steps. Otherwise followers, which have no <see cref="Body"/>, would
    /// tremble at most frame rates.
    /// </summary>
    public bool Interpolates { get; set; }

    /// <summary>The model, loaded on first use, or null if there is none.</summary>
    public ModelData? Model
    {
        get
        {
            if (loaded is null && model.Length > 0 && Models.Get(model) is { } found)
                Load(found);
            return loaded;
        }
    }

    /// <summary>Name of the model. Setting it shows another model.</summary>
    [NotAuthored]
    public string ModelKey
    {
        get => model;
        set
        {
            if (model == value)
                return;
            model = value;
            loaded = null;
            _ = Model;
        }
    }

    public BoneTree? Bones => Model?.Bones;

    /// <summary>Starts loading the model in the background, before the first instance needs it.</summary>
    internal void Prepare()
    {
        if (model.Length > 0)
            Models.ReadAhead(model);
    }

    /// <summary>Difference of each bone from its rest pose. Call <see cref="Refresh"/> after changing it.</summary>
    [NotAuthored] public BonePose[] Pose { get; private set; } = [];

    /// <summary>
    /// For each bone, the matrix that moves its vertices from the rest pose to the current pose, in this object's space. For row vectors: the position of a
    /// vertex in the world is <c>position × SkinMatrices[bone] × Transform.WorldMatrix</c>.
    /// </summary>
    [NotAuthored] public Matrix4x4[] SkinMatrices { get; private set; } = [];

    /// <summary>Incremented with each new pose.</summary>
    public int Version { get; private set; }

    private void Load(ModelData data)
    {
        loaded = data;
        int count = data.Bones.Count;
        Pose = new BonePose[count];
        SkinMatrices = new Matrix4x4[count];
        rotations = new Quaternion[count];
        positions = new Vector3[count];
        scales = new Vector3[count];
        shapes.Clear();
        BuildAs(data);
        Array.Fill(Pose, BonePose.Rest);
        Refresh();
    }

    /// <summary>Applies the build of a body to these bones, so that everything worn on them fits the body.</summary>
    public void BuildAs(ModelData body)
    {
        shapes.RemoveAll(static s => s.Shape.IsBuild);
        foreach (var shape in body.Shapes)
            if (shape.IsBuild)
                shapes.Add((shape, 100));
    }

    // A body that has just appeared already has the direction of its object.
    protected override void Activated()
    {
        facing = Vector3.Zero;
        remainingTurn = 0;
    }

    /// <summary>Turns the visible body toward the direction of its object. Takes effect with the next pose.</summary>
    internal void Turn(float seconds)
    {
        if (TurnSpeed <= 0 || seconds == 0)
            return;
        // A body that lies on the ground or rolls over has no direction.
        var forward = Transform.Up.Y > 0.5f ? Transform.Forward.Flat() : Vector3.Zero;
        if (facing != Vector3.Zero && forward != Vector3.Zero)
            remainingTurn = Math.Clamp(remainingTurn + Vectors.SignedAngle(facing, forward), -180, 180);
        facing = forward;
        float eased = remainingTurn * (1 - MathF.Exp(-EaseRate * seconds));
        remainingTurn -= Math.Clamp(eased, -TurnSpeed * seconds, TurnSpeed * seconds);
    }

    /// <summary>Places the visible body between the last two positions of its object. Takes effect with the next pose.</summary>
    internal void Glide()
    {
        if (!Interpolates)
            return;
        var position = Transform.Position;
        if (Physics.StepCount != lastStepCount)
        {
            lastStep = (position - lastPosition) / (Physics.StepCount - lastStepCount);
            lastPosition = position;
            lastStepCount = Physics.StepCount;
        }
        shift = lastStep.Length() < MaxStep ? Transform.InversePoint(position - lastStep * (1 - Physics.StepShare)) : Vector3.Zero;
    }

    /// <summary>Calculates the matrices from the pose and moves the sockets.</summary>
    public void Refresh()
    {
        if (Bones is not { } bones)
            return;
        var rotation = Rotations.Yaw(-remainingTurn);
        for (int i = 0; i < Pose.Length; i++)
        {
            var pose = Pose[i];
            for (int s = 0; s < shapes.Count; s++)
                shapes[s].Shape.ApplyTo(i, ref pose, shapes[s].Weight / 100);
            int parent = bones.Parents[i];
            if (parent < 0)
            {
                positions[i] = shift + Vector3.Transform(bones.Offsets[i] + pose.Offset * bones.Stature, rotation);
                rotations[i] = rotation * pose.Turn;
                scales[i] = pose.Scale;
            }
            else
            {
                positions[i] = positions[parent] + Vector3.Transform((bones.Offsets[i] + pose.Offset * bones.Stature) * scales[parent], rotations[parent]);
                rotations[i] = rotations[parent] * pose.Turn;
                scales[i] = scales[parent] * pose.Scale;
            }
            for (int c = 0; c < constraints.Count; c++)
                if (constraints[c].BoneIndex == i)
                    rotations[i] = constraints[c].GetRotation(this, positions[i], rotations[i]);
            var matrix = Matrix4x4.CreateFromQuaternion(rotations[i]);
            var scale = scales[i];
            (matrix.M11, matrix.M12, matrix.M13) = (matrix.M11 * scale.X, matrix.M12 * scale.X, matrix.M13 * scale.X);
            (matrix.M21, matrix.M22, matrix.M23) = (matrix.M21 * scale.Y, matrix.M22 * scale.Y, matrix.M23 * scale.Y);
            (matrix.M31, matrix.M32, matrix.M33) = (matrix.M31 * scale.Z, matrix.M32 * scale.Z, matrix.M33 * scale.Z);
            matrix.Translation = positions[i] - Vector3.TransformNormal(bones.Pivots[i], matrix);
            SkinMatrices[i] = matrix;
        }
        Version++;
        for (int i = 0; i < sockets.Count; i++)
            Place(sockets[i]);
    }

    public Quaternion RotationOf(int bone) => Transform.Rotation * rotations[bone];

    /// <summary>
    /// Returns an object that follows a bone or a socket of the model, created on first use. If there is none with this name, logs a warning and returns null.
    /// </summary>
    public SceneObject? SocketOf(string name)
    {
        foreach (var other in sockets)
            if (other.Bone == name && other.Alive())
                return other.Object;
        if (FindPlace(name) is null)
        {
            Log.Warning($"{Name}: The model {model} has no bone or socket \"{name}\".{Nearest.Hint(name, Bones?.Names ?? [])}");
            return null;
        }
        var child = SceneObject.Create(name, Transform);
        var socket = child.Add<Socket>();
        socket.Bone = name;
        Bind(socket);
        return child;
    }

    internal void Bind(Socket socket)
    {
        if (!sockets.Contains(socket))
            sockets.Add(socket);
        Place(socket);
    }

    internal void Unbind(Socket socket) => sockets.Remove(socket);

    private (int Bone, Vector3 At, Quaternion Rotation)? FindPlace(string name)
    {
        if (Model is not { } data)
            return null;
        if (data.Sockets.TryGetValue(name, out var socket))
            return socket;
        return data.Bones.IndexOf(name) is >= 0 and var bone ? (bone, data.Bones.Pivots[bone], Quaternion.Identity) : null;
    }

    private void Place(Socket socket)
    {
        if (!ReferenceEquals(socket.Found, loaded) && FindPlace(socket.Bone) is { } place)
        {
            socket.Found = loaded;
            socket.Place = place;
        }
        if (socket.Found is null)
            return;
        var (bone, at, rotation) = socket.Place;
        socket.Transform.LocalPosition = Vector3.Transform(at, SkinMatrices[bone]);
        socket.Transform.LocalRotation = rotations[bone] * rotation;
        socket.Transform.LocalScale = scales[bone];
    }

    internal void Bind(BoneConstraint constraint)
    {
        if (!constraints.Contains(constraint))
            constraints.Add(constraint);
    }

    internal void Unbind(BoneConstraint constraint) => constraints.Remove(constraint);

    /// <summary>Returns the weight (0 to 100) of a blend shape, either of this model or of something worn on its bones.</summary>
    public float GetShape(ModelShape shape)
    {
        foreach (var (other, weight) in shapes)
            if (other == shape)
                return weight;
        return 0;
    }

    /// <summary>Sets the weight (0 to 100) of a blend shape. Takes effect with the next pose.</summary>
    public void SetShape(ModelShape shape, float weight)
    {
        int index = shapes.FindIndex(s => s.Shape == shape);
        if (index >= 0)
            shapes.RemoveAt(index);
        if (weight != 0)
            shapes.Add((shape, weight));
    }
}
