namespace Game;

/// <summary>Shows the version of the game in the label on the same object.</summary>
public class VersionSetter : Component
{
    protected override void FirstFrame() => Get<Label>()!.Text = "v" + Device.GameVersion;
}
