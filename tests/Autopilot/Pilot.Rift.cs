namespace Autopilot;

// A run in the Eternal Rift.
internal sealed partial class Pilot
{
    private int riftsOfLeg;

    private static EternalRiftController Rift => Hub.eternalRiftController;

    /// <summary>Answers whether he is on his way in.</summary>
    private bool EnterRift()
    {
        if (EternalRiftController.EntriesLeft < 1)
            return false;
        riftsOfLeg++;
        var record = ST.SaveManager.playerProgressData.eternalRiftData;
        record.lastSavedSession = null;
        Hub.StartEternalRift(record.GetNext(false), heroic: false, continueSession: false, forceStart: false);
        ST.SaveManager.playerProgressData.UseLimit(LimitedUseageContent.EternalRift);
        return true;
    }

    private static Vector3? InRift()
    {
        if (!Rift.playerReady)
        {
            Tap("ReadyButton");
            return null;
        }
        if (Scene.FindFirst<ERTemporaryUpgradeHolder>() is { button.Reacts: true } card)
            Tap(card.button.Object);
        if (Scene.FindFirst<LabyrinthEndUiController>() is { } result)
        {
            Tap(result.leaveRiftButton.Object);
            return null;
        }
        if (Nearest(static _ => true, 60) is { } foe)
            return foe;
        if (Rift.activeRiftEnded)
            return Scene.FindFirst<TreasureChestGroundPickUpController>() is { pickedUp: false } chest ? chest.Transform.Position + new Vector3(0, 0, Time.Frame % 200 < 100 ? 2 : -2) : new(0, 0, Time.Frame % 200 < 100 ? 9 : 7);
        return Rift.activeFloorEnded ? new(0, 0, Time.Frame % 200 < 100 ? 6 : 3) : null;
    }
}
