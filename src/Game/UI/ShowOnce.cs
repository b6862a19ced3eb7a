namespace Game;

/// <summary>Shows its object only once on this device.</summary>
public sealed class ShowOnce : Component
{
    public string prefsKey = "ObjectShownKey";

    protected override void Activated()
    {
        if (Preferences.GetInt(prefsKey, 0) == 1)
        {
            Object.Active = false;
            Object.Destroy();
            return;
        }
        Preferences.SetInt(prefsKey, 1);
        Preferences.Flush();
    }
}
