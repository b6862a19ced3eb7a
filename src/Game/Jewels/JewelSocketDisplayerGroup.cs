namespace Game;

/// <summary>A row with all sockets of an item.</summary>
public class JewelSocketDisplayerGroup : Component
{
    public JewelSocketDisplayer jewelSocketDisplayerPrefab = null!;
    public LayoutGroup container = null!;

    /// <summary>Sockets created so far. They are reused when another item is shown.</summary>
    private readonly List<JewelSocketDisplayer> _pool = [];

    public void SetUp(
        List<JewelProgress>? jewelsConfig, int socketCount, bool enlargeIcon, bool showStars, bool shouldOpenJewelPopUp, bool openOverlay)
    {
        while (_pool.Count < socketCount)
            _pool.Add(jewelSocketDisplayerPrefab.Instantiate(container.Transform));
        for (int i = 0; i < _pool.Count; i++)
        {
            var socket = _pool[i];
            socket.Object.Active = i < socketCount;
            if (i >= socketCount)
                continue;
            if (i >= (jewelsConfig?.Count ?? 0))
            {
                socket.SetEmpty();
                continue;
            }
            var jewel = jewelsConfig![i];
            socket.SetJewel(jewel.rank, jewel.family, enlargeIcon);
            if (showStars)
                socket.SetStars(jewel.star);
            // Without a button, a click on the socket reaches the item behind it.
            socket.button.Object.Active = shouldOpenJewelPopUp;
            socket.button.Click.Clear();
            if (shouldOpenJewelPopUp)
                socket.button.Click.Add(() => ST.UIManager.OpenJewelPopUp(
                    jewel, readOnly: true, openOverlay, isOtherPlayersJewel: !ST.SaveManager.playerProgressData.jewelsData.IsJewelProgressExist(jewel)));
        }
    }

    /// <summary>Not used by the game.</summary>
    public void ClearAll()
    {
        foreach (var socket in _pool)
            socket.Object.Active = false;
    }
}
