namespace Game;

/// <summary>Lets a page be looked at alone: managers, canvases and a player who owns something.</summary>
public sealed class InterfaceStage : Component
{
    protected override void Created()
    {
        if (RootManager.uiManager.Alive())
            return;
        var managers = SceneObject.Create("Managers");
        managers.Add<SaveManager>();
        managers.Add<ContentDatabase>();
        managers.Add<AudioManager>();
        managers.Add<CurrencyManager>();
        managers.Add<QuestManager>();
        managers.Add<ConfigManager>();
        managers.Add<MasteryManager>();
        Templates.Get("TutorialOverlay")!.Instantiate();
        managers.Add<ZavikAdsManager>();
        var hub = managers.Add<GameplayManager>();
        hub.playerLevelController = managers.Add<PlayerLevelController>();
        hub.playerLevelController.playerLevel = 60;
        Templates.Get("HudCanvases")!.Instantiate();
        ST.UIManager.loading.Object.Active = false;
        // Somebody whose stats and talents pages can tell of.
        var hero = SceneObject.Create("Hero");
        hero.Add<Body>().IsKinematic = true;
        hero.Add<CharAnimator>();
        hub.player = hero.Add<PlayerController>();
        hub.player.Enabled = false;
        var masteries = ST.MasteryManager;
        masteries.activeMasteryCache = WeaponMasteryType.Bow;
        foreach (var (type, level) in new[] { (WeaponMasteryType.Bow, 34), (WeaponMasteryType.TwoHanded, 12), (WeaponMasteryType.MagicStaff, 5) })
            (masteries.GetMastery(type).level, masteries.GetMastery(type).xp) = (level, 900);
        foreach (var (talent, points) in new[] { (28, 5), (29, 5), (30, 2), (31, 5), (32, 4), (34, 3), (36, 5) })
            masteries.GetTalentPoints()[talent] = points;
        ST.CurrencyManager.PlayerCurrencyInventory[CurrencyType.TomeOfKnowledge] = 2;
    }
}
