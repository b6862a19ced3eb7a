namespace Game;

/// <summary>
/// A line that explains what a page is for and what it costs. After an action, it shows for a few seconds what the player has paid and received.
/// </summary>
public sealed class PurposeLine : Component
{
    private const float ResultDelay = 0.35f, ResultSeconds = 7;
    private static readonly List<PurposeLine> active = [];

    public Label text = null!;

    /// <summary>Key of the text that explains the page.</summary>
    public string says = "";

    /// <summary>Whether to also show gains that cost nothing.</summary>
    public bool givesForNothing;

    /// <summary>Whether to wait before showing costs and gains. Set by the page while it animates the result of an action.</summary>
    internal bool Waits
    {
        get;
        set
        {
            field = value;
            ShowResultSoon();
        }
    }

    /// <summary>Whether an open page or window has such a line.</summary>
    internal static bool IsAnyShown => active.Count > 0;

    private readonly OrderedDictionary<CurrencyType, long> changes = [];
    private int power;
    private Call resultCall, purposeCall;

    protected override List<PurposeLine> ActiveList => active;

    protected override void Activated()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, OnChange);
        if (ST.GameplayManager.Alive())
            ST.GameplayManager.OnHeroPowerChange.While(this, OnChange);
        ClearChanges();
        ShowPurpose();
    }

    private void ShowPurpose() => text.Text = says.Length > 0 ? ST.Text(says) : "";

    protected override void Deactivated()
    {
        resultCall.Cancel();
        purposeCall.Cancel();
    }

    private void OnChange(CurrencyType currency, long before, long after)
    {
        changes[currency] = changes.GetValueOrDefault(currency) + after - before;
        ShowResultSoon();
    }

    private void OnChange(int before, int after)
    {
        power += after - before;
        ShowResultSoon();
    }

    /// <summary>
    /// Shows what the player has paid and received. Waits a moment first, because one action can change several currencies one after another.
    /// </summary>
    private void ShowResultSoon()
    {
        resultCall.Cancel();
        resultCall = Calls.After(this, ResultDelay, ShowResult, realTime: true);
    }

    private void ShowResult()
    {
        if (Waits)
            return;
        string paid = string.Join("  ", from change in changes where change.Value < 0 select CraftingTools.Line(change.Key, -change.Value));
        var gains = (from change in changes where change.Value > 0 select CraftingTools.Line(change.Key, change.Value)).ToList();
        if (power > 0)
            gains.Insert(0, $"<sprite name=\"heroPower\"> {ST.FormatNumber(power)}");
        string received = string.Join("  ", gains);
        ClearChanges();
        // Ignore gains from elsewhere, such as coins that are still flying in from the world.
        if (paid.Length == 0 && !(givesForNothing && received.Length > 0))
            return;
        text.Text = (paid, received) switch
        {
            (_, "") => ST.Text("page_took", paid),
            ("", _) => ST.Text("page_gave", received),
            _ => ST.Text("page_took_and_gave", paid, received),
        };
        Tweens.Stop(text);
        text.Transform.LocalScale = System.Numerics.Vector3.One;
        text.Transform.TweenPunchScale(new(0.08f), 0.35).RealTime();
        purposeCall.Cancel();
        purposeCall = Calls.After(this, ResultSeconds, ShowPurpose, realTime: true);
    }

    private void ClearChanges()
    {
        changes.Clear();
        power = 0;
    }
}
