using System.Numerics;

namespace Game;

/// <summary>A door into the rift; from a little distance it asks whether one wants to go in.</summary>
public partial class EternalRiftPortalController : Component, IMapPoi
{
    /// <summary>It leads through a door: from then on they answer.</summary>
    private const int OpeningQuest = 18;

    /// <summary>Squared.</summary>
    private const float Reach = 40;

    /// <summary>Leads into heroic runs.</summary>
    public bool openUiWithHeroicMode;

    [NotAuthored] public bool isActive;
    [NotAuthored] public BottomPopUpController? popUpController;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    protected override void Started()
    {
        ST.GameplayManager.eternalRiftController.UpdateAvailablePortals(this);
        RegisterPoi();
    }

    protected override void Deactivated() => ST.MapManager.OrNull()?.UnregisterPoi(this);

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, openUiWithHeroicMode ? MapPoiType.EternalRiftHeroic : MapPoiType.EternalRift);

    public string GetPoiUid() => "";

    public PoiStatus? GetPoiStatus() => null;

    protected override void Frame()
    {
        if (ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive() || !IsOpen)
            return;
        bool isNear = Vector3.DistanceSquared(hub.player.Transform.Position, Transform.Position) < Reach;
        if (isNear != isActive)
            StartTransition(isNear);
    }

    private static bool IsOpen => ST.QuestManager.IsQuestActiveOrCompleted(OpeningQuest);

    public void StartTransition(bool active)
    {
        isActive = active;
        if (!active)
        {
            popUpController.OrNull()?.Close();
            return;
        }
        string key = openUiWithHeroicMode ? "heroic_rift_portal" : "rift_portal";
        popUpController = ST.UIManager.ShowBottomPopUp(
            ST.Text(key + "_title"), ST.Text(key + "_desc"), ST.Text("continue"), () => ST.UIManager.OpenEternalRiftPanel(openUiWithHeroicMode),
            openUiWithHeroicMode ? "HeroicRiftPortal" : "EternalRiftPortal");
    }
}

/// <summary>Stairs that fall into their place step by step, and float there.</summary>
public partial class EternalRiftStairsController : Component
{
    private const double Seconds = 0.75, StepDelay = 0.05;
    private const float Height = 10;

    public Transform[] stairs = [];
    public ParticleSystem? rays;

    protected override void Activated()
    {
        for (int i = 0; i < stairs.Length; i++)
        {
            var step = stairs[i];
            var size = step.LocalScale;
            float place = step.LocalPosition.Y;
            Tweens.Stop(step);
            step.LocalScale = Vector3.Zero;
            step.TweenScale(size, Seconds).Delay(StepDelay * i).Ease(Ease.OutBack);
            step.TweenLocalY(place, Seconds).From(place + Height).Delay(StepDelay * i).Ease(Ease.OutBack)
                .OnEnd(() => step.TweenLocalY(place + 0.25f, Rng.Between(1.25f, 3)).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth));
        }
        float ground = Transform.LocalPosition.Y;
        Transform.TweenLocalY(ground, Seconds + StepDelay * stairs.Length).From(ground + Height).Ease(Ease.OutSine);
        rays?.Play();
    }

    protected override void Deactivated() => rays.OrNull()?.StopEmitting();
}

/// <summary>Turns its arena, so that no two floors look alike, and has it measured.</summary>
public partial class EternalRiftArenaSetter : Component
{
    protected override void Created() => Transform.Rotation = Rotations.FromEuler(0, 90 * Rng.Index(4), 0);

    protected override void Started()
    {
        if (SceneLook.Current is { } look)
            (look.FogStart, look.FogEnd) = (75, 95);
        // Nobody plays where the land alone is looked at.
        if (ST.GameplayManager.OrNull()?.eternalRiftController is { } rift)
            this.CallAfter(rift.UpdateGraph, 0);
    }
}

/// <summary>Shows the screen of levels to who sees it for the first time.</summary>
public partial class EternalRiftTutorialController : Component
{
    private const string Key = "EternalRiftInterfaceTutorial";

    /// <param name="target3">Not used, as the next.</param>
    /// <param name="beforeEntering">Whoever has drawn the strip too far could not go in.</param>
    public void StartInterfaceTutorial(
        Transform target1, Transform target2, Transform target3, Transform target4, Transform target5, Transform target6,
        ScrollView dragToContinue, Action? beforeEntering = null)
    {
        if (ST.TutorialManager.IsTutorialCompleted(Key))
            return;
        Action<Vector2> goOn = static _ => ST.TutorialManager.OnExternalActionTriggered();
        ST.TutorialManager.QueueTutorial(
        [
            Step(target1, 1, default, default, StepEnd.Tap),
            Step(
                target2, 2, new(800, 0), new(0, 10), StepEnd.Deed, delayBeforeNextStep: 3, fingerAlpha: 1,
                onStart: () => this.CallAfter(() => dragToContinue.Changed.Add(goOn), 1), onComplete: () => dragToContinue.Changed.Remove(goOn)),
            Step(target5, 3, new(185, 30), default, StepEnd.Tap, TextPlacement.Above, fingerAlpha: 1),
            Step(target6, 4, new(-20, -20), new(0, -10), StepEnd.Tap, fingerAlpha: 1, onStart: beforeEntering),
        ], Key);
    }

    private static TutorialData Step(
        Transform target, int number, Vector2 size, Vector2 offset, StepEnd end,
        TextPlacement placement = TextPlacement.Below, float delayBeforeNextStep = 0, float fingerAlpha = 0, Action? onStart = null,
        Action? onComplete = null) =>
        new(
            target, TutorialTargetType.RectTransformSSOverlay,
            ST.GetLocalizedString(LocalizationTable.Tutorial, $"tutorial_eternal_rift_{number}"), size, offset,
            end, placement, onStart: onStart, onComplete: onComplete, delayBeforeNextStep: delayBeforeNextStep, fingerAlpha: fingerAlpha);
}
