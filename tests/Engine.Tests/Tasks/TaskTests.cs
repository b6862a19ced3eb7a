namespace Engine.Tests.Tasks;

public class TaskTests
{
    private readonly List<string> log = [];

    public TaskTests() => GameLoop.Reset();

    [Fact]
    public void Background_task_returns_to_the_game_thread_even_if_the_game_is_stopped()
    {
        Time.Scale = 0;
        int thread = 0;
        // Keeps the background task running until the game is waiting for it.
        using var gate = new ManualResetEventSlim();
        Work().Forget();
        Assert.Equal(0, thread);
        gate.Set();
        Assert.True(GameLoop.StepUntil(() => thread != 0));
        Assert.Equal(Environment.CurrentManagedThreadId, thread);

        async Task Work()
        {
            int workerThread = await Task.Run(() =>
            {
                gate.Wait();
                return Environment.CurrentManagedThreadId;
            });
            Assert.NotEqual(workerThread, Environment.CurrentManagedThreadId);
            thread = Environment.CurrentManagedThreadId;
        }
    }

    [Fact]
    public void Waiting_tasks_continue_at_their_stage_of_the_frame()
    {
        SceneObject.Create("Late").Add<Late>().Log = log;
        GameLoop.Step(0);
        log.Clear();
        Run().Forget();
        for (int i = 1; i <= 4; i++)
        {
            log.Add($"-{i}");
            GameLoop.Step(0.5);
        }
        Assert.Equal(["-1", "frame", "late", "last stage", "-2", "late", "-3", "later", "late", "-4", "until", "late"], log);

        async Task Run()
        {
            await Later.Frame();
            log.Add("frame");
            await Later.LastStage();
            log.Add("last stage");
            await Later.Seconds(0.75);
            log.Add("later");
            await Later.Until(() => true);
            log.Add("until");
        }
    }

    [Fact]
    public void Failed_tasks_are_logged_and_canceled_ones_are_not()
    {
        Log.Clear();
        using var cancel = new CancellationTokenSource();
        Later.Seconds(5, cancelled: cancel.Token).Forget();
        Fail().Forget();
        cancel.Cancel();
        GameLoop.Step(0.1);
        GameLoop.Step(0.1);
        Assert.Contains("on purpose", Assert.Single(Log.Entries).Text);

        static async Task Fail()
        {
            await Later.Frame();
            throw new InvalidOperationException("on purpose");
        }
    }

    private sealed class Late : Component
    {
        [NotAuthored] public List<string> Log = [];

        protected override void LateFrame() => Log.Add("late");
    }
}
