using System.Numerics;

namespace Game;

/// <summary>A tree that the hero can fell.</summary>
public sealed class LoggingNode : ProfessionInteractable
{
    private const double GrowSeconds = 0.5, ShrinkSeconds = 0.4;

    [NotAuthored] public Quaternion originalRotation;
    [NotAuthored] public LoggingNodeReferences? loggingNodeContent;

    public override void Spawned()
    {
        base.Spawned();
        loggingNodeContent = PlaceDesign()?.Get<LoggingNodeReferences>();
        if (loggingNodeContent is not { Transform: var tree } design)
            return;
        RotateRandomly(tree);
        originalRotation = tree.Rotation;
        tree.TweenScale(tree.LocalScale, GrowSeconds).From(0.1f).OnEnd(() => design.hitVfx.Play());
    }

    public override void OnHit()
    {
        if (loggingNodeContent is not { Transform: var tree } design)
            return;
        design.hitVfx.Play();
        Tweens.Stop(tree);
        tree.Rotation = originalRotation;
        tree.TweenShakeRotation(new(7), 0.4, 10, 90, fadesOut: false).OnEnd(() => tree.Rotation = originalRotation);
    }

    public override void Used()
    {
        base.Used();
        ST.AudioManager.PlaySound("TreeFall");
        if (loggingNodeContent is not { } design)
            return;
        design.hitVfx.Play();
        design.destroyOnBreak.Destroy();
        design.glowVfx.OrNull()?.Destroy();
        var tree = design.addColliderPart;
        var trunk = tree.Add<CapsuleCollider>();
        trunk.Radius = 0.3f;
        trunk.Height = 4;
        trunk.Center = new(0, 2.1f, 0);
        trunk.NeverMeets = LayerMask.Of(Layer.Player, Layer.Enemy);
        var body = tree.Add<Body>();
        body.Drag = 0.5f;
        body.AngularDrag = 0.5f;
        body.Interpolates = true;
        body.AddImpulse(Vector3.Normalize(Vector3.UnitY + Rng.OnSphere()) * 2);
        // Shrink the tree first, so that it doesn't vanish abruptly when its node is destroyed.
        tree.Transform.TweenScale(0, ShrinkSeconds).Delay(RemovalDelay - ShrinkSeconds).Ease(Ease.InBack);
    }
}

public sealed class LoggingNodeReferences : Component
{
    /// <summary>The part of the tree that falls over.</summary>
    public SceneObject addColliderPart = null!;

    /// <summary>The part that disappears as soon as the tree is felled.</summary>
    public SceneObject destroyOnBreak = null!;

    public ParticleSystem hitVfx = null!;
    public SceneObject? glowVfx;
}
