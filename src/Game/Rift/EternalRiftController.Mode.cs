using System.Numerics;

namespace Game;

public partial class EternalRiftController : IGameMode
{
    public string Title => ST.Text("eternal_rift");

    public bool HasBanner => false;

    public string RegionId => RegionController.RiftRegion;

    public Vector3? Checkpoint => Vector3.Zero;

    public string Music => levelEnvironmentSetting.musicKey;

    public float GoblinChance => GameProgressConfig.EnemySettings.LootGoblin_AppearingChance_EternalRift;

    public bool MayLeave => canExit && !activeRiftEnded;

    public void Leave() => ExitEternalRift(null);

    public void GainTime() => AddToTimer(10);

    public DeathOffer? OfferAfterDeath(PlayerController hero)
    {
        if (activeRiftData is null)
        {
            Log.Error("activeRiftData is NULL in Die() when gameMode is GameMode.EternalRift   2");
            return DeathOffer.Plain;
        }
        bool isHeroic = IsHeroicMode();
        string name = ST.Text(isHeroic ? "heroic_rift" : "eternal_rift"), message = DeathOffer.AboutToFail(name, activeLevel);
        if (isHeroic && reviveCount > 0)
            return DeathOffer.Lost(name, activeLevel, 350);
        return isHeroic
            ? new(message + "<br>" + ST.Text("can_revive_only_once", name), 450, DeathOffer.ForGems(hero, GameProgressConfig.EternalRiftSettings.heroicReviveGemCost))
            : new(message, 400, DeathOffer.ForVideoOrGems(hero, reviveCount, "EternalRiftRevive", GameProgressConfig.EternalRiftSettings.reviveGemCostAfterFree));
    }

    public bool Revive(PlayerController hero, bool isHere)
    {
        if (isHere)
        {
            reviveCount++;
            ST.AudioManager.PlayMusic(Music);
            hero.RevivePlayer(false, true, true);
        }
        else
            ExitEternalRift(hero.RiseAfterExit, true);
        return true;
    }
}
