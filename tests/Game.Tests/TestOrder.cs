using Xunit.Abstractions;

[assembly: TestCollectionOrderer("Game.Tests.TestOrder", "Game.Tests")]

namespace Game.Tests;

/// <summary>
/// Runs the test classes in alphabetical order. By default their order differs between runs, and because templates and other static data
/// outlive a test, some tests would fail only now and then.
/// </summary>
public sealed class TestOrder : ITestCollectionOrderer
{
    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> testCollections) =>
        testCollections.OrderBy(static collection => collection.DisplayName, StringComparer.Ordinal);
}
