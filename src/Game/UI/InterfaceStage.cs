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
        managers.Add<MasteryManager>();
        managers.Add<TutorialManager>();
        managers.Add<ZavikAdsManager>();
        var hub = managers.Add<GameplayManager>();
        hub.playerLevelController = managers.Add<PlayerLevelController>();
        hub.playerLevelController.playerLevel = 60;
        Templates.Get("HudCanvases")!.Instantiate();
        ST.UIManager.loading.Object.Active = false;
    }
}
