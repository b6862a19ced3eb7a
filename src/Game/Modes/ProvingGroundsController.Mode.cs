namespace Game;

public partial class ProvingGroundsController : IGameMode
{
    public string Title => ST.Text("proving_grounds");

    public bool MayLeave => canExit;

    public void Leave() => OnPlayerExitClick();
}
