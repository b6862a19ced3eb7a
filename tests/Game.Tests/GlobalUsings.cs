// Tests can't run in parallel because they share the engine, the clock and the managers, which are static.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
