namespace Game;

/// <summary>A card with an upgrade that the player can choose.</summary>
public class ERTemporaryUpgradeHolder : Component
{
    public RectTransform hoverTransform = null!;

    /// <summary>Background of the card. Its color shows the type of upgrade.</summary>
    public Image ground = null!;
    public Image titleBg = null!;
    public Label kindText = null!;
    public Label titleText = null!;

    /// <summary>Shown if the hero doesn't have this upgrade yet.</summary>
    public SceneObject newTitle = null!;
    public Image icon = null!;
    public Label description = null!;

    /// <summary>One star for each level.</summary>
    public Image[] stars = [];
    public Image coverFlash = null!;
    public SceneObject glow = null!;
    public Button button = null!;

    /// <summary>Shows the upgrade that this one can evolve with, if the hero already has it.</summary>
    public RectTransform evoMatchRectTransform = null!;
    public PickedTemporaryUpgrade evoMatch = null!;
    public List<SceneObject> enableOnEvolved = [];
    public List<SceneObject> disableOnEvolved = [];

    private ERTemporaryAbilityData? matchedData;

    public void SetAbility(EternalRiftTemporaryUpgrade upgrade, bool interactable, Action onClick)
    {
        var rift = ST.GameplayManager.eternalRiftController;
        var upgrades = rift.temporaryAbilityController;
        var kind = upgrades.GetTemporaryUpgradeType(upgrade);
        bool isEvolved = kind == EternalRiftTemporaryUpgradeType.EvolvedAbility;
        int level = upgrades.temporaryUpgradeLevels.GetValueOrDefault(upgrade);
        titleText.Text = upgrades.GetTemporaryUpgradeName(upgrade);
        description.Text = level > 0
            ? upgrades.GetTemporaryUpgradeDescriptionForLevelIncrease(upgrade)
            : upgrades.GetTemporaryUpgradeDescriptionForBase(upgrade);
        icon.Sprite = upgrades.GetTemporaryUpgradeIcon(upgrade);
        (titleBg.Sprite, ground.Panel, kindText.Text) = kind switch
        {
            EternalRiftTemporaryUpgradeType.Ability => (rift.EternalRiftData.abilityUpgradeTitleBg, "CardTeal", ST.Text("rift_upgrade_ability")),
            EternalRiftTemporaryUpgradeType.StatAmp => (rift.EternalRiftData.statUpgradeTitleBg, "CardAmber", ST.Text("rift_upgrade_stat")),
            _ => (rift.EternalRiftData.evolvedUpgradeTitleBg, "CardViolet", ST.Text("rift_upgrade_evolution")),
        };
        matchedData = isEvolved ? null : upgrades.GetTemporaryUpgradeEvolveMatchData(upgrade, checkIfMatchObtained: true);

        newTitle.Active = false;
        if (interactable)
            Animate(level == 0);
        for (int i = 0; i < stars.Length; i++)
            stars[i].Object.Active = i <= level;
        if (level < stars.Length)
            stars[level].TweenAlpha(1, 0.25).From(0).Loops(-1, LoopMode.BackAndForth).RealTime();
        disableOnEvolved.ForEach(part => part.Active = !isEvolved);
        enableOnEvolved.ForEach(part => part.Active = isEvolved);
        button.Interactable = interactable;
        button.Click.Clear();
        button.Click.Add(onClick);
    }

    private void Animate(bool isNew)
    {
        if (isNew)
            this.CallAfter(() =>
            {
                newTitle.Active = true;
                newTitle.Transform.TweenScale(1, 0.4).From(0).Ease(Ease.OutBack).RealTime();
            }, 1.25f, isTimeScaleDependent: false);
        hoverTransform.TweenAnchoredY(hoverTransform.AnchoredPosition.Y + Rng.Between(5, 8), Rng.Between(0.4f, 0.6f)).Ease(Ease.InOutSine)
            .Loops(-1, LoopMode.BackAndForth).RealTime();
    }

    /// <summary>Shows the upgrade that this one can evolve with, or nothing if there is none.</summary>
    public void SetEvoPair(ERTemporaryAbilityData? match)
    {
        evoMatchRectTransform.Object.Active = match is not null;
        if (match is null)
            return;
        (evoMatch.icon.Sprite, evoMatch.outline.Color) = (match.icon, EternalRiftTemporaryAbilityController.GetTemporaryUpgradeTypeColor(match.upgradeType));
        evoMatch.Transform.TweenScale(1.2f, 1).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth).RealTime();
    }

    public void OnScrollComplete() => SetEvoPair(matchedData);

    public void Flash()
    {
        coverFlash.Object.Active = glow.Active = true;
        Transform.TweenScale(1, 0.6).From(0.75f).Ease(Ease.OutBack).RealTime();
        coverFlash.TweenAlpha(0, 0.26).From(1).RealTime();
    }
}
