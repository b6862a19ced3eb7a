using Xunit.Abstractions;

[assembly: TestCollectionOrderer("Game.Tests.TestOrder", "Game.Tests")]

namespace Game.Tests;

/// <summary>
/// By name. The game keeps much for all of its time, such as options and templates, and the usual order of classes is another one in each run:
/// a test would now and then meet what no other run had left to it.
/// </summary>
public sealed class TestOrder : ITestCollectionOrderer
{
    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> testCollections) =>
        testCollections.OrderBy(static collection => collection.DisplayName, StringComparer.Ordinal);
}
