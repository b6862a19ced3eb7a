namespace Game;

public partial class ProvingGroundsController : IGameMode
{
    public string Title => ST.Text("proving_grounds");

    public GameMode Kind => GameMode.ProvingGrounds;

    public ST.AssetLoadType Assets => ST.AssetLoadType.ProvingGrounds;

    public Trip TripToWaves() => new("ProvingGrounds", GetEnemyTypes(), ST.Text("proving_ground_tip"));

    public Task<bool> Arrive()
    {
        Hub.LandAt(new(0, 0.225f, 0));
        ShowStartUi();
        Hub.ShowArrival();
        return Task.FromResult(true);
    }

    public void Left() => EndProvingGrounds();

    public bool MayLeave => canExit;

    public void Leave() => OnPlayerExitClick();
}
