using System.Numerics;

namespace Game;

/// <summary>
/// Handlers for objects that can be picked up once. The objects name their handlers in the content. "On…Start" handlers remove an object that has already been
/// taken. "On…PickUp" handlers give the object to the hero, store that in the save, and explain what it is for.
/// </summary>
public class GlobalCallController : Component
{
    private const string RelicTutorial = "TutorialRelicVendor";
    private const string AnyKeyTutorial = "GenericSecretKeyTutorial";

    private readonly Dictionary<string, Action<WorldPickUpObjectController>> handlers = [];

    /// <param name="IsTaken">Returns whether the object has been taken, according to the save.</param>
    /// <param name="Take">Stores in the save that the object has been taken.</param>
    /// <param name="IsPrecious">Whether the object must never be taken twice. If so, the save is checked again when the hero touches the object, and is then
    /// sent to the server immediately.</param>
    private sealed record Find(
        Func<PlayerWorldData, string, bool> IsTaken, Action<PlayerWorldData, string> Take, Action<WorldPickUpObjectController> Explain, bool IsPrecious = false,
        bool IsRelic = false);

    private static PlayerWorldData Saved => ST.SaveManager.playerWorldData;

    protected override void Created()
    {
        Add("OnClimbingGearStart", "OnClimbingGearPickUp", new(
            (w, _) => w.climbUnlocked, (w, _) => w.climbUnlocked = true, Tutorial("ClimbingLearnedTutorial", "tutorial_climbing", "Tutorial_ClimbingStairs")));
        Add("OnZiplineGearStart", "OnZiplineGearPickUp", new(
            (w, _) => w.ropeSlideUnlocked, (w, _) => w.ropeSlideUnlocked = true, Tutorial("ZiplineLearnedTutorial", "tutorial_zipline", "Tutorial_Zipline")));
        Add("OnSwimGearStart", "OnSwimGearPickUp", new(
            (w, _) => w.swimUnlocked, (w, _) => w.swimUnlocked = true, Tutorial("SwimLearnedTutorial", "tutorial_swim", "Tutorial_Swim")));
        Add("OnSecretKeyStart", "OnSecretKeyPickUp", new(
            (w, id) => w.collectedSecretKeys.ContainsKey(id), (w, id) => w.collectedSecretKeys[id] = true, ExplainSecretKey, IsPrecious: true));
        Add("OnBrokenRelicStart", "OnBrokenRelicPickUp", new(
            (w, _) => w.brokenRelicPickedUp, (w, _) => w.brokenRelicPickedUp = true, Tutorial(RelicTutorial, "tutorial_broken_relic", "Tutorial_RelicVendor"),
            IsPrecious: true, IsRelic: true));
        Add("OnBrokenRelicStartDuvivirovur", "OnBrokenRelicPickUpDuvivirovur", new(
            (w, _) => w.brokenRelicPickedUpShiverpeak, (w, _) => w.brokenRelicPickedUpShiverpeak = true,
            _ => Queue(RelicTutorial, HeroStep("tutorial_broken_relic_1")), IsPrecious: true, IsRelic: true));
    }

    /// <summary>Runs the handler with this name. Does nothing if there is none.</summary>
    public void Call(string handler, WorldPickUpObjectController pickUp) => handlers.GetValueOrDefault(handler)?.Invoke(pickUp);

    private void Add(string start, string pickUp, Find find)
    {
        handlers[start] = thing =>
        {
            if (!find.IsTaken(Saved, thing.uniqueID))
                return;
            thing.disabled = true;
            thing.Object.Destroy();
        };
        handlers[pickUp] = thing => PickUp(thing, find);
    }

    private void PickUp(WorldPickUpObjectController thing, Find find)
    {
        if (thing.picked || thing.disabled || find.IsPrecious && find.IsTaken(Saved, thing.uniqueID))
            return;
        thing.picked = true;
        if (find.IsRelic)
            Shatter(thing);
        else
            thing.Transform.TweenFollow(ST.GameplayManager.player.center, Vector3.Zero, 0.65).Ease(Ease.InBack, 3).Link(thing)
                .OnEnd(() => thing.Object.Destroy());
        find.Take(Saved, thing.uniqueID);
        if (find.IsRelic)
        {
            ST.AudioManager.PlaySound("GenericClaimSuccess", isForced: true);
            ST.CurrencyManager.AddAmount(CurrencyType.BrokenRelic, 1);
        }
        if (find.IsPrecious)
            ST.SaveManager.ForcedRemoteAndLocalSave();
        else
            ST.SaveManager.SavePlayerWorldData();
        this.CallAfter(() => find.Explain(thing), 0.3f);
    }

    private static void Shatter(WorldPickUpObjectController thing)
    {
        ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", thing.Transform.Position)?.Destroy(2);
        thing.Transform.TweenScale(0.05f, 0.5).Link(thing).OnEnd(() => thing.Object.Destroy());
    }

    // Tutorials with two steps: the first points at the hero, the second at a place where the object is useful.

    private Action<WorldPickUpObjectController> Tutorial(string key, string text, string marker) => _ =>
    {
        if (FindMarker(marker) is not { } place)
        {
            // The labyrinth has no place to point at, so only show a message. A tutorial would also cost the hero time.
            ST.GameplayManager.player.NotificationWithDelay(Text(text + "_1"), isLogged: false);
            ST.UIManager.AddNotification(Text(text + "_1"), NotificationType.System);
        }
        else if (!ST.TutorialManager.IsTutorialCompleted(key))
            Queue(key, HeroStep(text + "_1"), PlaceStep(place, Text(text + "_2")));
    };

    private void ExplainSecretKey(WorldPickUpObjectController thing)
    {
        string key = thing.tutorialKey.Length == 0 ? AnyKeyTutorial : thing.tutorialKey;
        if (key != AnyKeyTutorial && ST.TutorialManager.IsTutorialCompleted(key))
            return;
        if (thing.markedObjectId.Length > 0 && FindMarker(thing.markedObjectId) is { } place)
            Queue(key, HeroStep("tutorial_secret_key_generic"), PlaceStep(place, ""));
        else
            Queue(key, HeroStep("tutorial_secret_key_generic"));
    }

    private static void Queue(string key, params List<TutorialData> steps) => ST.TutorialManager.QueueTutorial(steps, key);

    /// <summary>Returns the nearest marker with this key, or null if there is none.</summary>
    private static Transform? FindMarker(string key) => Scene.FindAll<WorldObjectMarker>().Where(marker => marker.markKey == key)
        .MinBy(static marker => Vector3.DistanceSquared(marker.Transform.Position, ST.GameplayManager.player.Transform.Position))?.Transform;

    private static string Text(string key) => ST.GetLocalizedString(LocalizationTable.Tutorial, key);

    private static TutorialData HeroStep(string text) =>
        new(ST.GameplayManager.player.Transform, TutorialTargetType.TransformWorld, Text(text), new(120, 170), new(0, 20), StepEnd.Tap) { zoom = 0.85f };

    private static TutorialData PlaceStep(Transform place, string text) =>
        new(place, TutorialTargetType.TransformWorld, text, new(350, 400), new(0, 40), StepEnd.Tap) { pan = (0, 0.5f) };
}
