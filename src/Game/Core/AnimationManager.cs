namespace Game;

/// <summary>
/// Delayed calls of the game; components ask for them by <c>ST.CallAfter</c> and its like. A call ends with its owner's object.
/// Tags are shared by all owners: a number above 0 or a text names the call, anything else leaves it without a name.
/// </summary>
public partial class AnimationManager : Component
{
    /// <summary>Keeps the game's numbers apart from those of the engine's other users.</summary>
    private const int FirstId = 3131;

    protected override void Created() => RootManager.animManager = this;

    public static void CallAfterByExtension(
        Component? owner, Action? action, float duration, int animTag = -1, bool isTimeScaleDependent = true) =>
        Calls.After(owner, duration, action, !isTimeScaleDependent, IdOf(animTag));

    public static void CallAfterByExtension(
        Component? owner, Action? action, float duration, string animTag, bool isTimeScaleDependent = true) =>
        Calls.After(owner, duration, action, !isTimeScaleDependent, animTag);

    /// <summary>Drops the waiting calls of a tag.</summary>
    public static void StopCallByExtension(int animTag) => Calls.Cancel(IdOf(animTag));

    public static void StopCallByExtension(string animTag) => Calls.Cancel(animTag);

    /// <summary>Runs the waiting calls of a tag now.</summary>
    public static void ForceCompleteByTag(int animTag) => Calls.RunNow(IdOf(animTag));

    public static void ForceCompleteByTag(string animTag) => Calls.RunNow(animTag);

    private static CallId IdOf(int tag) => tag > 0 ? tag + FirstId : default(CallId);
}
