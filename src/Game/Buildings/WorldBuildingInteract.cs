using System.Numerics;

namespace Game;

/// <summary>What is seen of a building, and where the hero meets it.</summary>
public partial class WorldBuildingInteract : Component
{
    /// <summary>What wears no other material.</summary>
    private const string Untouched = "Ignore";

    private const float Margin = 0.5f;
    private const double Celebration = 4, Endless = 9999;

    /// <summary>Found above it.</summary>
    [NotAuthored] public WorldBuilding bindToBuilding = null!;

    public Collider triggerCollider = null!;

    /// <summary>Shows where it can be touched.</summary>
    public GroundShape areaIndicator = null!;

    /// <summary>The sign over a site on which nothing stands yet.</summary>
    public SpriteRenderer icon = null!;

    public Transform buildingModelParent = null!;
    public WorldLabel text = null!;
    public WorldLabel levelText = null!;
    public WorldLabel progressText = null!;
    public ParticleSystem underConstructionVfx = null!;
    public ParticleSystem constructionCompleteVfx = null!;
    public Collider obstacleCollider = null!;

    /// <summary>Both lie along their forward axis.</summary>
    public GroundShape progressBarBorder = null!;
    public GroundShape progressBarFill = null!;
    public IncomeCollectController incomeCollectController = null!;

    /// <summary>The length of a full bar.</summary>
    [NotAuthored] public float progressFillValue;

    public event Action? OnInteract;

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
            OnInteract?.Invoke();
    }

    // The bar.

    public void SetupBar()
    {
        var border = progressBarBorder.Size;
        progressFillValue = border.Y - Margin;
        progressBarFill.Transform.LocalPosition = new(0, 0, Margin / 2);
        progressBarFill.Size = new(border.X - Margin, 0);
    }

    public void ShowProgress(bool show) => progressBarBorder.Object.Active = progressText.Object.Active = show;

    /// <param name="progress">0 to 1.</param>
    public void SetProgress(float progress)
    {
        progressBarFill.Size = new(progressBarFill.Size.X, progressFillValue * progress);
        progressText.Text = $"{progress * 100:F1}%";
    }

    // Building and being finished.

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
        this.CallAfter(() => Hide(constructionCompleteVfx), (float)Celebration);
    }

    private void Paint(Material? material)
    {
        foreach (var renderer in buildingModelParent.Object.GetAllInChildren<Renderer>())
            if (renderer.Name != Untouched)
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

    // The chest.

    public void EnableChest(bool show) => incomeCollectController.Object.Active = show;

    public void PickedUp() => bindToBuilding.IncomePickedUp();
}
