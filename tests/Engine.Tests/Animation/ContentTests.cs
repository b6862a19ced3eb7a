namespace Engine.Tests;

public class ModelContentTests
{
    [Fact]
    public void Every_model_can_be_shown_and_moves_by_clips_that_exist()
    {
        GameLoop.Reset();
        Log.Clear();
        foreach (string key in Models.Keys)
        {
            var model = Models.Get(key);
            Assert.True(model is { Surfaces.Count: > 0 }, $"{key}: {string.Join("\n", Log.Entries)}");
            Assert.True(model.Bones.Count <= 255, key);
            if (model.Plan.Length == 0)
                continue;
            var animator = SceneObject.Create(key).Add<Animator>();
            animator.Object.Add<Skeleton>().ModelKey = key;
            Assert.True(animator.Clips.Count > 0, key);
        }
        Assert.Empty(Log.Entries);
    }

    [Fact]
    public void Enemies_know_all_their_states_and_strike_in_order()
    {
        GameLoop.Reset();
        string[] states = ["Spawn", "Idle", "Walk", "Run", "GetHit", "Die", "Attack_Basic", "Attack_Secondary", "Attack_Special"];
        var plans = ContentFiles.List("models/enemies", ".xml").Select(file => Models.Get(Path.GetFileNameWithoutExtension(file))!.Plan).Distinct();
        foreach (string plan in plans)
            foreach (string state in states)
            {
                var clip = Moves.Get(plan).FindClip(state);
                Assert.True(clip is { Length: > 0.2f }, $"{plan} {state}");
                if (state.StartsWith("Attack"))
                    Assert.Equal([("as", 0.2f), ("ax", 0.5f), ("ae", 0.9f)], clip.Events.Select(e => (e.Text, e.Part)));
            }
    }
}
