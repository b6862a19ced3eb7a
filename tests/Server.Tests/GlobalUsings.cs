// One engine, one clock, one locator: tests of an assembly run one after another.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
