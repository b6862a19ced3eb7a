namespace Game;

/// <summary>Handlers of the things that can be picked up once. Things name them in their content.</summary>
public partial class GlobalCallController : Component
{
    /// <summary>Runs the handler of that name; without one nothing happens.</summary>
    [NotBuilt]
    public void Call(string handler, WorldPickUpObjectController pickUp) => NotBuilt.Report();
}
