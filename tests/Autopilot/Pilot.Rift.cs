namespace Autopilot;

// Runs in the Eternal Rift and in the tower.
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
        Hub.StartEternalRift(Rift.GetOfferedLevel(false), heroic: false, continueSession: false, forceStart: false);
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
        if (Nearest(static _ => true, 60) is { } foe)
            return foe;
        if (Rift.activeRiftEnded)
            return Scene.FindFirst<TreasureChestGroundPickUpController>() is { pickedUp: false } chest
                ? chest.Transform.Position + new Vector3(0, 0, Time.Frame % 200 < 100 ? 2 : -2)
                : new(0, 0, Time.Frame % 200 < 100 ? 9 : 7);
        // Beyond the foot of the stairs, or he would stop before it.
        return Rift.activeFloorEnded ? new(0, 0, Time.Frame % 200 < 100 ? 8 : 3) : null;
    }

    /// <summary>He is held until he has read what the run has brought.</summary>
    private static void AnswerRift()
    {
        if (Scene.FindFirst<LabyrinthEndUiController>() is { } result)
            Tap(result.leaveRiftButton.Object);
    }

    /// <summary>The pages before and after a fight there.</summary>
    private static void AnswerTower()
    {
        if (Scene.FindFirst<BossTowerStartingUiController>() is { } start)
            Tap(start.readyButton.Object);
        else if (Scene.FindFirst<BossTowerEndUI>() is { continueButton.Object.Active: true } end)
            Tap(end.continueButton.Object);
    }

    private static Vector3? InTower()
    {
        // Through what he has to touch.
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
