namespace Autopilot;

// Runs in the Eternal Rift and in the tower.
internal sealed partial class Pilot
{
    private int riftRuns;

    private static EternalRiftController Rift => Hub.eternalRiftController;

    /// <summary>Enters the rift. Returns false if there are no entries left today.</summary>
    private bool EnterRift()
    {
        if (EternalRiftController.EntriesLeft < 1)
            return false;
        riftRuns++;
        var record = ST.SaveManager.playerProgressData.eternalRiftData;
        record.lastSavedSession = null;
        Hub.StartEternalRift(Rift.GetOfferedLevel(false), heroic: false, continueSession: false, forceStart: false);
        ST.SaveManager.playerProgressData.UseLimit(LimitedUseageContent.EternalRift);
        return true;
    }

    /// <summary>Returns where to go in the rift, or null to stand still.</summary>
    private static Vector3? RiftGoal()
    {
        if (!Rift.playerReady)
        {
            Tap("ReadyButton");
            return null;
        }
        if (Scene.FindFirst<ERTemporaryUpgradeHolder>() is { button.Reacts: true } card)
            Tap(card.button.Object);
        if (Nearest(static _ => true, 60) is { } enemy)
            return enemy;
        if (Rift.activeRiftEnded)
            return Scene.FindFirst<TreasureChestGroundPickUpController>() is { pickedUp: false } chest
                ? chest.Transform.Position + new Vector3(0, 0, Time.Frame % 200 < 100 ? 2 : -2)
                : new(0, 0, Time.Frame % 200 < 100 ? 9 : 7);
        // These positions are behind the foot of the stairs, because the hero stops slightly short of his goal.
        return Rift.activeFloorEnded ? new(0, 0, Time.Frame % 200 < 100 ? 8 : 3) : null;
    }

    /// <summary>Closes the page with the results of the run.</summary>
    private static void CloseRiftPages()
    {
        if (Scene.FindFirst<LabyrinthEndUiController>() is { } result)
            Tap(result.leaveRiftButton.Object);
    }

    /// <summary>Closes the pages before and after a fight in the tower.</summary>
    private static void CloseTowerPages()
    {
        if (Scene.FindFirst<BossTowerStartingUiController>() is { } start)
            Tap(start.readyButton.Object);
        else if (Scene.FindFirst<BossTowerEndUI>() is { continueButton.Object.Active: true } end)
            Tap(end.continueButton.Object);
    }

    /// <summary>Returns where to go in the tower, or null to stand still.</summary>
    private static Vector3? TowerGoal()
    {
        // Returns a position behind an object, so that the hero walks through the object.
        static Vector3 Through(Transform thing) => thing.Position + (thing.Position - Here).Flat().Unit() * 3;

        var arena = Hub.bossTowerController.currentBossArenaReferences;
        if (!arena.Alive())
            return null;
        return arena.endPortal.Active ? Through(arena.endPortal.Transform)
            : arena.openTheGateTrigger.Object.Active ? Through(arena.openTheGateTrigger.Transform)
            : Nearest(static _ => true, 60)
            ?? (Scene.FindAll<TreasureChestGroundPickUpController>().Find(static chest => !chest.pickedUp) is { } chest
                ? Through(chest.Transform)
                : arena.bossSpawnPoint.Position);
    }
}
