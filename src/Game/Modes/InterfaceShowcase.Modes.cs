namespace Game;

public sealed partial class InterfaceShowcase
{
    public void ProvingGrounds()
    {
        var record = ST.SaveManager.playerProgressData.provingGroundsData;
        record.SetHeroicMode(true);
        (record.highestWave, record.lastCheckPoint) = (47, 40);
        UI.OpenProvingGroundsPanel();
    }

    public void ProvingGroundsEnd() => UI.OpenProvingGroundsEndUi(41, 47, 40, 40, 1260, null);
}
