using Newtonsoft.Json;

namespace Game;

// The options stay on the device, for all who play there.
public partial class SaveManager
{
    private const string OptionsKey = "QVN_OptionSettings";

    public static Options options { get; set; } = new();

    /// <summary>What is stored; the first time, or when it cannot be read, what suits the device.</summary>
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
            Log.Error("The options cannot be read, the game starts with new ones: " + e.Message);
        }
        options = new Options { quality = GetDefaultQuality() };
    }

    public void SaveOptions() => Preferences.SetString(OptionsKey, Json.Write(options, indented: true));

    /// <summary>By the device's memory.</summary>
    public static int GetDefaultQuality() => Device.Memory switch
    {
        < 1024 => 1,
        < 2000 => 0,
        < 6000 => 1,
        _ => 2,
    };
}
