using System.Numerics;

namespace Game;

// Anomalies are events that help either the hero or the boss, depending on what the hero does. They appear from level 31.
public partial class BossTowerController
{
    private const int AnomalyTag = 244658;

    /// <summary>Bonuses that the hero has received from anomalies. Any that remain are removed when he dies or the fight ends.</summary>
    private readonly Dictionary<Stat, float> anomalyTemporaryBuffs = [];

    private readonly List<SceneObject> activeAnomalyObjects = [];
    private readonly List<AffixIndicatorController> activeIndicators = [];
    private readonly List<IAnomaly> activeAnomalies = [];

    private bool anomaliesStarted => activeAnomalies.Count > 0;

    /// <summary>An active anomaly.</summary>
    private interface IAnomaly
    {
        void Update();
    }

    public void StartAnomalies()
    {
        if (anomaliesStarted || currentLevelSetup?.anomalies is not { } anomalies)
            return;
        foreach (var anomaly in anomalies)
            activeAnomalies.Add(anomaly switch
            {
                AnomalyType.BeamPillar => new BeamPillar(this),
                AnomalyType.OrbRush => new OrbRush(this),
                _ => throw new ArgumentOutOfRangeException(nameof(anomaly), anomaly, null),
            });
    }

    protected override void Frame()
    {
        if (Hub.gameMode != GameMode.BossTower || !anomaliesStarted || !player.Alive() || !player.CanOperate || currentBoss.OrNull() is not { IsDead: false })
            return;
        for (int i = 0; i < activeAnomalies.Count; i++)
            activeAnomalies[i].Update();
    }

    public void ResetAnomalies(bool includingBuffs)
    {
        activeAnomalies.Clear();
        this.StopCall(AnomalyTag);
        activeIndicators.DestroyAll();
        activeAnomalyObjects.DestroyAll();
        if (!includingBuffs)
            return;
        player.stats.RemoveBonuses(anomalyTemporaryBuffs);
    }

    /// <summary>Restarts the anomalies, because the boss needs an empty arena for one of his big attacks.</summary>
    public void OnBossBigAbility()
    {
        if (!anomaliesStarted)
            return;
        ResetAnomalies(includingBuffs: false);
        this.OnceSoon(StartAnomalies);
    }

    public void DelayedAction(float delay, Action action) => this.CallAfter(action, delay, AnomalyTag);

    private SceneObject? SpawnAnomalyObject(AnomalyType type, Vector3 position)
    {
        if (Templates.Get($"Anomaly{type}")?.Instantiate() is not { } created)
            return null;
        created.Transform.Position = position;
        activeAnomalyObjects.Add(created);
        return created;
    }

    private void DeleteAnomalyObject(SceneObject? created, bool animated)
    {
        if (!created.Alive())
            return;
        activeAnomalyObjects.Remove(created);
        if (!animated)
        {
            created.Destroy();
            return;
        }
        created.Transform.TweenScale(0.05f, 0.5).Ease(Ease.InBack);
        created.Destroy(0.51);
    }

    private void Warn(Vector3 position, float radius, float duration)
    {
        var circle = AffixIndicatorController.GetGenericCircleIndicator(position, radius, duration) with { border = true };
        activeIndicators.Add(Hub.affixController.SetIndicatorCircle(circle));
    }

    private void AddTemporaryAnomalyBuff(Stat stat, float value) => player.stats.AddBonus(stat, value, anomalyTemporaryBuffs);

    private void RemoveTemporaryAnomalyBuff(Stat stat, float value) => AddTemporaryAnomalyBuff(stat, -value);

    private static void ShowText(string key, AnomalyType type, bool isBad)
    {
        string text = ST.Text(key, ST.ContentManager.GetAnomalyName(type));
        ST.UIManager.AddNotification($"{ST.Text("anomaly")}: {(isBad ? $"<color=red>{text}</color>" : text)}", NotificationType.General);
    }

    /// <summary>Sends orbs toward the boss. Green orbs heal the hero or boss who touches them, dark ones hurt him.</summary>
    private sealed class OrbRush : IAnomaly
    {
        private const float IntervalSeconds = 20, Distance = 30, Radius = 2, Warning = 1.5f, OrbSeconds = 40, Speed = 1.5f;
        private const int HealOrbs = 4, DarkOrbs = 3;
        private readonly BossTowerController tower;
        private readonly List<OrbRushController> orbs = [];

        public OrbRush(BossTowerController tower)
        {
            this.tower = tower;
            tower.DelayedAction(IntervalSeconds, Wave);
        }

        private void Wave()
        {
            ShowText("anomaly_spawning", AnomalyType.OrbRush, isBad: false);
            if (tower.currentBoss.OrNull() is { } boss)
            {
                bool[] kinds = [.. Enumerable.Repeat(true, HealOrbs), .. Enumerable.Repeat(false, DarkOrbs)];
                kinds.Shuffle();
                for (int i = 0; i < kinds.Length; i++)
                {
                    var (sin, cos) = MathF.SinCos((i * 360f / kinds.Length + Rng.Between(-10, 10)) * MathF.PI / 180);
                    var position = boss.Transform.Position + new Vector3(cos, 0, sin) * Distance;
                    bool heals = kinds[i];
                    tower.Warn(position + Vector3.UnitY, Radius, Warning);
                    tower.DelayedAction(Warning, () => Spawn(position, heals));
                }
            }
            tower.DelayedAction(IntervalSeconds, Wave);
        }

        private void Spawn(Vector3 position, bool heals)
        {
            if (tower.SpawnAnomalyObject(AnomalyType.OrbRush, position)?.Get<OrbRushController>() is not { } orb)
                return;
            if (heals)
                orb.SetHealOrb();
            else
                orb.SetDarkOrb();
            orb.touchTriggerer.OnTouchTriggered += toucher => Touched(orb, toucher);
            orbs.Add(orb);
            tower.DelayedAction(OrbSeconds, () => Remove(orb));
        }

        private void Remove(OrbRushController orb)
        {
            orbs.Remove(orb);
            if (orb.Alive())
                tower.DeleteAnomalyObject(orb.Object, animated: false);
        }

        public void Update()
        {
            var boss = tower.currentBoss!;
            if (boss.cantBeTargeted || !boss.CanTakeDamage)
                return;
            foreach (var orb in orbs)
            {
                var toBoss = boss.Transform.Position - orb.Transform.Position;
                float step = Speed * Time.Step;
                orb.Transform.Position += toBoss.Length() <= step ? toBoss : Vector3.Normalize(toBoss) * step;
            }
        }

        private void Touched(OrbRushController orb, QVActor toucher)
        {
            var boss = tower.currentBoss;
            if (!orbs.Contains(orb) || toucher != player && toucher != boss)
                return;
            Remove(orb);
            if (toucher == player)
                TouchedByHero(orb);
            else if (orb.isHealOrb)
            {
                boss!.coreAbilities.HealPercentage(5);
                ShowText("anomaly_healing_boss", AnomalyType.OrbRush, isBad: true);
            }
            else
                player.DealDamage(
                    boss, boss!.stats.GetActualStatCapped(Stat.MaxHp) * 0.01f, damageSource: ST.ContentManager.GetAnomalyName(AnomalyType.OrbRush),
                    ignoreDamageAmplifications: true);
        }

        private void TouchedByHero(OrbRushController orb)
        {
            float health = player.stats.GetActualStatCapped(Stat.MaxHp);
            if (!orb.isHealOrb)
            {
                player.TakeDamage(health / 2, ignoreArmor: true);
                return;
            }
            player.coreAbilities.Heal(health * 0.1f, shouldVfx: true, shouldSfx: true);
            ST.UIManager.AddNotification(
                $"<color=green>{ContentDatabase.GetFormattedStatBonusText(Stat.AllDamage, 5, includeIcon: false, justValue: false)}</color>",
                NotificationType.General);
            tower.AddTemporaryAnomalyBuff(Stat.AllDamage, 5);
            Hub.SpawnVfx(orb.buffVfx, player.Transform.Position, Quaternion.Identity, 2, player.Transform);
            ST.AudioManager.PlaySound("PlayerHealed");
        }
    }

    /// <summary>Spawns a pillar whose beam heals the boss. If the hero stands in the beam, it strengthens him instead.</summary>
    private sealed class BeamPillar : IAnomaly
    {
        private const float FirstDelay = 10, IntervalSeconds = 25, Warning = 3, ArmingSeconds = 2, PillarSeconds = 8,
            PillarRange = 7, BeamRadius = 4.5f, HealInterval = 1.25f, CritBonus = 150;
        private readonly BossTowerController tower;
        private BeamPillarController? pillar;
        private float timeSinceLastHeal;
        private bool isPlayerInBeam, isCritBuffActive;

        public BeamPillar(BossTowerController tower)
        {
            this.tower = tower;
            tower.DelayedAction(FirstDelay, Cycle);
        }

        private void Cycle()
        {
            if (tower.currentBoss.OrNull() is not { } boss)
            {
                Log.Warning("Cannot spawn Beam Pillar, boss is missing.");
                return;
            }
            ShowText("anomaly_spawning", AnomalyType.BeamPillar, isBad: false);
            var middle = boss.Transform.Position;
            var position = ST.GetRandomWalkablePosInRing(middle, 20, 30);
            if (Vector3.Distance(position, middle) < 0.1f)
            {
                Log.Warning("Beam Pillar failed to find distant spawn point, spawning near boss center.");
                position = middle + Rng.InSphere().Unit().Flat() * 2;
            }
            tower.Warn(position + new Vector3(0, 0.1f, 0), 2, Warning);
            tower.DelayedAction(Warning, () => Place(position));
            tower.DelayedAction(IntervalSeconds, Cycle);
        }

        private void Place(Vector3 position)
        {
            if (tower.currentBoss.OrNull() is not { } boss
                || tower.SpawnAnomalyObject(AnomalyType.BeamPillar, position)?.Get<BeamPillarController>() is not { } created)
                return;
            pillar = created;
            if ((boss.Transform.Position - position).Flat() is var direction && direction != Vector3.Zero)
                created.Transform.Rotation = Rotations.Look(direction);
            Hub.pointerController.AddPointer(
                created.Transform, overridePos: null, destroyOnReach: false, ST.ContentManager.GetAnomalyName(AnomalyType.BeamPillar));
            tower.DelayedAction(ArmingSeconds, () => created.canWork = true);
            tower.DelayedAction(PillarSeconds, End);
        }

        private void End()
        {
            pillar.OrNull()?.StopBeam();
            SetCrit(false);
            timeSinceLastHeal = 0;
            isPlayerInBeam = false;
            tower.DeleteAnomalyObject(pillar.OrNull()?.Object, animated: true);
            pillar = null;
        }

        public void Update()
        {
            if (pillar.OrNull() is not { canWork: true } working)
            {
                timeSinceLastHeal = 0;
                return;
            }
            var boss = tower.currentBoss!;
            bool wasInBeam = isPlayerInBeam;
            isPlayerInBeam = IsInBeam(working.Transform.Position, boss.Transform.Position, player.Transform.Position);
            if (isPlayerInBeam)
            {
                working.Aim(player.centerTransform, default);
                SetCrit(true);
                if (!wasInBeam)
                    timeSinceLastHeal = 0;
                return;
            }
            working.Aim(boss.Transform, new(0, 2, 0));
            SetCrit(false);
            if ((timeSinceLastHeal += Time.Step) < HealInterval)
                return;
            timeSinceLastHeal = 0;
            boss.coreAbilities.HealPercentage(3);
            ShowText("anomaly_healing_boss", AnomalyType.BeamPillar, isBad: true);
        }

        /// <summary>Returns whether the hero is near the pillar or in its beam, which extends slightly beyond the boss.</summary>
        private static bool IsInBeam(Vector3 from, Vector3 to, Vector3 hero)
        {
            if (Vector3.Distance(from, hero) <= PillarRange)
                return true;
            var beam = (to - from).Flat();
            float length = beam.Length() + 5;
            var direction = beam == Vector3.Zero ? Vector3.Zero : Vector3.Normalize(beam);
            float beamDistance = Math.Clamp(Vector3.Dot((hero - from).Flat(), direction), 0, length);
            return Vector3.Distance(from.Flat() + direction * beamDistance, hero.Flat()) <= BeamRadius;
        }

        private void SetCrit(bool isOn)
        {
            if (isCritBuffActive == isOn)
                return;
            isCritBuffActive = isOn;
            if (isOn)
                tower.AddTemporaryAnomalyBuff(Stat.CriticalDamage, CritBonus);
            else
                tower.RemoveTemporaryAnomalyBuff(Stat.CriticalDamage, CritBonus);
            ST.FloatingTextManager.ShowFloatingText(
                player.Transform.Position,
                ContentDatabase.GetFormattedStatBonusText(Stat.CriticalDamage, isOn ? CritBonus : -CritBonus, includeIcon: true, justValue: false), 1.5f, 7,
                color: isOn ? ST.Good : ST.Bad, type: FloatingTextType.Notification, ignorePlayerNotification: true);
        }
    }
}
