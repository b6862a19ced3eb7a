using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Game;

public partial class Spawner
{
    /// <summary>Number of dead enemies of one type and the time of their respawn, as stored in the save.</summary>
    [JsonConverter(typeof(SpawnerDataJsonConverter))]
    public class SpawnerData : CachedRecord
    {
        private EnemyType _enemyType;
        private SecureLong _cooldownEndTime;
        private int _deadCount;

        public EnemyType enemyType { get => _enemyType; set => Set(ref _enemyType, value); }

        /// <summary>Server time at which dead enemies respawn, as a binary <see cref="DateTime"/>. 0 if no enemy has died yet.</summary>
        public SecureLong cooldownEndTime { get => _cooldownEndTime; set => Set(ref _cooldownEndTime, value.Value); }

        public int deadCount { get => _deadCount; set => Set(ref _deadCount, value); }

        public bool onCooldown => ZavikTimeManager.ServerTime < DateTime.FromBinary(cooldownEndTime);
    }

    public sealed class SpawnerDataJsonConverter : CachedRecordConverter<SpawnerData>
    {
        protected override void Write(JsonWriter writer, SpawnerData entry)
        {
            writer.WritePropertyName("enemyType");
            writer.WriteValue((int)entry.enemyType);
            writer.WritePropertyName("cooldownEndTime");
            writer.WriteValue(entry.cooldownEndTime.Value);
            writer.WritePropertyName("deadCount");
            writer.WriteValue(entry.deadCount);
        }

        protected override void Read(JObject source, SpawnerData entry, JsonSerializer serializer)
        {
            if (source["enemyType"] is { } type)
                entry.enemyType = Enumeration<EnemyType>(type);
            if (source["cooldownEndTime"] is { } end)
                entry.cooldownEndTime = (long)end;
            if (source["deadCount"] is { } count)
                entry.deadCount = (int)count;
        }
    }
}
