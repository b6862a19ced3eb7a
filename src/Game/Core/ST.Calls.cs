namespace Game;

public static partial class ST
{
    /// <summary>Runs an action once after a while, unless the owner is gone by then.</summary>
    public static void CallAfter(Component? owner, Action? action, float duration, int tag = -1, bool isTimeScaleDependent = true) =>
        AnimationManager.CallAfterByExtension(owner, action, duration, tag, isTimeScaleDependent);

    public static void CallAfterStringTag(
        Component? owner, Action? action, float duration, string tag, bool isTimeScaleDependent = true) =>
        AnimationManager.CallAfterByExtension(owner, action, duration, tag, isTimeScaleDependent);

    /// <summary>Drops every waiting call with the tag, whatever its owner.</summary>
    public static void StopCall(Component? owner, int tag) => AnimationManager.StopCallByExtension(tag);

    public static void StopCall(Component? owner, string tag) => AnimationManager.StopCallByExtension(tag);

    /// <summary>Runs every waiting call with the tag now, whatever its owner.</summary>
    public static void ForceCompleteCall(Component? owner, int tag) => AnimationManager.ForceCompleteByTag(tag);

    public static void ForceCompleteCall(Component? owner, string tag) => AnimationManager.ForceCompleteByTag(tag);
}
