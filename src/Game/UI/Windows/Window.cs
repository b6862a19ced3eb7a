using System.Collections;

namespace Game;

/// <summary>
/// Base class of all windows. Handles opening, closing and the close button.
/// Derived classes define the animations. Most windows derive from <see cref="PanelWindow"/>.
/// </summary>
public abstract class Window : Component
{
    public Button? closeButton;

    /// <summary>What happens in the world while the window is open. Pages with <c>PageSides</c> protect the hero in any case.</summary>
    public WhileOpen whileOpen;

    /// <summary>
    /// Whether everything in the window runs on real time. All windows do. Otherwise a window that opens while the game is stopped would stay invisible.
    /// </summary>
    public bool IgnoreTimeScale = true;

    protected override bool UsesRealTime => IgnoreTimeScale;

    /// <summary>Whether the window has started to close. Its buttons no longer work then.</summary>
    [NotAuthored] public bool isDone;

    /// <summary>Raised when the window has closed, just before it is hidden or destroyed.</summary>
    public Event OnClose = new();

    /// <summary>Contains everything that the player can click.</summary>
    protected abstract CanvasGroup Content { get; }

    /// <summary>The area next to the window that closes it when clicked, or null if there is none.</summary>
    protected abstract Button? OutsideButton { get; }

    /// <summary>Whether closing the window hides it instead of destroying it, so that it can be shown again.</summary>
    protected virtual bool IsKept => false;

    protected virtual string? CloseSound => "Close";

    /// <summary>Additional sound when the player closes the window with a click, or null.</summary>
    protected virtual string? TouchSound => null;

    /// <summary>Plays the opening animation. The player can use the window when this has finished.</summary>
    protected abstract IEnumerator Appear();

    /// <summary>Starts the closing animation and returns its duration in seconds.</summary>
    protected abstract float Disappear();

    /// <summary>Called once, when the window starts to close.</summary>
    protected virtual void Closing() { }

    /// <summary>Opens the window. Run this as a routine. Most windows do that themselves when they are created.</summary>
    public IEnumerator Show()
    {
        isDone = false;
        HoldWorld();
        yield return Appear();
        // If the window has been open before, its buttons already have this handler.
        foreach (var button in (ReadOnlySpan<Button?>)[closeButton, OutsideButton])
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
            ST.AudioManager.OrNull()?.PlaySound(sound, isForced: true);
        // Disable the buttons. Otherwise the player could still pay for something that the closing window won't deliver.
        Content.Interactable = false;
        Closing();
        float seconds = Disappear();
        if (seconds > 0)
            this.CallAfter(End, seconds);
        else
            End();
    }

    private void HoldWorld()
    {
        if (ST.UIManager.OrNull() is not { } ui)
            return;
        ui.windows.While(this);
        if (whileOpen == WhileOpen.PauseOrProtectHero && ST.GameplayManager.OrNull()?.Rules.waitsForMenu == true)
            Time.Stopped.While(this);
        // In play mode, such a window doesn't protect the hero. Bosses become easier to damage over time, so the player could otherwise sit out a fight.
        else if (whileOpen == WhileOpen.ProtectHero || whileOpen == WhileOpen.PauseOrProtectHero && !ui.uiHidden)
            ui.coveredByWindow.While(this);
    }

    private void CloseByTouch()
    {
        if (!isDone && TouchSound is { } sound)
            ST.AudioManager.OrNull()?.PlaySound(sound, isForced: true);
        Close();
    }

    private void End()
    {
        OnClose.Raise();
        if (IsKept)
            Object.Active = false;
        else
            Object.Destroy();
    }
}

/// <summary>What happens in the world while a <see cref="Window"/> is open.</summary>
public enum WhileOpen
{
    /// <summary>Everything continues. The hero keeps fighting and can be attacked.</summary>
    Continue,

    /// <summary>The hero can neither act nor be attacked.</summary>
    ProtectHero,

    /// <summary>The game is paused if the current game mode pauses for menus. Otherwise the hero is protected, but only in menu mode.</summary>
    PauseOrProtectHero,
}
