namespace Game.Tests;

public class ZavikAnimatorTests
{
    private readonly Animator body;
    private readonly ZavikAnimator animator;

    public ZavikAnimatorTests()
    {
        TestGame.Start();
        var figure = SceneObject.Create("Figure");
        body = figure.Add<Animator>();
        body.Plan = "hero";
        animator = figure.Add<ZavikAnimator>();
    }

    [Fact]
    public void Uninterruptible_animation_ends_only_if_forced()
    {
        animator.PlayAnim("Punch", isUnInterruptable: true);
        animator.PlayAnim("Idle");
        Assert.Equal("Punch", body.CurrentState().Name);
        animator.PlayAnim("Idle", isForced: true);
        Assert.Equal("Idle", body.CurrentState().Name);

        TestInput.Wait(0.5);
        animator.PlayAnim("Idle");
        Assert.NotEqual(0, body.CurrentState().NormalizedTime);
        animator.Flush();
        animator.PlayAnim("Idle");
        Assert.Equal(0, body.CurrentState().NormalizedTime);
    }

    [Fact]
    public void New_layer_replaces_the_previous_one_and_can_be_disabled()
    {
        animator.PlayAnim("Punch", layer: 1);
        animator.PlayAnim("Idle", layer: 2, layerWeight: 0.7f);
        Assert.Equal((Animator.None, 0f, "Idle", 0.7f), (body.CurrentState(1).Name, body.GetLayerWeight(1), body.CurrentState(2).Name, body.GetLayerWeight(2)));
        animator.DisableLayers();
        animator.DisableLayers();
        Assert.Equal(0, body.GetLayerWeight(2));
        animator.EnableLayers();
        Assert.Equal(0.7f, body.GetLayerWeight(2));
    }

    [Fact]
    public void Animation_duration_depends_on_ability_speed()
    {
        int ends = 0;
        float length = animator.GetAnimationDurationInSeconds("Punch");
        Assert.Equal(0.45f, length);
        body.SetFloat("AbilitySpeed", 2);
        Assert.Equal(length / 2, animator.GetAnimationDurationInSecondsDetailed("Punch"));
        body.SetFloat("AbilitySpeed", 0);
        Assert.Equal(length, animator.GetAnimationDurationInSecondsDetailed("Punch"));
        animator.PlayAnim("Punch", doOnEnd: () => ends++);
        TestInput.Wait(0.4);
        Assert.Equal(0, ends);
        TestInput.Wait(0.1);
        Assert.Equal(1, ends);
    }

    [Fact]
    public void Hero_who_stops_running_catches_his_weight()
    {
        var charAnimator = body.Object.Add<CharAnimator>();
        charAnimator.SetAnimation(AnimationType.Run);
        TestInput.Wait(0.1);
        charAnimator.SetAnimation(AnimationType.Idle);
        TestInput.Wait(0.1);
        Assert.Equal("Stop", body.CurrentState().Name);
        TestInput.Wait(0.6);
        Assert.Equal("Idle", body.CurrentState().Name);
    }

    [Fact]
    public void Death_animation_ends_only_if_interrupted()
    {
        var charAnimator = body.Object.Add<CharAnimator>();
        charAnimator.SetAnimation(AnimationType.Run);
        TestInput.Wait(0.1);
        Assert.Equal("Running", body.CurrentState().Name);
        charAnimator.SetAnimation(AnimationType.Death);
        charAnimator.SetAnimation(AnimationType.Idle);
        TestInput.Wait(0.1);
        Assert.StartsWith("Death", body.CurrentState().Name);
        charAnimator.SetAnimation(AnimationType.Idle, interrupt: true);
        TestInput.Wait(0.1);
        Assert.Equal("Idle", body.CurrentState().Name);
    }
}
