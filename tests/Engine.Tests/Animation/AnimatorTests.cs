using System.Numerics;

namespace Engine.Tests;

public sealed class Listener : Component
{
    [NotAuthored] public List<string> heard = [];
    [NotAuthored] public Action? onHit;

    public void Say(string text) => heard.Add(text);

    public void Hit(AnimationEvent e)
    {
        heard.Add($"hit {e.Number} {e.Weight}");
        onHit?.Invoke();
    }
}

public sealed class Strider : Component
{
    protected override void FixedFrame() => Transform.Position += new Vector3(0.2f, 0, 0);
}

public class AnimatorTests
{
    private const string Plan = """
        clip Idle 1 loop
          0 Arm 0 0 0
        clip Swing 1 loop
          0 Arm 0 0 0
          0.5 Arm -90 0 0, Hips @ 0 1 0
          event 0.9 Say late
          event 0.3 Hit 7
        clip Once 1
          event 0.2 Say as
          event 0.5 Say ax
          event 1 Say end
        clip Wave 1 loop
          0 Arm 0 0 90
        clip Nod 1 loop
          0 Hips @ 0 1 0
        clip Doze 5 loop
          0 Arm 0 0 0
        clip Run 0.5 loop
          0 Arm 0 0 90
        blend Walk X Z Wave 0 1 Idle 0 -1
        """;

    private readonly Listener listener;
    private readonly Animator animator;

    public AnimatorTests()
    {
        GameLoop.Reset();
        Log.Clear();
        AnimationSet.Add("plan", Plan);
        Models.Add("Stick", """
            <Model plan="plan">
              <Bone name="Hips" at="0 1 0">
                <Bone name="Arm" at="0 2 0"><Limb from="0 2 0" to="0 1 0" r="0.1"/></Bone>
              </Bone>
              <Socket name="Hand" bone="Arm" at="0 1 0"/>
            </Model>
            """);
        var o = SceneObject.Create("Puppet");
        listener = o.Add<Listener>();
        o.Add<Skeleton>().ModelKey = "Stick";
        animator = o.Add<Animator>();
    }

    [Theory]
    [InlineData(0.5f, 4)]
    [InlineData(0.1f, 20)]
    [InlineData(2.1f, 1)]
    public void Animation_events_fire_once_per_loop_and_in_order_at_any_frame_length(float frame, int frames)
    {
        animator.Play("Swing");
        animator.Speed = 2;
        for (int i = 0; i < frames / 2f; i++)
            GameLoop.Step(frame);

        int loops = frames == 1 ? 4 : 2;
        Assert.Equal(Enumerable.Repeat<string[]>(["hit 7 1", "late"], loops).SelectMany(e => e), listener.heard);
    }

    [Fact]
    public void Clip_started_by_an_animation_event_takes_over_immediately()
    {
        animator.Play("Swing");
        listener.onHit = () => animator.Play("Once");
        GameLoop.Step(5);
        GameLoop.Step(0.5);
        Assert.Equal(["hit 7 1", "as", "ax"], listener.heard);

        animator.Speed = 0;
        GameLoop.Step(5);
        Assert.Equal(3, listener.heard.Count);

        animator.Speed = 1;
        GameLoop.Step(5);
        GameLoop.Step(5);
        Assert.Equal("end", listener.heard[^1]);
        Assert.Equal((4, 1f), (listener.heard.Count, animator.CurrentState().NormalizedTime));
    }

    [Theory]
    [InlineData(false, 2.538f)]
    [InlineData(true, 1)]
    public void Upper_layers_move_the_hips_unless_the_character_is_seated(bool isSeated, float expected)
    {
        animator.IsSeated = isSeated;
        animator.Speed = 0;
        animator.Play("Swing", 1, 0.5f);
        animator.SetLayerWeight(1, 1);
        for (int i = 0; i < 60; i++)
            GameLoop.Step(0.02);
        Assert.Equal(expected, animator.Skeleton!.SocketOf("Hips")!.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void Upper_layer_controls_only_the_bones_that_its_clip_moves()
    {
        var hand = animator.Skeleton!.SocketOf("Hand")!.Transform;
        GameLoop.Step(1);
        Assert.Equal(new Vector3(0, 1, 0), hand.Position);

        animator.Play("Wave", 3);
        animator.SetLayerWeight(3, 1);
        GameLoop.Step(1);
        Assert.True(Vector3.Distance(new(1, 2, 0), hand.Position) < 0.001f, hand.Position.ToString());
        Assert.Equal(("Idle", "Wave"), (animator.CurrentState().Name, animator.CurrentState(3).Name));

        animator.Play(Animator.None, 3);
        GameLoop.Step(1);
        Assert.Equal(Animator.None, animator.CurrentState(3).Name);
        Assert.True(Vector3.Distance(new(0, 1, 0), hand.Position) < 0.001f, hand.Position.ToString());
    }

    [Fact]
    public void State_change_reverted_in_the_same_frame_does_not_affect_the_pose()
    {
        var hand = animator.Skeleton!.SocketOf("Hand")!.Transform;
        animator.Play("Swing", normalizedTime: 0.5f);
        GameLoop.Step(0.5);
        animator.Play("Wave");
        GameLoop.Step(0.09);
        var position = hand.Position;
        animator.Play("Swing", normalizedTime: 0.5f);
        animator.Play("Wave");
        GameLoop.Step(0.01);
        Assert.True(Vector3.Distance(position, hand.Position) < 0.1f);
    }

    [Fact]
    public void Bones_never_jump_when_states_change()
    {
        var hand = animator.Skeleton!.SocketOf("Hand")!.Transform;
        animator.SetFloat("Z", 1);
        animator.Play("Walk");
        animator.Play("Nod", 1);
        animator.SetLayerWeight(1, 1);
        GameLoop.Step(1);

        var last = hand.Position;
        float farthest = 0;
        Action[] changes = [() => animator.Play("Wave", 1), () => animator.SetFloat("Z", -1), () => animator.Play("Idle"), () => animator.Play("Wave"), () => animator.Play("Idle")];
        foreach (var change in changes)
        {
            change();
            for (int i = 0; i < 4; i++, last = hand.Position)
            {
                GameLoop.Step(0.01);
                farthest = MathF.Max(farthest, Vector3.Distance(last, hand.Position));
            }
        }
        Assert.InRange(farthest, 0.05f, 0.35f);
    }

    [Fact]
    public void Quick_clip_blends_in_quickly_after_a_slow_one()
    {
        var hand = animator.Skeleton!.SocketOf("Hand")!.Transform;
        animator.Play("Run");
        GameLoop.Step(1);
        var running = hand.Position;
        animator.Play("Doze");
        GameLoop.Step(1);
        Assert.True(Vector3.Distance(running, hand.Position) > 1);
        animator.CrossFade("Run");
        GameLoop.Step(0.12);
        Assert.True(Vector3.Distance(running, hand.Position) < 0.001f, hand.Position.ToString());
    }

    [Fact]
    public void Visible_body_turns_smoothly_when_its_object_turns_at_once()
    {
        animator.Skeleton!.TurnSpeed = 720;
        var hips = animator.Skeleton.SocketOf("Hips")!.Transform;
        GameLoop.Step(0.01);
        animator.Transform.Rotation = Rotations.Yaw(170);
        GameLoop.Step(0.01);
        Assert.Equal(7.2f, Vectors.SignedAngle(Vector3.UnitZ, hips.Forward), 0.1f);
        GameLoop.Step(1);
        Assert.Equal(170, Vectors.SignedAngle(Vector3.UnitZ, hips.Forward), 0.1f);
    }

    [Fact]
    public void Visible_body_rolls_over_together_with_its_object()
    {
        animator.Skeleton!.TurnSpeed = 720;
        var hips = animator.Skeleton.SocketOf("Hips")!.Transform;
        for (int angle = 0; angle <= 180; angle += 20)
        {
            animator.Transform.Rotation = Rotations.FromEuler(angle, 0, 0);
            GameLoop.Step(0.01);
        }
        Assert.Equal(-1, hips.Forward.Z, 0.01f);
    }

    [Fact]
    public void Visible_body_moves_smoothly_between_physics_steps()
    {
        animator.Object.Add<Strider>();
        animator.Skeleton!.Interpolates = true;
        var hips = animator.Skeleton.SocketOf("Hips")!.Transform;
        GameLoop.Step(0.1);
        GameLoop.Step(0.1);
        for (int i = 0; i < 12; i++)
        {
            float last = hips.Position.X;
            GameLoop.Step(1 / 120.0);
            Assert.Equal(0.2f * 50 / 120, hips.Position.X - last, 0.001f);
        }
    }

    [Fact]
    public void Feet_stay_in_place_when_an_attack_moves_the_hips()
    {
        AnimationSet.Add("fighter", """
            clip Idle 1 loop
              0 Hips 0 0 0
            clip Lunge 1
              0 Hips @ 0 -0.1 0.2
            """);
        Models.Add("Fighter", """
            <Model plan="fighter"><Bone name="Hips" at="0 0.65 0"><Ball at="0 1 0" r="0.3"/>
              <Bone name="RightUpLeg" at="0.1 0.6 0"><Bone name="RightLeg" at="0.1 0.35 0.02"><Bone name="RightFoot" at="0.1 0.1 0"><Ball at="0.1 0.1 0" r="0.1"/></Bone></Bone></Bone>
            </Bone></Model>
            """);
        var fighter = SceneObject.Create("Fighter");
        var skeleton = fighter.Add<Skeleton>();
        skeleton.ModelKey = "Fighter";
        var attack = fighter.Add<Animator>();
        Transform foot = skeleton.SocketOf("RightFoot")!.Transform, hips = skeleton.SocketOf("Hips")!.Transform;
        var position = foot.Position;
        attack.Play("Lunge", 1);
        attack.SetLayerWeight(1, 1);
        GameLoop.Step(1);
        Assert.Equal(0.2f, hips.Position.Z, 0.001f);
        Assert.True(Vector3.Distance(position, foot.Position) < 0.02f);
    }

    [Fact]
    public void Stride_speed_is_the_speed_of_the_foot_on_the_ground()
    {
        AnimationSet.Add("walker", """
            clip Walk 2 loop
              0   LeftFoot @ 0 0 1, RightFoot @ 0 0 -1
              0.5 LeftFoot @ 0 0 -1, RightFoot @ 0 0 1
              twitch 0.25 0.25 RightFoot @ 0 1 0
              twitch 0.75 0.25 LeftFoot @ 0 1 0
            """);
        Models.Add("Walker", """
            <Model plan="walker"><Bone name="Hips" at="0 0.65 0"><Ball at="0 1 0" r="0.5"/>
              <Bone name="RightFoot" at="0.2 0.1 0"><Ball at="0.2 0.1 0" r="0.1"/></Bone>
            </Bone></Model>
            """);
        var walker = SceneObject.Create("Walker");
        walker.Add<Skeleton>().ModelKey = "Walker";
        Assert.Equal(2, walker.Add<Animator>().StrideSpeed("Walk"), 0.3f);
    }

    [Fact]
    public void Animation_state_survives_deactivation_and_triggers_can_be_reset()
    {
        animator.SetTrigger("Once");
        animator.ResetTrigger("Once");
        animator.SetTrigger("Swing");
        GameLoop.Step(0.25);
        Assert.Equal(("Swing", 0.25f), (animator.CurrentState().Name, animator.CurrentState().NormalizedTime));

        animator.Object.Active = false;
        GameLoop.Step(3);
        animator.Object.Active = true;
        GameLoop.Step(0.25);
        Assert.Equal(("Swing", 0.5f), (animator.CurrentState().Name, animator.CurrentState().NormalizedTime));
    }

    [Fact]
    public void Aim_constraint_turns_its_bone_toward_the_target_by_its_weight()
    {
        var target = SceneObject.Create("Target").Transform;
        target.Position = new(0, 2, 5);
        var aim = animator.Object.Add<AimConstraint>();
        aim.Bone = "Arm";
        aim.Source = target;
        aim.Weight = 1;
        GameLoop.Step(0.1);
        Assert.True(Vector3.Distance(aim.Forward, Vector3.UnitZ) < 0.001f, aim.Forward.ToString());
        aim.Weight = 0;
        GameLoop.Step(0.1);
        Assert.True(Vector3.Distance(aim.Forward, -Vector3.UnitY) < 0.001f, aim.Forward.ToString());
    }

    [Fact]
    public void Head_never_jumps_while_its_target_runs_around_the_body()
    {
        var target = SceneObject.Create("Target").Transform;
        var look = animator.Object.Add<HeadLook>();
        look.Bone = "Arm";
        look.Target = target;
        var head = animator.Skeleton!.SocketOf("Arm")!.Transform;
        float fastest = 0, farthest = 0;
        for (int degrees = 0; degrees < 400; degrees += 2)
        {
            target.Position = Vector3.Transform(new(0, 1, 5), Rotations.Yaw(degrees));
            var before = head.Rotation;
            GameLoop.Step(1 / 60.0);
            fastest = MathF.Max(fastest, Rotations.Angle(before, head.Rotation));
            farthest = MathF.Max(farthest, Rotations.Angle(Quaternion.Identity, head.Rotation));
        }
        Assert.InRange(farthest, 50, 71);
        Assert.InRange(fastest, 1, 6);
    }

    [Fact]
    public void Eyes_blink_on_a_separate_bone()
    {
        AnimationSet.Add("blinking", "clip Idle 1 loop\n  0 Hips 0 0 0\n  0.5 Hips 0 40 0\n  twitch 0.2 0.1 Eyes * 1 0.1 1");
        var face = Models.Add("Face", """
            <Model plan="blinking"><Hide part="Third"/><Bone name="Hips" at="0 1 0">
              <Eye at="0.2 1.5 0" r="0.1" both="yes"/><Eye at="0 1 0" r="0.1" part="Third"/>
            </Bone></Model>
            """);
        Assert.Equal(["Hips", "Eyes"], face.Bones.Names);
        Assert.All(face.Surfaces[0].Mesh.Bones!, bone => Assert.Equal(1, bone));
        var idle = AnimationSet.Get("blinking").FindClip("Idle")!;
        Assert.Equal(0.1f, HeightAt(0.2), 2);
        Assert.Equal(1, HeightAt(0.5), 2);

        float HeightAt(double progress)
        {
            var (frame, beyond) = idle.FrameAt(progress);
            return idle.Sample(Array.IndexOf(idle.BoneNames, "Eyes"), frame, beyond).Scale.Y;
        }
    }

    /// <summary>Enemies play the clip slowly from 0.1 to 0.22 while their danger zone fills.</summary>
    [Fact]
    public void Attacks_visibly_wind_up_while_the_clip_is_slow()
    {
        var bite = AnimationSet.Add("biting", "clip Bite 1 strikes\n  0 Hips @ 0 0 0\n  0.48 Hips @ 0 -1 0\n  1 Hips @ 0 0 0").FindClip("Bite")!;
        Assert.InRange(DepthAt(0.1), 0.4f, 0.8f);
        Assert.InRange(DepthAt(0.22), 0.9f, 1);

        float DepthAt(double progress)
        {
            var (frame, beyond) = bite.FrameAt(progress);
            return -bite.Sample(Array.IndexOf(bite.BoneNames, "Hips"), frame, beyond).Offset.Y;
        }
    }

    [Fact]
    public void Fan_repeats_its_shapes_on_both_sides_and_can_be_hidden()
    {
        const string fan = "<Fan count=\"3\" about=\"0 0 0\" turn=\"0 0 90\" part=\"Crown\"><Ball at=\"0 2 0\" r=\"0.1\"/></Fan>";
        var crown = Models.Add("Crown", $"<Model><Bone name=\"Head\" at=\"0 0 0\">{fan}</Bone></Model>").Bounds;
        Assert.Equal(2.1f, crown.Max.Y, 2);
        Assert.Equal(4.2f, crown.Size.X, 2);
        Assert.InRange(crown.Min.Y, -0.11f, -0.05f);
        Assert.Empty(Models.Add("Bald", $"<Model><Hide part=\"Crown\"/><Bone name=\"Head\" at=\"0 0 0\">{fan}</Bone></Model>").Surfaces);
    }

    [Fact]
    public void Unknown_clip_names_are_logged_and_ignored()
    {
        animator.Play("Swng");
        Assert.Equal((0f, "Idle"), (animator.ClipLength("Onc"), animator.CurrentState().Name));
        Assert.Equal(2, Log.Entries.Count(e => e.Level == LogLevel.Warning && e.Text.Contains("Did you mean")));
    }
}
