namespace Game;

public partial class SaveManager
{
    /// <summary>Everything that the game keeps of a player, as one text on the device and on the server.</summary>
    public class CombinedPlayerSaveData(
        PlayerProgressData playerProgressData, PlayerWorldData playerWorldData, PlayerAccountData playerAccountData)
    {
        public PlayerProgressData playerProgressData = playerProgressData;
        public PlayerWorldData playerWorldData = playerWorldData;
        public PlayerAccountData playerAccountData = playerAccountData;

        // What wrote the save. Reading a save replaces these.
        public string gameVersion = Device.GameVersion;
        public string platform = Device.Platform;
        public string deviceLanguage = Device.Language;
        public string region = Device.Region;
        public string deviceModel = Device.Model;
        public string deviceName = Device.Name;
        public string deviceType = Device.Kind.ToString();
    }

    /// <summary>The save of a new player.</summary>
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
        return new PlayerWorldData(landing, landing, false, false, false);
    }

    private static PlayerAccountData GetDefaultPlayerAccountData() => new()
    {
        playerName = "Player" + string.Concat((SignedInPlayerId ?? "").Where(char.IsAsciiDigit)),
        accountCreationDate = ZavikTimeManager.ServerTime,
    };

    /// <summary>Null while nobody is signed in.</summary>
    private static string? SignedInPlayerId =>
        OutsideServices.AreSet && OutsideServices.Current.Accounts is { IsSignedIn: true, PlayerId: { Length: > 0 } id } ? id : null;
}
