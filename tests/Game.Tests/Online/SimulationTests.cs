using Content;

namespace Tests;

/// <summary>A fault found by the simulation must be reproducible.</summary>
[Trait("Category", "Match")]
public sealed class SimulationTests
{
    static SimulationTests() => GameContent.Register();

    [Fact]
    public void Simulated_matches_are_deterministic()
    {
        var scenario = RandomScenario.Of(2) with { Seconds = 60 };
        scenario = scenario with { Actions = [.. scenario.Actions.Where(action => action.At < scenario.Seconds)] };
        Assert.Equal(Play(scenario), Play(scenario));
        Assert.NotEqual(Play(scenario), Play(scenario with { Seed = 3 }));

        static ulong Play(Scenario scenario)
        {
            var run = new SimulationRun(scenario);
            run.Play();
            return run.Fingerprint;
        }
    }
}
