using System.Collections;
using System.Numerics;

namespace Engine.Tests.Timing;

/// <summary>Tests the order of events within a frame, which the whole game relies on.</summary>
public class FrameTests
{
    private readonly List<string> log = [];

    public FrameTests()
    {
        GameLoop.Reset();
        Log.Clear();
    }

    [Fact]
    public void Events_of_a_frame_happen_in_order()
    {
        Set(scale: 1);
        string[] game = ["fixed", "touch", "frame", "call", "tween"], waits = ["condition", "wait"];
        string[] end = ["clip event", "late", "last stage", "destroyed", "laid out", "end of frame", "destroyed after drawing"];
        // Routines that wait for a frame or a condition continue in the next frame at the earliest.
        Assert.Equal(["task", "start", "press", .. game, .. end], Step());
        Assert.Equal(["task", "release", .. game, .. waits, .. end], Step());
    }

    [Fact]
    public void Events_of_a_frame_happen_in_order_while_the_game_is_stopped()
    {
        Set(scale: 0);
        string[] game = ["frame", "real call"], waits = ["condition", "wait"];
        string[] end = ["late", "last stage", "destroyed", "laid out", "end of frame", "destroyed after drawing"];
        Assert.Equal(["task", "start", "press", .. game, .. end], Step());
        Assert.Equal(["task", "release", .. game, .. waits, .. end], Step());
    }

    [Fact]
    public void Call_after_two_minutes_runs_before_120_waits_of_one_second_are_over()
    {
        var runner = SceneObject.Create("Runner").Add<Runner>();
        runner.Run(Count());
        Calls.After(runner, 120, () => log.Add("call"));
        for (int i = 0; i < 121 * 60; i++)
            GameLoop.Step(1.0 / 60);
        Assert.Equal(["call", "counted"], log);

        IEnumerator Count()
        {
            for (int i = 0; i < 120; i++)
                yield return Wait.Seconds(1);
            log.Add("counted");
        }
    }

    [Fact]
    public void Game_runs_a_single_step_after_standby()
    {
        GameLoop.StepEvenly(8 * 3600, longestStep: 0.1);
        Assert.Equal(1, Time.Frame);
    }

    [Fact]
    public void Long_frames_do_not_slow_down_a_beat()
    {
        int beats = 0;
        SceneObject.Create("Runner").Add<Runner>().Run(Count());
        for (int i = 0; i < 31; i++)
            GameLoop.Step(0.7);
        Assert.Equal(21, beats);

        IEnumerator Count()
        {
            for (var beat = Wait.Beat(1); ; beats++)
                yield return beat;
        }
    }

    private List<string> Step()
    {
        log.Clear();
        var panel = (RectTransform)Scene.Find("Panel")!.Transform;
        GameLoop.Step(0.02, () => log.Add(panel.Width == ((RectTransform)panel.Child(0)).Width ? "laid out" : "not laid out"));
        DeviceInput.Release(new(540, 960));
        Assert.DoesNotContain(Log.Entries, e => e.Level == LogLevel.Error);
        return [.. log];
    }

    private void Set(float scale)
    {
        GameLoop.Step(0);
        Time.Scale = scale;

        var canvas = SceneObject.Create("Canvas", null, typeof(RectTransform));
        canvas.Add<Canvas>();
        var panel = SceneObject.Create("Panel", canvas.Transform, typeof(RectTransform));
        panel.Add<HorizontalGroup>();
        panel.Add<SizeFitter>().FitWidth = true;
        var target = SceneObject.Create("Target", panel.Transform, typeof(RectTransform));
        ((RectTransform)target.Transform).Size = new(300, 300);
        target.Add<TouchArea>();
        target.Add<Touched>().Log = log;

        var other = SceneObject.Create("Other");
        other.Add<SphereCollider>().IsTrigger = true;

        AnimationSet.Add("frame-test", "clip Idle 0.02 loop\n  0 Arm 0 0 0\n  event 0.5 Hear");
        Models.Add("FrameTest", """<Model plan="frame-test"><Bone name="Arm" at="0 2 0"/></Model>""");

        var recorder = SceneObject.Create("Recorder");
        recorder.Add<Skeleton>().ModelKey = "FrameTest";
        recorder.Add<Animator>().Play("Idle");
        recorder.Add<SphereCollider>();
        recorder.Add<Body>().IsKinematic = true;
        var r = recorder.Add<Recorder>();
        r.Log = log;
        r.Sized = (RectTransform)target.Transform;
        Tasks(r).Forget();
        DeviceInput.Press(new(540, 960));
    }

    private async Task Tasks(Recorder owner)
    {
        while (true)
        {
            await Later.Frame();
            if (!owner.Alive())
                return;
            log.Add("task");
            await Later.LastStage();
            log.Add("last stage");
        }
    }

    private sealed class Runner : Component;

    private sealed class Touched : Component, IPressHandler, IReleaseHandler
    {
        [NotAuthored] public List<string> Log = [];

        public void Pressed(PointerEvent e) => Log.Add("press");

        public void Released(PointerEvent e) => Log.Add("release");
    }

    private sealed class Doomed : Component
    {
        [NotAuthored] public List<string> Log = [];
        public string Word = "";

        protected override void Destroyed() => Log.Add(Word);
    }

    private sealed class Recorder : Component
    {
        [NotAuthored] public List<string> Log = [];
        [NotAuthored] public RectTransform Sized = null!;

        protected override void FirstFrame()
        {
            Log.Add("start");
            Run(Waits());
            Run(Conditions());
            Run(Ends());
        }

        protected override void FixedFrame() => Log.Add("fixed");

        protected override void TriggerEntered(Collider other) => Log.Add("touch");

        protected override void TriggerStayed(Collider other) => Log.Add("touch");

        protected override void Frame()
        {
            Log.Add("frame");
            Sized.Size += new Vector2(10, 0);
            Doom("destroyed");
            Calls.Cancel("call");
            Calls.After(this, 0, () => Log.Add("call"), id: "call");
            if (Time.Scale == 0)
                Calls.After(this, 0, () => Log.Add("real call"), realTime: true);
            Tweens.Stop(this);
            Tweens.Progress(this, 1, _ => Log.Add("tween"));
        }

        protected override void LateFrame() => Log.Add("late");

        public void Hear() => Log.Add("clip event");

        private void Doom(string word)
        {
            var doomed = SceneObject.Create("Doomed").Add<Doomed>();
            doomed.Log = Log;
            doomed.Word = word;
            doomed.Object.Destroy();
        }

        private IEnumerator Waits()
        {
            while (true)
            {
                yield return null;
                Log.Add("wait");
            }
        }

        private IEnumerator Conditions()
        {
            while (true)
            {
                yield return Wait.Until(static () => true);
                Log.Add("condition");
            }
        }

        private IEnumerator Ends()
        {
            while (true)
            {
                yield return Wait.EndOfFrame;
                Log.Add("end of frame");
                Doom("destroyed after drawing");
            }
        }
    }
}
