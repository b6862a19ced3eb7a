namespace Game;

/// <summary>Shows the program's version in the label beside it.</summary>
public partial class VersionSetter : Component
{
    protected override void Started() => Get<Label>()!.Text = "v" + Device.GameVersion;
}
