using System.Numerics;

namespace Game;

/// <summary>The visible parts of a building site, and the trigger area that opens the building's prompt.</summary>
public class WorldBuildingInteract : Component
{
    /// <summary>Renderers with this name always keep their own material.</summary>
    private const string FixedMaterialName = "Ignore";

    private const float BarMargin = 0.5f;
    private const double CompleteVfxSeconds = 4, Endless = 9999;

    /// <summary>The building that this object belongs to, found among its parents.</summary>
    [NotAuthored] public WorldBuilding bindToBuilding = null!;

    /// <summary>Not used by the code.</summary>
    public Collider triggerCollider = null!;

    /// <summary>Not used by the code: ring on the ground that marks the trigger area.</summary>
    public GroundShape areaIndicator = null!;

    /// <summary>Icon above the empty site. Hidden as soon as construction starts.</summary>
    public SpriteRenderer icon = null!;

    public Transform buildingModelParent = null!;
    public WorldLabel text = null!;
    public WorldLabel levelText = null!;
    public WorldLabel progressText = null!;
    public ParticleSystem underConstructionVfx = null!;
    public ParticleSystem constructionCompleteVfx = null!;
    public Collider obstacleCollider = null!;

    /// <summary>Frame of the progress bar. The bar fills along its local z axis.</summary>
    public GroundShape progressBarBorder = null!;
    public GroundShape progressBarFill = null!;
    public IncomeCollectController incomeCollectController = null!;

    /// <summary>Length of the fill at 100%.</summary>
    [NotAuthored] public float progressFillValue;

    public Event OnInteract = new();

    protected override void Created()
    {
        bindToBuilding = GetInParents<WorldBuilding>()!;
        SetupBar();
        obstacleCollider.Enabled = false;
        ShowProgress(false);
        underConstructionVfx.Object.Active = constructionCompleteVfx.Object.Active = false;
        EnableChest(false);
    }

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.IsHero())
            OnInteract.Raise();
    }

    public void SetupBar()
    {
        var border = progressBarBorder.Size;
        progressFillValue = border.Y - BarMargin;
        progressBarFill.Transform.LocalPosition = new(0, 0, BarMargin / 2);
        progressBarFill.Size = new(border.X - BarMargin, 0);
    }

    public void ShowProgress(bool show) => progressBarBorder.Object.Active = progressText.Object.Active = show;

    /// <param name="progress">Fraction (0 to 1) of the construction that is completed.</param>
    public void SetProgress(float progress)
    {
        progressBarFill.Size = new(progressBarFill.Size.X, progressFillValue * progress);
        progressText.Text = $"{progress * 100:F1}%";
    }

    public void EnableConstructionVfx(bool withMaterial)
    {
        Show(underConstructionVfx);
        if (withMaterial)
            Paint(ST.GameplayManager.buildingsController.GetConstructionMaterial());
        Tweens.Stop(buildingModelParent);
        buildingModelParent.TweenShakeScale(new(0.015f), Endless, 3, 90);
        buildingModelParent.TweenShakePosition(new(0.025f), Endless, 1, 90);
    }

    public void RemoveEffects()
    {
        Hide(underConstructionVfx);
        Paint(ST.GameplayManager.buildingsController.GetDefaultMaterial());
        Tweens.Stop(buildingModelParent);
        buildingModelParent.TweenScale(1, 0.5).From(0.8f).Ease(Ease.OutBack);
        buildingModelParent.LocalPosition = Vector3.Zero;
    }

    public void PlayConstructionCompleteVfx()
    {
        Show(constructionCompleteVfx);
        this.CallAfter(() => Hide(constructionCompleteVfx), (float)CompleteVfxSeconds);
    }

    private void Paint(Material? material)
    {
        foreach (var renderer in buildingModelParent.Object.GetAllInChildren<Renderer>())
            if (renderer.Name != FixedMaterialName)
                renderer.SetAllMaterials(material);
    }

    private static void Show(ParticleSystem effect)
    {
        effect.Object.Active = true;
        effect.Play();
    }

    private static void Hide(ParticleSystem effect)
    {
        effect.StopAndClear();
        effect.Object.Active = false;
    }

    public void EnableChest(bool show) => incomeCollectController.Object.Active = show;

    public void PickedUp() => bindToBuilding.IncomePickedUp();
}
