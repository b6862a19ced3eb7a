namespace Game;

public partial class QVActor
{
    [NotBuilt]
    public virtual void AddHpBar() => NotBuilt.Report();

    [NotBuilt]
    public virtual void RemoveHpBar() => NotBuilt.Report();

    [NotBuilt]
    public virtual void UpdateHpBar() => NotBuilt.Report();
}
