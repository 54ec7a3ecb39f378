using Xunit.Abstractions;

[assembly: TestCollectionOrderer("Tidewick.Tests.LongestFirst", "Tidewick.Tests")]

namespace Tidewick.Tests;

/// <summary>Begins with what took longest last time, so that no process is left with it at the end.</summary>
public sealed class LongestFirst : ITestCollectionOrderer
{
    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> collections) =>
        collections.OrderByDescending(c => TestShares.TimeOf(ClassOf(c))).ThenBy(ClassOf, StringComparer.Ordinal);

    // xunit calls the collection of a class "Test collection for Tidewick.Tests.JobTests".
    internal static string ClassOf(ITestCollection collection) => collection.DisplayName[(collection.DisplayName.LastIndexOf(' ') + 1)..];
}
