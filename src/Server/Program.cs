using System.Globalization;
using Network.Service;
using Server;
using Server.Data;
using Server.Social;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
try
{
    var options = ServerOptions.Read(args);
    if (options.Help) { Console.WriteLine(ServerOptions.HelpText); return 0; }
    if (options.Backup != "")
    {
        if (options.Database != "") throw new FormatException("--backup copies players.db. For PostgreSQL, use pg_dump.");
        DatabaseFile.BackUp(GameServer.DatabaseOf(options), options.Backup);
        return 0;
    }
    if (options.Write != "")
    {
        await using var data = new Database(GameServer.DatabaseOf(options));
        await data.Prepare();
        int receivers = await new Inbox(data, new(data, ""))
            .SendFromOperator(options.To, options.Write, options.Cash, options.Gold, options.Diamonds);
        Console.WriteLine($"Sent. Players reached: {receivers}.");
        return receivers > 0 ? 0 : 1;
    }
    using var instanceLock = options.IsLocal ? LocalServerFile.Lock(options.Data) : null;
    if (options.IsLocal && instanceLock is null) return 0;                // already running
    await using var server = await GameServer.Start(options);
    using var addressFile = options.IsLocal ? LocalServerFile.Put(options.Data, server.Address) : null;
    StartMessage.Print(options, server.Address);
    await server.Run(options.Idle);
    return 0;
}
catch (Exception problem) when (problem is FormatException or IOException or UnauthorizedAccessException or InvalidDataException
    or System.Data.Common.DbException)
{
    Console.Error.WriteLine(problem.Message);
    return 2;
}
