namespace Game;

/// <summary>Shows the hero's active effects and cooldowns as two rows of icons, one for each <see cref="AuraType"/>.</summary>
public class AuraTracker : Component
{
    public float auraUpdateInterval = 0.5f;

    [NotAuthored] public readonly Dictionary<string, ActiveAura> activeAuras = [];
    private readonly List<string> expired = [];
    private float auraUpdateTimer;
    private AuraTrackerPanel? panel;

    /// <summary>Whether the panel is hidden. Stored here because the panel may not exist yet.</summary>
    private bool isHidden;

    public sealed class ActiveAura(AuraType auraType, string key, AuraContainer container)
    {
        public readonly AuraType auraType = auraType;

        /// <summary>Not used by the game.</summary>
        public readonly string key = key;
        public readonly AuraContainer auraContainerInstance = container;

        /// <summary>Time at which the countdown started, or null if the aura has none and stays until it is removed.</summary>
        public double? startTime;
        public float duration;
        public int stacks;

        /// <summary>Whether the countdown continues while the game is paused.</summary>
        public bool inRealTime;
    }

    private static Options Options => SaveManager.options;

    private static bool IsOn(AuraType type) => Options.auraTrackersOn && !(type == AuraType.Buff ? Options.hideBuffTrackers : Options.hideCooldownTrackers);

    private static string KeyOf(string key, int? index) => index is { } number ? $"{number}_{key}" : key;

    private static double Now(bool inRealTime) => inRealTime ? Time.RealNow : Time.Now;

    /// <summary>Shows an aura, or refreshes it if it is already shown. Does nothing if the player has turned off auras of this type.</summary>
    /// <param name="key">Identifies the source and determines the icon and title. Examples: "Talent_12", "Item_74".</param>
    /// <param name="duration">Seconds until the aura disappears, or 0 for no countdown.</param>
    /// <param name="index">Distinguishes several auras of the same source.</param>
    public void AddAuraTracker(
        AuraType auraType, string key, int stacks = 0, float duration = 0, string suffixTextAddition = "", int? index = null, string titleOverride = "",
        bool inRealTime = false)
    {
        if (!IsOn(auraType) || Panel is not { } trackerPanel)
            return;
        string id = KeyOf(key, index);
        if (!activeAuras.TryGetValue(id, out var aura))
        {
            var look = ContentDatabase.GetDataFromKey(key);
            string title = titleOverride.Length > 0 ? titleOverride : suffixTextAddition.Length > 0 ? $"{look.name} {suffixTextAddition}" : look.name;
            var created = trackerPanel.auraContainerPrefab.Instantiate(trackerPanel.GridOf(auraType));
            created.Object.Active = true;
            created.SetBubbleText(auraType == AuraType.Cooldown ? ST.Text("cooldown_of_x", title) : title);
            created.SetIcon(look.icon, look.fallback);
            created.SetAuraType(auraType);
            activeAuras[id] = aura = new(auraType, id, created);
        }
        aura.inRealTime = inRealTime;
        if (duration > 0)
        {
            aura.startTime = Now(inRealTime);
            aura.duration = duration;
        }
        aura.auraContainerInstance.SetCooldownText(duration > 0 ? (int)MathF.Ceiling(duration) : 0, duration > 0 ? 1 : 0, duration > 0, inRealTime);
        SetStacks(aura, stacks);
    }

    public void RemoveAuraTracker(string key, int? index = null)
    {
        if (Options.auraTrackersOn && activeAuras.Remove(KeyOf(key, index), out var aura))
            aura.auraContainerInstance.Object.Destroy();
    }

    public bool IsAuraActive(string key, int? index = null) => activeAuras.ContainsKey(KeyOf(key, index));

    public void UpdateStacks(string key, int stacks, int? index = null)
    {
        if (Options.auraTrackersOn && activeAuras.TryGetValue(KeyOf(key, index), out var aura))
            SetStacks(aura, stacks);
    }

    /// <param name="duration">Seconds until the aura disappears. 0 ends it.</param>
    public void UpdateCooldown(string key, float duration, int? index = null)
    {
        if (!Options.auraTrackersOn || !activeAuras.TryGetValue(KeyOf(key, index), out var aura))
            return;
        aura.startTime = Now(aura.inRealTime);
        aura.duration = duration;
        aura.auraContainerInstance.SetCooldownText(duration > 0 ? (int)MathF.Ceiling(duration) : 0, duration > 0 ? 1 : 0, duration > 0, aura.inRealTime);
    }

    /// <summary>Fades in the panel.</summary>
    public void Show()
    {
        isHidden = false;
        panel?.Show(true);
    }

    public void Hide()
    {
        isHidden = true;
        panel?.Show(false);
    }

    /// <summary>Removes auras that the player has turned off. After the player turns them on again, each one reappears the next time it is added.</summary>
    public void OptionsChanged()
    {
        foreach (var type in Enum.GetValues<AuraType>())
            if (!IsOn(type))
                ClearTrackersByType(type);
    }

    protected override void Frame()
    {
        if (!Options.auraTrackersOn || activeAuras.Count == 0 || (auraUpdateTimer += Time.Step) < auraUpdateInterval)
            return;
        auraUpdateTimer = 0;
        expired.Clear();
        foreach (var (key, aura) in activeAuras)
        {
            if (aura.startTime is not { } start)
                continue;
            float remaining = aura.duration - (float)(Now(aura.inRealTime) - start);
            if (remaining <= 0)
                expired.Add(key);
            else
                aura.auraContainerInstance.SetCooldownText((int)MathF.Ceiling(remaining), remaining / aura.duration, updateAnimation: false, aura.inRealTime);
        }
        foreach (string key in expired)
            RemoveAuraTracker(key);
    }

    protected override void Destroyed() => panel.OrNull()?.Object.Destroy();

    private AuraTrackerPanel? Panel
    {
        get
        {
            if (panel is not null || Templates.Get("AuraTrackerPanel") is not { } template)
                return panel;
            panel = template.Instantiate(ST.UIManager.MainCanvasRect).Get<AuraTrackerPanel>();
            if (isHidden)
                panel?.Show(false);
            return panel;
        }
    }

    private static void SetStacks(ActiveAura aura, int stacks)
    {
        aura.stacks = stacks;
        aura.auraContainerInstance.SetStackText(stacks);
    }

    private void ClearTrackersByType(AuraType type)
    {
        foreach (var (key, aura) in activeAuras.Where(a => a.Value.auraType == type).ToArray())
        {
            activeAuras.Remove(key);
            aura.auraContainerInstance.Object.Destroy();
        }
    }
}

/// <summary>The panel with the icons of the <see cref="AuraTracker"/>.</summary>
public class AuraTrackerPanel : Component
{
    public CanvasGroup canvasGroup = null!;
    public AuraContainer auraContainerPrefab = null!;
    public RectTransform buffs = null!;
    public RectTransform cooldowns = null!;

    public RectTransform GridOf(AuraType type) => type == AuraType.Buff ? buffs : cooldowns;

    public void Show(bool isShown)
    {
        Tweens.Stop(canvasGroup);
        canvasGroup.Alpha = 0;
        canvasGroup.Interactable = canvasGroup.BlocksTouches = isShown;
        if (isShown)
            canvasGroup.TweenAlpha(1, 0.3);
    }
}
