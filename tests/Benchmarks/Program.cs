using System.Diagnostics;
using Benchmarks;
using Engine;

// The benchmarks from `drawing` to `scenes` need a display. Without an argument, the simulation is measured.
if (args is ["drawing", .. var worlds])
    return Drawing.Run(worlds);
if (args is ["picture", .. var places])
    return Drawing.RunOwnWork(places);
if (args is ["zones"])
    return Drawing.RunDangerZones();
if (args is ["levels"])
    return Drawing.RunLevels();
if (args is ["scenes"])
    return Scenes.Run();
if (args is ["worlds"])
    return Worlds.Run();
if (args is ["fight"])
    return Fight.Run();
if (args is ["rift"])
    return Fight.RunInRift();
if (args is ["bag"])
    return Bag.Run();
if (args is ["server"])
    return FullServer.Run();

// The bare physics library and the whole engine are measured alternately, so that other programs slow them down equally.
const int warmUp = 500, rounds = 40, frames = 25;
const double maxRatio = 2.5;

var bare = Crowd.Bare();
var live = Crowd.Live();
Run(bare, warmUp);
Run(live, warmUp);

var bareTimes = new List<double>(rounds);
var liveTimes = new List<double>(rounds);

// Don't count memory that the physics library allocates.
long allocated = 0, solverBegan = 0;
Physics.Solver.PreStep += _ => solverBegan = GC.GetAllocatedBytesForCurrentThread();
Physics.Solver.PostStep += _ => allocated -= GC.GetAllocatedBytesForCurrentThread() - solverBegan;
for (int i = 0; i < rounds; i++)
{
    bareTimes.Add(Run(bare, frames));
    long before = GC.GetAllocatedBytesForCurrentThread();
    liveTimes.Add(Run(live, frames));
    allocated += GC.GetAllocatedBytesForCurrentThread() - before;
}
double bareTime = Median(bareTimes), liveTime = Median(liveTimes), ratio = liveTime / bareTime;
double perFrame = (double)allocated / (rounds * frames);

Console.WriteLine($"{Crowd.Tiles} static colliders, {Crowd.Enemies} animated enemies with agents");
Console.WriteLine($"bare physics step  {bareTime:F3} ms");
Console.WriteLine($"simulated frame    {liveTime:F3} ms, {ratio:F2} times as much (at most {maxRatio})");
Console.WriteLine($"allocated a frame  {perFrame:F1} bytes (none)");
bool isGood = ratio <= maxRatio && perFrame < 1;
Console.WriteLine(isGood ? "good" : "TOO MUCH");
return isGood ? 0 : 1;

static double Run(Action frame, int count)
{
    long start = Stopwatch.GetTimestamp();
    for (int i = 0; i < count; i++)
        frame();
    return Stopwatch.GetElapsedTime(start).TotalMilliseconds / count;
}

static double Median(List<double> values)
{
    values.Sort();
    return values[values.Count / 2];
}
