using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>A trinket that regularly places a row of small turrets behind its owner while he fights.</summary>
public sealed class TuTurret : QVTrinket
{
    private const float CheckSeconds = 0.25f, ShrinkSeconds = 0.25f, Size = 1.2f;
    private const float RowWidth = 6, DistanceBehind = 2;

    /// <summary>Damage to enemies near the target at rank Eternal, as a percentage of a bullet's damage.</summary>
    public float eternalDamagePercent = 35;

    public float turretSpawnCooldown = 10;
    public float turretLife = 8;
    // Factors for the turrets' damage: below rank Eternal, and at rank Eternal.
    public float defaultDamageReduction = 0.66f;
    public float eternalDamageReduction = 0.55f;
    public float _damagePercent = 2;
    public int _turretCount = 1;

    private readonly List<TuTurretController> turrets = [];

    public float damagePercent => (_damagePercent + PowerPercent(_damagePercent)) * (IsEternal ? eternalDamageReduction : defaultDamageReduction);

    public int turretCount => _turretCount + itemRank switch
    {
        < ItemRank.Epic => 0,
        < ItemRank.Divine => 1,
        < ItemRank.Eternal => 2,
        _ => 3,
    };

    public float damage => ST.Percent(owner.OrNull()?.GetDamage() ?? 0, damagePercent);

    public string damageValue => ST.FormatNumber(damage);

    private bool IsEternal => itemRank == ItemRank.Eternal;

    protected override void Equipped() => Run(SpawnTurret());

    protected override void Unequipped()
    {
        foreach (var turret in turrets)
            turret.OrNull()?.Object.Destroy();
    }

    private IEnumerator SpawnTurret()
    {
        float passedSeconds = 0;
        while (true)
        {
            yield return Wait.Seconds(CheckSeconds);
            passedSeconds += CheckSeconds;
            if (passedSeconds < turretSpawnCooldown || !owner.CanDealDamage || ownerHumanoid is { targeter.activeTargets.Count: 0 })
                continue;
            turrets.RemoveAll(static turret => !turret.Alive());
            for (int i = 0; i < turretCount; i++)
            {
                var placing = Place(GetSuitablePosNearOwner(i));
                placing.Forget();
                yield return Wait.Until(() => placing.IsCompleted);
            }
            passedSeconds = 0;
        }
    }

    private async Task Place(Vector3 position)
    {
        if (await ST.ContentManager.InstantiatePrefab("TuTurret", position, owner.Transform.Rotation) is not { } turret)
            return;
        // The trinket may have been unequipped in the meantime.
        if (this.Alive())
            SetUp(turret.Get<TuTurretController>()!);
        else
            turret.Destroy();
    }

    private void SetUp(TuTurretController turret)
    {
        turret.Transform.SetParent(null);
        turret.Object.SurvivesSceneLoads = true;
        turret.owner = ownerHumanoid;
        turret.ownerItem = this;
        turret.percentDamage = damagePercent;
        (turret.eternalDamagePercent, turret.isAoeDamage) = (eternalDamagePercent, IsEternal);
        turret.Transform.LocalScale = new(Size);
        turret.Transform.TweenScale(0, ShrinkSeconds).Delay(turretLife - ShrinkSeconds - 0.01).Ease(Ease.InOutSine);
        turret.Object.Destroy(turretLife);
        turrets.Add(turret);
    }

    private Vector3 GetSuitablePosNearOwner(int i)
    {
        float offset = turretCount <= 1 ? 0 : RowWidth / (turretCount - 1) * i - RowWidth / 2;
        return ST.OnGround(owner.Transform.Position - owner.Transform.Forward * DistanceBehind + owner.Transform.Right * offset);
    }
}
