using System.Numerics;

namespace Engine.Tests.Timing;

public class TweenTests
{
    private readonly Transform box;
    private readonly List<string> log = [];

    public TweenTests()
    {
        GameLoop.Reset();
        box = SceneObject.Create("Box").Transform;
    }

    [Fact]
    public void Start_value_is_read_after_the_delay_unless_it_is_given()
    {
        box.TweenScale(2, 1).From(0.5f).Delay(1);
        Assert.Equal(new Vector3(0.5f), box.LocalScale);

        box.TweenLocalX(10, 1).Delay(1).Ease(Ease.Linear);
        GameLoop.Step(0.5);
        box.Position = new(6, 0, 0);
        GameLoop.Step(0.5);
        GameLoop.Step(0.5);
        Assert.Equal(8, box.Position.X, 4);
        GameLoop.Step(0.5);
        Assert.Equal(10, box.Position.X, 4);
    }

    [Fact]
    public void Stopping_the_tweens_of_a_target_keeps_its_calls_and_other_tweens()
    {
        Calls.After(box, 0.5, () => log.Add("call"));
        var moving = box.TweenLocalX(10, 1).OnEnd(() => log.Add("end")).OnStop(() => log.Add("stopped"));
        var other = Tweens.Progress(box.Object, 1, _ => { });
        Tweens.Stop(box);
        Assert.False(moving.IsRunning);
        Assert.True(other.IsRunning);
        GameLoop.Step(1);
        Assert.Equal(["stopped", "call"], log);
    }

    [Fact]
    public void Tween_ends_without_callbacks_when_its_linked_object_is_destroyed()
    {
        var linked = SceneObject.Create("Linked");
        var tween = box.TweenLocalX(1, 1).Link(linked).OnStop(() => log.Add("stopped"));
        linked.DestroyNow();
        GameLoop.Step(0.1);
        Assert.False(tween.IsRunning);
        Assert.Empty(log);
    }

    public static TheoryData<LoopMode, int, double, float> LoopCases => new()
    {
        { LoopMode.Restart, 2, 1.25, 2.5f },
        { LoopMode.Restart, 2, 2, 10 },
        { LoopMode.BackAndForth, 2, 1.25, 7.5f },
        { LoopMode.BackAndForth, 2, 2, 0 },
        { LoopMode.AddOn, 3, 1.25, 12.5f },
        { LoopMode.AddOn, 3, 9, 30 },
        { LoopMode.BackAndForth, -1, 20.5, 5 },
    };

    [Theory, MemberData(nameof(LoopCases))]
    public void Tween_loops_as_its_mode_requires(LoopMode mode, int loops, double after, float expected)
    {
        box.TweenLocalX(10, 1).Ease(Ease.Linear).Loops(loops, mode);
        GameLoop.Step(0);
        GameLoop.Step(0.001);
        GameLoop.Step(after - 0.001);
        Assert.Equal(expected, box.Position.X, 3);
    }

    [Fact]
    public void Sequence_keeps_its_order_over_long_frames_and_loops()
    {
        var sequence = Tweens.Sequence()
            .Append(box.TweenLocalX(10, 1).Ease(Ease.Linear).OnEnd(() => log.Add("there")))
            .Join(box.TweenScale(3, 0.5))
            .Wait(1)
            .Call(() => log.Add("waited"))
            .Append(box.TweenLocalX(0, 1).Ease(Ease.Linear))
            .Loops(2);
        GameLoop.Step(0.5);
        GameLoop.Step(0.25);
        Assert.Equal(7.5f, box.Position.X, 3);
        Assert.Equal(3, box.LocalScale.X, 3);
        GameLoop.Step(1.75);
        Assert.Equal(5, box.Position.X, 3);
        Assert.Equal(["there", "waited"], log);
        GameLoop.Step(0.75);
        Assert.Equal(2.5f, box.Position.X, 3);
        GameLoop.Step(5);
        Assert.Equal(["there", "waited", "there", "waited"], log);
        Assert.False(sequence.IsRunning);
        Assert.Equal(0, box.Position.X, 3);
    }

    [Fact]
    public void Handle_of_a_finished_tween_does_not_stop_a_later_one()
    {
        var first = box.TweenLocalX(1, 0.1);
        GameLoop.Step(1);
        var second = box.TweenLocalX(5, 1);
        first.Stop();
        Assert.True(second.IsRunning);
    }

    [Fact]
    public void Rotation_takes_the_shorter_direction_unless_the_angles_are_added()
    {
        box.EulerAngles = new(0, 350, 0);
        box.TweenRotation(new Vector3(0, 10, 0), 1).Ease(Ease.Linear);
        GameLoop.Step(0.5);
        Assert.Equal(0, MathF.Abs(Maths.AngleBetween(0, box.EulerAngles.Y)), 2);
        Tweens.Finish(box);

        float totalAngle = 0;
        box.TweenRotation(new Vector3(0, 720, 0), 1, TurnMode.Added).Ease(Ease.Linear);
        for (int i = 0; i < 10; i++)
        {
            float before = box.EulerAngles.Y;
            GameLoop.Step(0.1);
            totalAngle += Maths.AngleBetween(before, box.EulerAngles.Y);
        }
        Assert.Equal(720, totalAngle, 1);
    }

    [Fact]
    public void Tween_of_a_large_integer_ends_at_the_exact_value()
    {
        int value = 0;
        Tweens.To(box, () => value, n => value = n, 1_234_567_891, 1);
        GameLoop.Step(0.5);
        Assert.InRange(value, 600_000_000, 1_234_567_890);
        GameLoop.Step(0.5);
        Assert.Equal(1_234_567_891, value);
    }

    [Fact]
    public void Punches_and_shakes_restore_the_pose_even_if_they_are_stopped()
    {
        box.LocalScale = new(2);
        box.TweenPunchScale(Vector3.One, 1);
        GameLoop.Step(0.05);
        Assert.NotEqual(2, box.LocalScale.X, 2);
        // A second punch during the first one must return to the original scale, not to the current one.
        box.TweenPunchScale(Vector3.One, 0.5);
        box.TweenShakePosition(Vector3.One, 0.5);
        box.TweenPunchRotation(new(0, 90, 0), 5);
        GameLoop.Step(0.13);
        Assert.NotEqual(0, box.LocalPosition.Length());
        GameLoop.Step(2);
        Tweens.Stop(box);
        Assert.Equal(2, box.LocalScale.X, 4);
        Assert.Equal(0, box.LocalPosition.Length(), 4);
        Assert.Equal(0, Rotations.Angle(Quaternion.Identity, box.LocalRotation), 1);
    }

    [Fact]
    public void Jump_is_highest_in_the_middle_of_each_bounce()
    {
        box.TweenJump(new(8, 2, 0), 3, 1, jumps: 2).Ease(Ease.Linear);
        GameLoop.Step(0.25);
        Assert.Equal(new Vector3(2, 3.5f, 0), box.Position);
        GameLoop.Step(0.25);
        Assert.Equal(new Vector3(4, 1, 0), box.Position);
        GameLoop.Step(1);
        Assert.Equal(new Vector3(8, 2, 0), box.Position);
    }

    [Fact]
    public void Path_tween_passes_all_points_at_constant_speed()
    {
        Vector3[] points = [new(0, 0, 2), new(10, 0, 2), new(10, 0, 10)];
        var path = new CurvePath([box.Position, .. points]);
        box.TweenPath(points, 5, bySpeed: true, onPoint: i => log.Add($"{i}")).Ease(Ease.Linear);
        GameLoop.Step(0.001);
        for (int i = 0; i < 20; i++)
        {
            var before = box.Position;
            GameLoop.Step(0.1);
            float step = Vector3.Distance(before, box.Position);
            Assert.InRange(step, 0.4f, 0.501f);
        }
        GameLoop.Step(path.Length / 5);
        Assert.Equal(points[^1], box.Position);
        Assert.Equal(["0", "1", "2"], log);
    }

    [Fact]
    public void Two_thousand_tweens_allocate_almost_no_memory()
    {
        Tweens.Reserve(2000, 100);
        Fill();
        GameLoop.Step(0.01);
        Tweens.Stop(box);
        GameLoop.Step(0.01);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Fill();
        for (int i = 0; i < 10; i++)
            GameLoop.Step(0.01);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 20_000);

        void Fill()
        {
            for (int i = 0; i < 2000; i++)
                box.TweenLocalX(i, 1).Ease(Ease.OutBack).Delay(0.02);
        }
    }
}
