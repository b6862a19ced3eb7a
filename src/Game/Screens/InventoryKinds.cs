namespace Game;

public enum InventoryContentType
{
    Item = 0,
    Currency = 1,
}

public enum InventoryRenderType
{
    ViewItem = 0,
    Selection = 1,
}
