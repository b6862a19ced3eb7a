namespace Game;

/// <summary>One line on a page: what it is for and what it costs; after each deed, what that took and gave.</summary>
public sealed class PurposeLine : Component
{
    private const float GathersFor = 0.35f, TellsFor = 7;

    public Label text = null!;

    /// <summary>The key of its words.</summary>
    public string says = "";

    /// <summary>What is paid out here is told, too, if nothing was taken for it.</summary>
    public bool givesForNothing;

    /// <summary>The page still shows the deed: what it gave is told afterwards.</summary>
    internal bool Waits
    {
        get;
        set
        {
            field = value;
            TellSoon();
        }
    }

    private readonly OrderedDictionary<CurrencyType, long> changes = [];
    private int power;
    private Call tells, returns;

    protected override void Activated()
    {
        ST.CurrencyManager.OnCurrencyChange += Count;
        if (ST.GameplayManager.Alive())
            ST.GameplayManager.OnHeroPowerChange += Count;
        Forget();
        SayPurpose();
    }

    private void SayPurpose() => text.Text = says.Length > 0 ? ST.Text(says) : "";

    protected override void Deactivated()
    {
        if (ST.CurrencyManager.Alive())
            ST.CurrencyManager.OnCurrencyChange -= Count;
        if (ST.GameplayManager.Alive())
            ST.GameplayManager.OnHeroPowerChange -= Count;
        tells.Cancel();
        returns.Cancel();
    }

    private void Count(CurrencyType currency, long before, long after)
    {
        changes[currency] = changes.GetValueOrDefault(currency) + after - before;
        TellSoon();
    }

    private void Count(int before, int after)
    {
        power += after - before;
        TellSoon();
    }

    /// <summary>One deed moves several things, some of them a moment later.</summary>
    private void TellSoon()
    {
        tells.Cancel();
        tells = Calls.After(this, GathersFor, Tell, realTime: true);
    }

    private void Tell()
    {
        if (Waits)
            return;
        string took = string.Join("  ", from change in changes where change.Value < 0 select CraftingTools.Line(change.Key, -change.Value));
        var gains = (from change in changes where change.Value > 0 select CraftingTools.Line(change.Key, change.Value)).ToList();
        if (power > 0)
            gains.Insert(0, $"<sprite name=\"heroPower\"> {ST.FormatNumber(power)}");
        string gave = string.Join("  ", gains);
        Forget();
        // Coins that fly in from the world are not this page's doing.
        if (took.Length == 0 && !(givesForNothing && gave.Length > 0))
            return;
        text.Text = (took, gave) switch
        {
            (_, "") => ST.Text("page_took", took),
            ("", _) => ST.Text("page_gave", gave),
            _ => ST.Text("page_took_and_gave", took, gave),
        };
        Tweens.Stop(text);
        text.Transform.LocalScale = System.Numerics.Vector3.One;
        text.Transform.TweenPunchScale(new(0.08f), 0.35).RealTime();
        returns.Cancel();
        returns = Calls.After(this, TellsFor, SayPurpose, realTime: true);
    }

    private void Forget()
    {
        changes.Clear();
        power = 0;
    }
}
