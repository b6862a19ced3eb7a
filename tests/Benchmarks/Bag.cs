using System.Diagnostics;
using Engine;
using Game;
using Protocol;

namespace Benchmarks;

/// <summary>A full bag and stash on the hero's tab: all slots are built anew whenever a view opens.</summary>
internal static class Bag
{
    private const int Items = 250, WarmUp = 300, Rounds = 40;

    /// <summary>A frame of 60 a second.</summary>
    private const double Most = 1000.0 / 60;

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
        Console.WriteLine($"{Items} items, rebuilt in {time:F2} ms (at most {Most:F1}); the first time, with cold code, in {first:F0} ms");
        return time <= Most ? 0 : 1;
    }

    /// <summary>With the frame that clears the old slots away and starts the new ones.</summary>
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
