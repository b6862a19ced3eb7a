namespace Game.Tests;

/// <summary>Helpers for tests of windows. Import them with <c>using static</c>.</summary>
internal static class WindowHelper
{
    public static long AmountOf(CurrencyType currency) => ST.CurrencyManager.GetAmount(currency);

    public static void SetAmount(CurrencyType currency, long amount) => ST.CurrencyManager.SetAmount(currency, amount, triggerEvent: false);

    /// <summary>Opens a window and waits until it can be used.</summary>
    public static T Open<T>(Action open) where T : Component
    {
        open();
        TestInput.WaitUntil(() => Scene.FindFirst<T>().Alive());
        TestInput.Wait(1.2);
        return Scene.FindFirst<T>()!;
    }

    /// <summary>Clicks the button with this index in the topmost pop-up.</summary>
    public static void ClickPopUpButton(int button)
    {
        TestInput.Wait(1);
        TestInput.Click(ST.UIManager.OverlayCanvasRect.Object.GetAllInChildren<GenericPopUp>().Last().buttons[button].Object);
        TestInput.Wait(0.2);
    }
}
