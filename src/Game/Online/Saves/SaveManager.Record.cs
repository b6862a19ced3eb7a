namespace Game;

public partial class SaveManager
{
    /// <summary>A player's whole save. The device and the server store it as a single JSON text.</summary>
    public class CombinedPlayerSaveData(
        PlayerProgressData playerProgressData, PlayerWorldData playerWorldData, PlayerAccountData playerAccountData)
    {
        public PlayerProgressData playerProgressData = playerProgressData;
        public PlayerWorldData playerWorldData = playerWorldData;
        public PlayerAccountData playerAccountData = playerAccountData;

        // The game version and the device that wrote the save. These initial values are for a new save; loading a save replaces them.
        public string gameVersion = Device.GameVersion;
        public string platform = Device.Platform;
        public string deviceLanguage = Device.Language;
        public string region = Device.Region;
        public string deviceModel = Device.Model;
        public string deviceName = Device.Name;
        public string deviceType = Device.Kind.ToString();
    }

    /// <summary>Creates the save of a new player.</summary>
    public static CombinedPlayerSaveData DefaultCombinedPlayerSaveData() =>
        new(GetDefaultPlayerProgress(), GetDefaultPlayerWorldData(), GetDefaultPlayerAccountData());

    private static PlayerProgressData GetDefaultPlayerProgress() => new()
    {
        level = 1,
        sessionCount = -1,
        tutorialProgressData = [],
        questSaveData = new(),
        masteryData = new(),
        inventoryData = [],
        currencyData = [],
    };

    private static PlayerWorldData GetDefaultPlayerWorldData()
    {
        float[] landing = [8.78f, 0.2f, -9.62f];
        return new PlayerWorldData(landing, landing, climbUnlocked: false, swimUnlocked: false, ropeSlideUnlocked: false);
    }

    private static PlayerAccountData GetDefaultPlayerAccountData() => new()
    {
        playerName = "Player" + string.Concat((SignedInPlayerId ?? "").Where(char.IsAsciiDigit)),
        accountCreationDate = ZavikTimeManager.ServerTime,
    };

    /// <summary>Id of the player, or null if nobody is signed in.</summary>
    private static string? SignedInPlayerId =>
        OutsideServices.AreSet && OutsideServices.Current.Accounts is { IsSignedIn: true, PlayerId: { Length: > 0 } id } ? id : null;
}
