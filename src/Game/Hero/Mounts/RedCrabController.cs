using System.Numerics;

namespace Game;

/// <summary>Special ability of the mount Red Crab at its highest rank: a jet of water that curves to the hero's target and damages it.</summary>
public class RedCrabController : Component
{
    private const int segmentCount = 20;
    private const float curveHeight = 2.5f;
    private const float damageTickInterval = 0.5f;
    private const float DamageFactor = 18;
    private const string DamageSource = "Jet Stream$$IconFrom++Mount_RedCrab";

    public MountController mountController = null!;

    /// <summary>The jet. It starts at the position of this object, and the lines on child objects follow the same path.</summary>
    public LineRenderer lineRenderer = null!;

    /// <summary>The splash on the target.</summary>
    public ParticleSystem endParticles = null!;

    [NotAuthored] public QVActor? target;
    [NotAuthored] public bool isActive;
    [NotAuthored] public bool initializedPositions;
    [NotAuthored] public bool isJetStreamEnabled;
    [NotAuthored] public float damageTickTimer;

    private static PlayerMountData Record => ST.SaveManager.playerProgressData.mountData;

    protected override void Created()
    {
        foreach (var line in lineRenderer.Object.GetAllInChildren<LineRenderer>())
            line.Points = lineRenderer.Points;
        lineRenderer.Object.Active = false;
    }

    protected override void FirstFrame()
    {
        if (mountController.isDummy)
        {
            this.Remove();
            return;
        }
        CheckUnlock();
        Record.OnMountRankUp += CheckUnlock;
    }

    private void CheckUnlock() => isJetStreamEnabled = Record.GetMountData(MountType.RedCrab)?.rank.Value > ItemRank.Celestial3;

    protected override void Frame()
    {
        var player = ST.GameplayManager.player;
        if (!isJetStreamEnabled || player.playerReviving || !player.CanDealDamage)
        {
            Stop();
            return;
        }
        var targets = player.targeter.activeTargets;
        if (!isActive)
            Attach(targets.FirstOrDefault());
        else if (!target.Alive() || !targets.Contains(target))
        {
            Stop();
            return;
        }
        if (!isActive)
            return;
        var end = target!.centerTransform.Position;
        DrawTo(end);
        endParticles.Transform.Position = end;
        damageTickTimer += Time.Step;
        if (damageTickTimer < damageTickInterval)
            return;
        damageTickTimer = 0;
        player.DealDamage(target, DamageFactor * player.GetDamage(), damageSource: DamageSource);
    }

    private void Attach(QVActor? next)
    {
        if (!next.Alive())
            return;
        ST.AudioManager.PlaySound("JetStream");
        target = next;
        isActive = true;
        lineRenderer.SetPoints(new Vector3[segmentCount + 1]);
        lineRenderer.Object.Active = true;
    }

    private void Stop()
    {
        if (!isActive)
            return;
        target = null;
        isActive = initializedPositions = false;
        damageTickTimer = 0;
        lineRenderer.SetPoints();
        lineRenderer.Object.Active = false;
    }

    /// <summary>Draws the jet, which leaves the crab straight ahead and then curves to the target. Its middle follows more slowly than its ends.</summary>
    private void DrawTo(Vector3 end)
    {
        var start = lineRenderer.Transform.Position;
        var forward = Transform.Forward;
        float length = Vector3.Distance(start, end);
        var direction = length > 1e-5f ? (end - start) / length : Vector3.Zero;
        var points = lineRenderer.Points;
        for (int i = 0; i <= segmentCount; i++)
        {
            float progress = (float)i / segmentCount;
            var ideal = start + length * progress * Vector3.Lerp(forward * 1.5f, direction, progress)
                + MathF.Sin(progress * MathF.PI) * curveHeight * Vector3.UnitY;
            if (initializedPositions && i is > 0 and < segmentCount)
            {
                float nearest = MathF.Min(Vector3.Distance(ideal, start), Vector3.Distance(ideal, end));
                float closeness = length > 0 ? Math.Clamp(1 - nearest / (length / 2), 0, 1) : 1;
                ideal = Vector3.Lerp(points[i], ideal, Math.Clamp((closeness * closeness * 80 + 20) * Time.Step, 0, 1));
            }
            points[i] = ideal;
        }
        initializedPositions = true;
    }
}
