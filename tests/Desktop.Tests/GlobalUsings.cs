global using Engine;
global using Game;
global using Protocol;
[assembly: CollectionBehavior(DisableTestParallelization = true)]
