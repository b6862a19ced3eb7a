using System.Collections;

namespace Game;

/// <summary>
/// What all windows share: they come, react once they are there, close once, and are gone.
/// A class of its own says how it moves; <see cref="PanelWindow"/> is the usual one.
/// </summary>
public abstract partial class Window : Component
{
    public Button? closeButton;

    /// <summary>
    /// Runs on real time. All windows do: the game may be stopped at any moment by what lies below, and that can't be reached until this one has gone.
    /// </summary>
    public bool IgnoreTimeScale = true;

    /// <summary>Closing has begun; no button acts any more.</summary>
    [NotAuthored] public bool isDone;

    /// <summary>When the window has closed, just before it is gone.</summary>
    public event Action? OnClose;

    /// <summary>Everything that reacts to touches.</summary>
    protected abstract CanvasGroup Content { get; }

    /// <summary>A tap beside the window, or none.</summary>
    protected abstract Button? Beside { get; }

    /// <summary>Closed windows are hidden and may come again.</summary>
    protected virtual bool IsKept => false;

    protected virtual string? CloseSound => "Close";

    /// <summary>Only when the player closes it by a touch.</summary>
    protected virtual string? TouchSound => null;

    /// <summary>The entrance, until the window can be used.</summary>
    protected abstract IEnumerator Appear();

    /// <summary>Starts the exit and tells how long it takes.</summary>
    protected abstract float Disappear();

    /// <summary>Once, when it begins to close.</summary>
    protected virtual void Closing() { }

    /// <summary>For a routine of its own; windows that nobody shows show themselves.</summary>
    public IEnumerator Show()
    {
        isDone = false;
        ST.UIManager.OrNull()?.windows.While(this);
        yield return Appear();
        // The buttons may know the operation from an earlier opening.
        foreach (var button in (ReadOnlySpan<Button?>)[closeButton, Beside])
        {
            button?.Click.Remove(CloseByTouch);
            button?.Click.Add(CloseByTouch);
        }
        Content.Interactable = !isDone;
    }

    public void Close()
    {
        if (isDone)
            return;
        isDone = true;
        if (CloseSound is { } sound)
            ST.AudioManager?.PlaySound(sound, isForced: true);
        // What is paid now would buy nothing.
        Content.Interactable = false;
        Closing();
        float seconds = Disappear();
        if (seconds > 0)
            this.CallAfter(End, seconds, isTimeScaleDependent: !IgnoreTimeScale);
        else
            End();
    }

    private void CloseByTouch()
    {
        if (!isDone && TouchSound is { } sound)
            ST.AudioManager?.PlaySound(sound, isForced: true);
        Close();
    }

    protected Wait Pause(double seconds) => IgnoreTimeScale ? Wait.RealSeconds(seconds) : Wait.Seconds(seconds);

    private void End()
    {
        OnClose?.Invoke();
        if (IsKept)
            Object.Active = false;
        else
            Object.Destroy();
    }
}
