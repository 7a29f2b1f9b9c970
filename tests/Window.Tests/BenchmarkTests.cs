/*
 * Starts the benchmark program in a process of its own for each set of arguments and waits until
 * it reports its server, then kills it with its child processes. Its temporary files go to a
 * folder of Run.
 */
using System.Diagnostics;

namespace Tests;

/// <summary>Benchmarks run so rarely that nobody would notice if they no longer started.</summary>
[Trait("Category", "Process")]
public sealed class BenchmarkTests : IDisposable
{
    readonly Run run = new();

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData("rooms"), InlineData("quick"), InlineData("visitors"), InlineData("flood"), InlineData("kills")]
    [InlineData("programs", "turnover")]
    public void Benchmarks_start_their_server(params string[] arguments)
    {
        string program = AppContext.BaseDirectory.Replace(Path.Combine("tests", "Window.Tests"), "bench") + "bench.dll";
        var start = new ProcessStartInfo("dotnet", [program, .. arguments]) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["TMPDIR"] = run.File("");               // killed programs leave their files behind
        using var bench = Process.Start(start)!;
        string? line;
        // At the end of the output, line is null, and null == false is false, so a program that
        // exits early ends the loop, too.
        do line = bench.StandardOutput.ReadLine(); while (line?.StartsWith("server: ") == false);
        bench.Kill(entireProcessTree: true);
        bench.WaitForExit();
        Assert.True(line is not null, line is null ? bench.StandardError.ReadToEnd() : "");
    }
}
