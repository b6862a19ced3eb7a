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
    public void A_given_start_shows_at_once_and_a_read_one_is_taken_after_the_delay()
    {
        box.TweenScale(2, 1).From(new Vector3(0.5f)).Delay(1);
        Assert.Equal(0.5f, box.LocalScale.X);

        box.TweenX(10, 1).Delay(1).Ease(Ease.Linear);
        GameLoop.Step(0.5);
        box.Position = new(6, 0, 0);
        GameLoop.Step(0.5);
        GameLoop.Step(0.5);
        Assert.Equal(8, box.Position.X, 4);
        GameLoop.Step(0.5);
        Assert.Equal(10, box.Position.X, 4);
    }

    [Fact]
    public void Stopping_the_tweens_of_a_target_spares_its_calls_and_other_targets()
    {
        Calls.After(box, 0.5, () => log.Add("call"));
        var moving = box.TweenX(10, 1).OnEnd(() => log.Add("end")).OnStop(() => log.Add("stopped"));
        var other = Tweens.Share(box.Object, 1, _ => { });
        Tweens.Stop(box);
        Assert.False(moving.IsRunning);
        Assert.True(other.IsRunning);
        GameLoop.Step(1);
        Assert.Equal(["stopped", "call"], log);
    }

    [Fact]
    public void Ends_silently_with_its_target_or_its_linked_object()
    {
        var linked = SceneObject.Create("Linked");
        var tween = box.TweenX(1, 1).Link(linked).OnStop(() => log.Add("stopped"));
        linked.DestroyNow();
        GameLoop.Step(0.1);
        Assert.False(tween.IsRunning);
        Assert.Empty(log);
    }

    public static TheoryData<LoopMode, int, double, float> Rounds => new()
    {
        { LoopMode.Restart, 2, 1.25, 2.5f },
        { LoopMode.Restart, 2, 2, 10 },
        { LoopMode.BackAndForth, 2, 1.25, 7.5f },
        { LoopMode.BackAndForth, 2, 2, 0 },
        { LoopMode.AddOn, 3, 1.25, 12.5f },
        { LoopMode.AddOn, 3, 9, 30 },
        { LoopMode.BackAndForth, -1, 20.5, 5 },
    };

    [Theory, MemberData(nameof(Rounds))]
    public void Loops(LoopMode mode, int loops, double after, float expected)
    {
        box.TweenX(10, 1).Ease(Ease.Linear).Loops(loops, mode);
        GameLoop.Step(0);
        GameLoop.Step(0.001);
        GameLoop.Step(after - 0.001);
        Assert.Equal(expected, box.Position.X, 3);
    }

    [Fact]
    public void Sequences_play_in_their_order_also_over_long_frames_and_loops()
    {
        var sequence = Tweens.Sequence()
            .Append(box.TweenX(10, 1).Ease(Ease.Linear).OnEnd(() => log.Add("there")))
            .Join(box.TweenScale(3, 0.5))
            .Wait(1)
            .Call(() => log.Add("waited"))
            .Append(box.TweenX(0, 1).Ease(Ease.Linear))
            .CallAt(0.5, () => log.Add("half"))
            .Loops(2);
        GameLoop.Step(0.5);
        GameLoop.Step(0.25);
        Assert.Equal(7.5f, box.Position.X, 3);
        Assert.Equal(3, box.LocalScale.X, 3);
        GameLoop.Step(1.75);
        Assert.Equal(5, box.Position.X, 3);
        Assert.Equal(["half", "there", "waited"], log);
        GameLoop.Step(0.75);
        Assert.Equal(2.5f, box.Position.X, 3);
        GameLoop.Step(5);
        Assert.Equal(["half", "there", "waited", "half", "there", "waited"], log);
        Assert.False(sequence.IsRunning);
        Assert.Equal(0, box.Position.X, 3);
    }

    [Fact]
    public void Old_handles_do_not_reach_what_took_their_place()
    {
        var first = box.TweenX(1, 0.1);
        GameLoop.Step(1);
        var second = box.TweenX(5, 1);
        first.Stop();
        Assert.True(second.IsRunning);
    }

    [Fact]
    public void Turns_go_the_shorter_way_unless_told_otherwise()
    {
        box.EulerAngles = new(0, 350, 0);
        box.TweenRotation(new Vector3(0, 10, 0), 1).Ease(Ease.Linear);
        GameLoop.Step(0.5);
        Assert.Equal(0, MathF.Abs(Maths.AngleBetween(0, box.EulerAngles.Y)), 2);
        Tweens.Finish(box);

        float turned = 0;
        box.TweenRotation(new Vector3(0, 720, 0), 1, TurnMode.Added).Ease(Ease.Linear);
        for (int i = 0; i < 10; i++)
        {
            float before = box.EulerAngles.Y;
            GameLoop.Step(0.1);
            turned += Maths.AngleBetween(before, box.EulerAngles.Y);
        }
        Assert.Equal(720, turned, 1);
    }

    [Fact]
    public void Large_whole_numbers_arrive_exactly()
    {
        int shown = 0;
        Tweens.To(box, () => shown, n => shown = n, 1_234_567_891, 1);
        GameLoop.Step(0.5);
        Assert.InRange(shown, 600_000_000, 1_234_567_890);
        GameLoop.Step(0.5);
        Assert.Equal(1_234_567_891, shown);
    }
}
