using System.Diagnostics;
using Engine;
using Game;
using Protocol;

namespace Benchmarks;

/// <summary>Measures how long the hero tab needs to show a full bag and stash. It creates all slots again each time.</summary>
internal static class Bag
{
    private const int Items = 250, WarmUp = 300, Rounds = 40;

    /// <summary>Duration of a frame at 60 frames per second.</summary>
    private const double MaxMilliseconds = 1000.0 / 60;

    public static int Run()
    {
        Workbench.Open();
        Scene.AddNow("InterfaceStage");
        GameLoop.Step(0.1);
        foreach (string tutorial in new[] { "ForgingTutorial", "RefiningTutorialA" })
            ST.SaveManager.playerProgressData.tutorialProgressData[tutorial] = true;
        int[] ids = ST.ContentManager.getAllItems();
        var inventory = ST.GameplayManager.player.inventory;
        for (int i = 0; i < Items; i++)
        {
            var item = ContentDatabase.CreateItemData(ids[i % ids.Length], (ItemRank)(i % 15), i % 100, ItemRefinementQuality.Normal)!;
            item.isStashed = i % 5 < 2;
            inventory.AddItemToInventory(item, !item.isStashed && inventory.activeEquipment[ST.ContentManager.GetAppropriateSlot(item.itemId)] is null);
        }
        var tab = Templates.Get("HeroTab")!.Instantiate(ST.UIManager.MainCanvasRect3D).Get<HeroTab>()!;
        GameLoop.StepUntil(() => tab.loaded);

        double first = Rebuild(tab);
        for (int i = 0; i < WarmUp; i++)
            Rebuild(tab);
        var times = new List<double>(Rounds);
        for (int i = 0; i < Rounds; i++)
            times.Add(Rebuild(tab));
        times.Sort();
        double time = times[Rounds / 2];
        Console.WriteLine($"{Items} items, rebuilt in {time:F2} ms (at most {MaxMilliseconds:F1}); the first time in {first:F0} ms");
        return time <= MaxMilliseconds ? 0 : 1;
    }

    /// <summary>Shows the bag again. Returns the milliseconds that this takes, including the next frame, which removes the old slots.</summary>
    private static double Rebuild(HeroTab tab)
    {
        long start = Stopwatch.GetTimestamp();
        tab.SwitchState(HeroTab.ViewState.Inventory);
        GameLoop.Step(1.0 / 60);
        double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        for (int frame = 0; frame < 5; frame++)
            GameLoop.Step(1.0 / 60);
        return time;
    }
}
