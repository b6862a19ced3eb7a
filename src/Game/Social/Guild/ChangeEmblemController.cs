namespace Game;

/// <summary>Lets the player choose the background and icon of a guild's emblem.</summary>
public class ChangeEmblemController : Component
{
    public enum EmblemTab
    {
        Background = 0,
        Icon = 1,
    }

    public Sprite? tabSelected;
    public Sprite? tabUnselected;
    public GuildEmblemController previewEmblemController = null!;
    public GuildEmblemController emblemPrefab = null!;
    public RectTransform grid = null!;
    public GenericPopUpBehaviour popUp = null!;
    public Button backgroundTabButton = null!;
    public Button iconTabButton = null!;
    public Button acceptButton = null!;

    [NotAuthored] public int _selectedEmblemId, _selectedIconId;

    /// <summary>Called with the IDs of the background and the icon when the player accepts them.</summary>
    [NotAuthored] public Action<int, int>? onAccept;

    private EmblemTab? _currentTab;
    private GuildEmblemController? selectedCell;

    private static GuildResourcesData Resources => ST.UIManager.guildResourcesData;

    protected override void Created()
    {
        backgroundTabButton.Click.Add(() => SetTab(EmblemTab.Background));
        iconTabButton.Click.Add(() => SetTab(EmblemTab.Icon));
        acceptButton.Click.Add(Accept);
    }

    protected override void FirstFrame()
    {
        SetTab(EmblemTab.Background);
        ShowPreview();
    }

    public void SetTab(EmblemTab tab)
    {
        if (_currentTab == tab)
            return;
        _currentTab = tab;
        backgroundTabButton.Normal = tab == EmblemTab.Background ? tabSelected : tabUnselected;
        iconTabButton.Normal = tab == EmblemTab.Icon ? tabSelected : tabUnselected;
        grid.DestroyAllChildren();
        FillGrid();
    }

    public void FillGrid()
    {
        bool isBackground = _currentTab == EmblemTab.Background;
        int count = isBackground ? Resources.GetGuildEmblemsCount() : Resources.GetGuildIconsCount();
        for (int i = 0; i < count; i++)
        {
            int id = i;
            var cell = emblemPrefab.Instantiate(grid);
            if (isBackground)
            {
                cell.HideIcon();
                cell.SetEmblem(id);
            }
            else
            {
                cell.HideEmblem();
                cell.SetIcon(id);
            }
            cell.SetOnClick(() => Select(cell, id));
            if (id == (isBackground ? _selectedEmblemId : _selectedIconId))
                Mark(cell);
        }
    }

    public void OnEmblemChange() => selectedCell.OrNull()?.SetSelected(false);

    public void Accept()
    {
        popUp.Close();
        onAccept?.Invoke(_selectedEmblemId, _selectedIconId);
    }

    private void Select(GuildEmblemController cell, int id)
    {
        OnEmblemChange();
        if (_currentTab == EmblemTab.Background)
            _selectedEmblemId = id;
        else
            _selectedIconId = id;
        ShowPreview();
        Mark(cell);
    }

    private void Mark(GuildEmblemController cell)
    {
        selectedCell = cell;
        cell.SetSelected(true);
    }

    private void ShowPreview()
    {
        previewEmblemController.SetEmblem(_selectedEmblemId);
        previewEmblemController.SetIcon(_selectedIconId);
    }
}
