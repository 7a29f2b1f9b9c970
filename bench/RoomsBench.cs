namespace Benchmarks;

/// <summary>
/// Measures the CPU time of the server process with players in full rooms. A number after "rooms" sets the number of players. A run only
/// counts if at least 99 % of the movement arrives in time: an overloaded server does less work.
/// </summary>
static class RoomsBench
{
    const int DefaultPlayers = 1000, Runs = 3;
    const double RequiredInTime = .99;

    public static void Run()
    {
        const int places = RoomPlayers.Places;
        int count = int.TryParse(Environment.GetCommandLineArgs()[^1], out int wanted) ? wanted / places * places : DefaultPlayers;
        using var server = new ServerProcess();
        using var players = new RoomPlayers(server, count);
        for (int i = 0; i < Runs; i++)
        {
            var result = players.Measure(TimeSpan.FromSeconds(10));
            Console.WriteLine($"{players.Count} players in rooms of {places}: {result}, {server.Process.WorkingSet64 / 1e6:F0} MB: "
                + (result.InTime < RequiredInTime ? "does not count" : $"{players.Count / result.ServerCores:F0} players per core"));
        }
    }
}
