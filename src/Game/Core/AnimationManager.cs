namespace Game;

/// <summary>
/// Runs delayed calls. Components use this class through <c>ST.CallAfter</c> and similar methods. A call is canceled when its owner's object is destroyed.
/// Tags are shared by all owners. Numbers below 1 and empty strings stand for no tag.
/// </summary>
public class AnimationManager : Component
{
    /// <summary>Added to numeric tags, so that they can't be confused with the IDs of other calls in the engine.</summary>
    private const int FirstId = 3131;

    protected override void Created() => RootManager.animManager = this;

    public static void CallAfterByExtension(
        Component? owner, Action? action, float duration, int animTag = -1, bool isTimeScaleDependent = true) =>
        Calls.After(owner, duration, action, !isTimeScaleDependent, IdOf(animTag));

    public static void CallAfterByExtension(
        Component? owner, Action? action, float duration, string animTag, bool isTimeScaleDependent = true) =>
        Calls.After(owner, duration, action, !isTimeScaleDependent, animTag);

    /// <summary>Cancels all waiting calls with this tag.</summary>
    public static void StopCallByExtension(int animTag) => Calls.Cancel(IdOf(animTag));

    public static void StopCallByExtension(string animTag) => Calls.Cancel(animTag);

    /// <summary>Not used by the game.</summary>
    public static void ForceCompleteByTag(int animTag) => Calls.RunNow(IdOf(animTag));

    /// <summary>Immediately runs all waiting calls with this tag.</summary>
    public static void ForceCompleteByTag(string animTag) => Calls.RunNow(animTag);

    private static CallId IdOf(int tag) => tag > 0 ? tag + FirstId : default(CallId);
}
