using Newtonsoft.Json;

namespace Game;

// Options are stored on the device and apply to all accounts.
public partial class SaveManager
{
    private const string OptionsKey = "QVN_OptionSettings";

    public static Options options { get; set; } = new();

    /// <summary>Loads the stored options. If there are none, or if they can't be read, it uses defaults that suit the device.</summary>
    public static void LoadOptions()
    {
        string text = Preferences.GetString(OptionsKey);
        try
        {
            if (text.Length > 0 && Json.Read<Options>(text) is { } stored)
            {
                options = stored;
                return;
            }
        }
        catch (JsonException e)
        {
            Log.Error("The saved options can't be read, so the default options are used: " + e.Message);
        }
        options = new Options { quality = GetDefaultQuality() };
    }

    public void SaveOptions() => Preferences.SetString(OptionsKey, Json.Write(options, indented: true));

    /// <summary>Returns the graphics quality that suits the device's memory.</summary>
    public static int GetDefaultQuality() => Device.Memory switch
    {
        < 1024 => 1,
        < 2000 => 0,
        < 6000 => 1,
        _ => 2,
    };
}
