using System.Globalization;
using System.Numerics;

namespace Game;

/// <summary>Window that lists the damage of the current fight by source. It also contains the armor test.</summary>
public class DamageDetailsPopUp : Component
{
    private const double Interval = 0.15;
    private const string PausePreference = "PauseGameToggleState";

    /// <summary>Not used by the code.</summary>
    public GenericPopUpBehaviour popUpBehaviour = null!;
    public Toggle pauseGameToggle = null!;
    public Label gamePausedText = null!;
    public Toggle enableSelfTickToggle = null!;

    /// <summary>Settings of the armor test. Shown while the test is on.</summary>
    public SceneObject selfTickGroup = null!;
    public TextInput intervalInputField = null!;
    public TextInput damageInputField = null!;
    public Toggle pureDamageToggle = null!;
    public Button orderByTotalDamageButton = null!;
    public Button orderByDpsButton = null!;
    public Image arrowIconOrderByTotal = null!;
    public Image arrowIconOrderByDps = null!;
    public DamageSourceContainer damageSourceContainerPrefab = null!;
    public RectTransform sourcesContainer = null!;
    public Label totalDamageText = null!;
    public Label durationText = null!;

    private readonly Dictionary<string, DamageSourceContainer> damageSourceContainers = [];
    private double lastUpdateTime;
    private DetailOrder detailOrder = DetailOrder.Dps;
    private DetailOrderDirection detailOrderDirection = DetailOrderDirection.Descending;

    public enum DetailOrder
    {
        TotalDamage = 0,
        Dps = 1,
    }

    public enum DetailOrderDirection
    {
        Ascending = 0,
        Descending = 1,
    }

    protected override void Created()
    {
        pauseGameToggle.SetSilently(Preferences.GetInt(PausePreference) == 1);
        pauseGameToggle.Changed.Add(isOn =>
        {
            Preferences.SetInt(PausePreference, isOn ? 1 : 0);
            ApplyPauseState(isOn);
        });
        ApplyPauseState(pauseGameToggle.IsOn);
        orderByTotalDamageButton.Click.Add(() => SetOrder(DetailOrder.TotalDamage));
        orderByTotalDamageButton.Object.Active = false;
        orderByDpsButton.Click.Add(() => SetOrder(DetailOrder.Dps));
        WireSelfTick();
        UpdateArrowIcons();
        ProcessCombatDetails();
    }

    private void WireSelfTick()
    {
        enableSelfTickToggle.SetSilently(SelfTick.IsOn);
        selfTickGroup.Active = SelfTick.IsOn;
        enableSelfTickToggle.Changed.Add(isOn => selfTickGroup.Active = SelfTick.IsOn = isOn);
        pureDamageToggle.SetSilently(SelfTick.IsPure);
        pureDamageToggle.Changed.Add(isOn => SelfTick.IsPure = isOn);
        intervalInputField.Text = SelfTick.Interval.ToString(TextCulture.Current);
        damageInputField.Text = SelfTick.Damage.ToString(CultureInfo.InvariantCulture);
        intervalInputField.FocusLost.Add(text =>
        {
            SelfTick.Interval = float.TryParse(text, NumberStyles.Float, TextCulture.Current, out float seconds) ? seconds : SelfTick.DefaultSelfTickInterval;
            intervalInputField.Text = SelfTick.Interval.ToString(TextCulture.Current);
        });
        damageInputField.FocusLost.Add(text =>
        {
            SelfTick.Damage = int.TryParse(text, CultureInfo.InvariantCulture, out int damage) ? damage : SelfTick.DefaultSelfTickDamage;
            damageInputField.Text = SelfTick.Damage.ToString(CultureInfo.InvariantCulture);
        });
    }

    private void ApplyPauseState(bool isPaused)
    {
        Time.Stopped.Set(this, isPaused);
        gamePausedText.Object.Active = isPaused;
    }

    protected override void Frame()
    {
        if (Time.Now - lastUpdateTime < Interval)
            return;
        lastUpdateTime = Time.Now;
        ProcessCombatDetails();
    }

    protected override void Destroyed() => Time.Stopped.Set(this, false);

    private void SetOrder(DetailOrder order)
    {
        bool becomesAscending = order == detailOrder && detailOrderDirection == DetailOrderDirection.Descending;
        detailOrder = order;
        detailOrderDirection = becomesAscending ? DetailOrderDirection.Ascending : DetailOrderDirection.Descending;
        UpdateArrowIcons();
        ProcessCombatDetails();
    }

    private void UpdateArrowIcons()
    {
        var rotation = detailOrderDirection == DetailOrderDirection.Descending ? Quaternion.Identity : Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI);
        arrowIconOrderByTotal.Transform.LocalRotation = arrowIconOrderByDps.Transform.LocalRotation = rotation;
        arrowIconOrderByTotal.Object.Active = detailOrder == DetailOrder.TotalDamage;
        arrowIconOrderByDps.Object.Active = detailOrder == DetailOrder.Dps;
    }

    private void ProcessCombatDetails()
    {
        if (ST.UIManager.headerController.OrNull()?.GetCombatDetails().OrNull() is not { } meter)
            return;
        float total = meter.GetTotalDamage() > 0 ? meter.GetTotalDamage() : 1;
        int seconds = meter.GetCombatDuration();
        // Sorting by total damage also sorts by damage per second, because all sources are divided by the same duration.
        var sources = detailOrderDirection == DetailOrderDirection.Descending
            ? meter.damageSources.OrderByDescending(s => s.Value)
            : meter.damageSources.OrderBy(s => s.Value);
        int index = 0;
        foreach (var (key, damage) in sources)
        {
            if (!damageSourceContainers.TryGetValue(key, out var row))
            {
                damageSourceContainers[key] = row = damageSourceContainerPrefab.Instantiate(sourcesContainer);
                row.Object.Active = true;
            }
            float percent = MathF.Round(Math.Clamp(damage / total * 100, 0, 100), 1);
            var look = ContentDatabase.GetDataFromKey(key);
            row.SetData(look.name, damage, damage / seconds, look.icon, percent, key, meter.damageHits.GetValueOrDefault(key), look.fallback);
            row.Transform.SiblingIndex = index++;
        }
        totalDamageText.Text = ST.Text("total_damage_x", ST.FormatNumber(meter.GetTotalDamage()));
        durationText.Text = ST.Text("duration_x", seconds);
    }
}
