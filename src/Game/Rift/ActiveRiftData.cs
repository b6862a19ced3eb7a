using Newtonsoft.Json;

namespace Game;

public partial class EternalRiftController
{
    /// <summary>A run, and also the session from which a later one goes on.</summary>
    public class ActiveRiftData
    {
        public int activeLevel;

        /// <summary>The number of the current floor; vaults do not count.</summary>
        public int floorCount;

        /// <summary>Its stairs are there: whoever goes on later does so behind them.</summary>
        public bool isFloorCleared;

        [JsonIgnore]
        public int NextFloor => floorCount + (isFloorCleared ? 1 : 0);

        public int reviveCount;
        public bool hcTimerExtendedOnce;
        public int environmentSettingIndex;
        public bool heroicModeOn;
        public int timeLeftSeconds;

        /// <summary>Of the vault that he is in: whoever is torn out of it finds the rest behind the next stairs.</summary>
        public int vaultSecondsLeft;

        public EternalRiftLevelEnvironment vault;
        public int vaultCratesLeft;
        public bool isVaultGoblinLeft;

        public int timeExtensionCount;
        public OrderedDictionary<EternalRiftTemporaryUpgrade, int> activeTemporaryAbilitiesSave = [];
        public int temporaryAbilityLevelSave;
        public float temporaryAbilityXpSave;
        public WeaponMasteryType startedWithMastery;
        public bool didMasteryChangeDuringActiveRift;
    }
}
