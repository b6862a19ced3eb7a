namespace Workshop;

public sealed partial class InterfaceShowcase
{
    public void Labyrinth()
    {
        ST.GameplayManager.playerLevelController.playerLevel = 60;
        ST.SaveManager.playerProgressData.labyrinthData.completedLevels[1] = 3;
        UI.OpenLabyrinthPanel();
    }

    /// <summary>Shows all affixes and anomalies. The first one is expanded.</summary>
    public void Affixes()
    {
        var row = SceneObject.Create("Affixes", Transform, typeof(RectTransform)).Add<GridGroup>();
        ((RectTransform)row.Transform).Size = new(700, 300);
        row.CellSize = new(96, 96);
        row.Spacing = new(30, 30);
        row.Columns = 5;
        foreach (var affix in Enum.GetValues<AffixController.AffixType>())
            AddChip().SetData(affix);
        foreach (var anomaly in Enum.GetValues<BossTowerController.AnomalyType>())
            AddChip().SetData(anomaly);
        this.CallAfter(row.Object.GetInChildren<AffixContainerController>()!.Expand, 0.2f);

        AffixContainerController AddChip() => Templates.Get("AffixChip")!.Instantiate(row.Transform).Get<AffixContainerController>()!;
    }
}
