// The tests run one after another because they share the engine, its clock and its services.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
