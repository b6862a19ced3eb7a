using System.Collections;
using System.Numerics;

namespace Engine.Tests.Timing;

public class CallTests
{
    private readonly List<string> log = [];
    private readonly SceneObject owner;

    public CallTests()
    {
        GameLoop.Reset();
        owner = SceneObject.Create("Owner");
    }

    [Fact]
    public void Rescheduled_call_runs_once_with_the_last_arguments()
    {
        for (int i = 0; i < 10; i++)
        {
            string text = $"refresh {i}";
            Calls.Cancel("Refresh");
            Calls.After(owner, 0, () => log.Add(text), id: "Refresh");
        }
        GameLoop.Step(0.02);
        GameLoop.Step(0.02);
        Assert.Equal(["refresh 9"], log);
    }

    [Fact]
    public void Nested_calls_without_delay_take_two_frames()
    {
        Calls.After(owner, 0, () => Calls.After(owner, 0, () => log.Add("second")));
        GameLoop.Step(0.02);
        Assert.Empty(log);
        GameLoop.Step(0.02);
        Assert.Equal(["second"], log);
    }

    [Fact]
    public void Calls_due_in_one_frame_run_in_order_of_creation_and_can_cancel_each_other()
    {
        Calls.After(owner, 0.5, () => { log.Add("late"); Calls.Cancel(7); });
        Calls.After(owner, 0.1, () => log.Add("early"));
        Calls.After(owner, 0.2, () => log.Add("cancelled"), id: 7);
        GameLoop.Step(1);
        Assert.Equal(["late", "early"], log);
    }

    [Fact]
    public void Destroying_the_owner_cancels_its_calls_but_deactivating_it_does_not()
    {
        var doomed = SceneObject.Create("Doomed");
        Calls.After(doomed, 0.1, () => log.Add("doomed"));
        Calls.After(owner, 0.1, () => log.Add("inactive"));
        owner.Active = false;
        doomed.DestroyNow();
        Calls.After(doomed, 0, () => log.Add("dead owner"));
        GameLoop.Step(0.2);
        Assert.Equal(["inactive"], log);
    }

    [Fact]
    public void All_owners_share_ids_and_numbers_differ_from_texts()
    {
        var other = SceneObject.Create("Other");
        Calls.After(owner, 1, () => log.Add("number"), id: 5);
        Calls.After(owner, 1, () => log.Add("text"), id: "5");
        Calls.After(other, 1, () => log.Add("other's number"), id: 5);
        Calls.After(owner, 1, () => log.Add("none"), id: -1);
        Calls.RunNow(5);
        Assert.Equal(["number", "other's number"], log);
        Calls.Cancel("5");
        Calls.Cancel(-1);
        GameLoop.Step(2);
        Assert.Equal(["number", "other's number", "none"], log);
    }

    [Fact]
    public void Only_calls_in_real_time_run_while_the_game_is_stopped()
    {
        Time.Scale = 0;
        Calls.After(owner, 0, () => log.Add("game"));
        Calls.After(owner, 0.1, () => log.Add("real"), realTime: true);
        GameLoop.Step(0.2);
        GameLoop.Step(0.2);
        Assert.Equal(["real"], log);
        Time.Scale = 1;
        GameLoop.Step(0.2);
        Assert.Equal(["real", "game"], log);
    }

    private sealed class RealTimePage : Component
    {
        protected internal override bool UsesRealTime => true;
    }

    [Fact]
    public void Everything_inside_a_page_on_real_time_continues_while_the_game_is_stopped()
    {
        owner.Add<RealTimePage>();
        var part = SceneObject.Create("Part", owner.Transform);
        Time.Scale = 0;
        part.Transform.TweenScale(2, 0.1).OnEnd(() => log.Add("tween"));
        Tweens.Sequence().Append(part.Transform.TweenPosition(Vector3.One, 0.1)).Call(() => log.Add("sequence"));
        Calls.After(part.Transform, 0.1, () => log.Add("call"));
        part.Add<RealTimePage>().Run(Blink());
        part.Destroy(0.3);
        GameLoop.Step(0.2);
        Assert.Equal(["tween", "sequence", "call", "routine"], log);
        GameLoop.Step(0.2);
        Assert.True(part.IsDestroyed);

        IEnumerator Blink()
        {
            yield return Wait.Seconds(0.1);
            log.Add("routine");
        }
    }

    [Fact]
    public void Game_stays_stopped_until_all_windows_that_stop_it_are_closed()
    {
        var window = SceneObject.Create("Window");
        Time.Scale = 2;
        Time.Stopped.While(window.Transform);
        Time.Stopped.Set("tutorial", true);
        GameLoop.Step(0.2);
        Time.Stopped.Set("tutorial", false);
        Time.Scale = 1.5f;
        Assert.Equal(0, Time.Scale);
        GameLoop.Step(0.2);
        window.Active = false;
        Assert.Equal(1, Time.Scale);
        window.Active = true;
        Assert.Equal(0, Time.Scale);
        window.DestroyNow();
        Assert.Equal(1, Time.Scale);
    }

    [Fact]
    public void Interval_of_a_repeating_call_starts_in_the_frame_in_which_it_ran()
    {
        var call = Calls.Every(owner, 0, 0.5, () => log.Add($"{Time.Now:0.0}"));
        for (int i = 0; i < 5; i++)
            GameLoop.Step(0.3);
        call.Cancel();
        GameLoop.Step(5);
        Assert.Equal([0.3.ToString("0.0"), 0.9.ToString("0.0"), 1.5.ToString("0.0")], log);
    }

    [Fact]
    public void Call_cancelled_in_its_last_step_does_not_end()
    {
        Call call = default;
        call = Calls.During(owner, 0.1, _ => call.Cancel(), () => log.Add("end"));
        GameLoop.Step(0.2);
        Assert.Empty(log);
    }

    [Fact]
    public void Failing_call_is_logged_and_does_not_stop_other_calls()
    {
        Calls.After(owner, 0, () => throw new InvalidOperationException("on purpose"));
        Calls.After(owner, 0, () => log.Add("next"));
        GameLoop.Step(0.02);
        Assert.Equal(["next"], log);
        Assert.Contains(Log.Entries, e => e.Level == LogLevel.Error && e.Text.Contains("on purpose"));
    }
}
