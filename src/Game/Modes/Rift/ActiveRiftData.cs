using Newtonsoft.Json;

namespace Game;

public partial class EternalRiftController
{
    /// <summary>The current run. It is also stored in the save, so that the player can continue it after an interruption.</summary>
    public class ActiveRiftData
    {
        public int activeLevel;

        /// <summary>Number of the current floor, starting from 1. Vaults don't count.</summary>
        public int floorCount;

        /// <summary>Whether the stairs of the current floor have appeared. After an interruption, the run then continues on the next floor.</summary>
        public bool isFloorCleared;

        [JsonIgnore]
        public int NextFloor => floorCount + (isFloorCleared ? 1 : 0);

        public int reviveCount;
        public bool hcTimerExtendedOnce;
        public int environmentSettingIndex;
        public bool heroicModeOn;
        public int timeLeftSeconds;

        /// <summary>Remaining seconds in a vault. If the run is interrupted there, the vault continues after the next stairs.</summary>
        public int vaultSecondsLeft;

        public EternalRiftLevelEnvironment vault;
        public int vaultCratesLeft;
        public bool isVaultGoblinLeft;

        /// <summary>Not used by the game.</summary>
        public int timeExtensionCount;
        public OrderedDictionary<EternalRiftTemporaryUpgrade, int> activeTemporaryAbilitiesSave = [];
        public int temporaryAbilityLevelSave;
        public float temporaryAbilityXpSave;
        public WeaponMasteryType startedWithMastery;
        public bool didMasteryChangeDuringActiveRift;
    }
}
