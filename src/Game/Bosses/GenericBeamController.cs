using System.Numerics;

namespace Game;

/// <summary>A beam between two points. Raises an event when an actor of a certain team touches it. The owner deals the damage.</summary>
public class GenericBeamController : Component
{
    private const float EffectShare = 0.3f;
    private const float TouchShare = 0.25f;

    public LineRenderer? lineRenderer;

    /// <summary>Inner lines of the beam. Each is brighter and narrower than the one before.</summary>
    public List<LineRenderer> innerLines = [];

    public ParticleSystem? startVFX;
    public ParticleSystem? endVFX;

    /// <summary>Trigger that covers the beam. Its z axis points along the beam.</summary>
    public CapsuleCollider collision = null!;

    [NotAuthored] public Transform? startPoint;
    [NotAuthored] public Transform? endPoint;

    /// <summary>Team whose actors raise <see cref="OnBeamHit"/>.</summary>
    [NotAuthored] public CharacterTeam targetTeam;

    [NotAuthored] public bool beamActive;
    [NotAuthored] public float beamWidth;
    [NotAuthored] public Vector3 vfxStartScale;

    public Event<QVActor> OnBeamHit = new();

    protected override void Created() => vfxStartScale = startVFX.OrNull()?.Transform.LocalScale ?? Vector3.One;

    public void Setup(Transform start, Transform end, CharacterTeam team)
    {
        startPoint = start;
        endPoint = end;
        targetTeam = team;
    }

    public void SetBeamWidth(float width)
    {
        beamWidth = width;
        if (!lineRenderer.Alive())
            return;
        lineRenderer.Width = width;
        for (int i = 0; i < innerLines.Count; i++)
            innerLines[i].Width = width * (innerLines.Count - i) / (innerLines.Count + 1);
        if (!startVFX.Alive())
            return;
        startVFX.Transform.LocalScale = vfxStartScale * (width * EffectShare);
        if (endVFX.Alive())
            endVFX.Transform.LocalScale = vfxStartScale * (width * EffectShare);
    }

    public void ActivateBeam()
    {
        if (!startPoint.Alive() || !endPoint.Alive())
        {
            Log.Warning("Start or End point not assigned.");
            return;
        }
        beamActive = true;
        UpdatePositions(startPoint.Position, endPoint.Position);
        if (lineRenderer.Alive())
            lineRenderer.Enabled = true;
        foreach (var line in innerLines)
            line.Enabled = true;
        startVFX.OrNull()?.Play();
        endVFX.OrNull()?.Play();
        collision.Enabled = true;
    }

    /// <summary>Not used by the game.</summary>
    public void DeactivateBeam()
    {
        beamActive = false;
        if (lineRenderer.Alive())
            lineRenderer.Enabled = false;
        foreach (var line in innerLines)
            line.Enabled = false;
        startVFX.OrNull()?.StopEmitting();
        endVFX.OrNull()?.StopEmitting();
        collision.Enabled = false;
    }

    protected override void Frame()
    {
        if (beamActive && startPoint.Alive() && endPoint.Alive())
            UpdatePositions(startPoint.Position, endPoint.Position);
    }

    protected override void TriggerEntered(Collider other)
    {
        if (other.Get<QVActor>() is { } actor && actor.team == targetTeam)
            OnBeamHit.Raise(actor);
    }

    private void UpdatePositions(Vector3 start, Vector3 end)
    {
        // Move the collider first, because the effects may be its children.
        var direction = end - start;
        collision.Transform.SetPose((start + end) / 2, direction == Vector3.Zero ? Quaternion.Identity : Rotations.Look(direction));
        collision.Height = direction.Length();
        collision.Radius = beamWidth * TouchShare;
        lineRenderer.OrNull()?.SetPoints(start, end);
        foreach (var line in innerLines)
            line.SetPoints(start, end);
        if (startVFX.Alive())
            startVFX.Transform.Position = start;
        if (endVFX.Alive())
            endVFX.Transform.Position = end;
    }
}
