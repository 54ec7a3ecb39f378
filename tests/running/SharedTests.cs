using System.Reflection;
using Xunit.Abstractions;
using Xunit.Sdk;

[assembly: TestFramework("Tidewick.Tests.SharedTests", "Tidewick.Tests")]

namespace Tidewick.Tests;

/// <summary>
/// Several processes run the tests together when TIDEWICK_TESTS names a folder: each takes the next class that
/// nobody has begun, so that all end at about the same time.
/// </summary>
public sealed class SharedTests(IMessageSink messages) : XunitTestFramework(messages)
{
    protected override ITestFrameworkExecutor CreateExecutor(AssemblyName assembly) =>
        new Executor(assembly, SourceInformationProvider, DiagnosticMessageSink);

    private sealed class Executor(AssemblyName assembly, ISourceInformationProvider sources, IMessageSink messages)
        : XunitTestFrameworkExecutor(assembly, sources, messages)
    {
        protected override async void RunTestCases(IEnumerable<IXunitTestCase> cases, IMessageSink results, ITestFrameworkExecutionOptions options)
        {
            using var runner = new Runner(TestAssembly, cases, DiagnosticMessageSink, results, options);
            await runner.RunAsync();
        }
    }

    private sealed class Runner(
        ITestAssembly assembly, IEnumerable<IXunitTestCase> cases, IMessageSink messages, IMessageSink results, ITestFrameworkExecutionOptions options)
        : XunitTestAssemblyRunner(assembly, cases, messages, results, options)
    {
        private readonly string home = Folders.Persistent;

        protected override async Task<RunSummary> RunTestCollectionAsync(
            IMessageBus bus, ITestCollection collection, IEnumerable<IXunitTestCase> cases, CancellationTokenSource cancel)
        {
            string name = LongestFirst.ClassOf(collection);
            if (!TestShares.Take(name)) return new RunSummary();

            // Which classes share a process is chance: none may find what another has saved.
            Folders.Persistent = Path.Combine(home, name);
            var summary = await base.RunTestCollectionAsync(bus, collection, cases, cancel);
            TestShares.KeepTime(name, summary.Time);
            TestShares.GiveMemoryBack();
            return summary;
        }
    }
}
