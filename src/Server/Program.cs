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
        if (options.Database == "") DatabaseFile.Require(GameServer.DatabaseOf(options));
        await using var data = new Database(GameServer.DatabaseOf(options));
        await data.Prepare();
        int receivers = await new Inbox(data, new(data, ""))
            .SendFromOperator(options.To, options.Write, options.Cash, options.Gold, options.Diamonds);
        Console.WriteLine(receivers > 0 ? $"Sent. Players reached: {receivers}." : "Not sent: there is no such player.");
        return receivers > 0 ? 0 : 1;
    }
    using var terminal = new ClosedTerminal();                            // the first, since it waits until the others are disposed
    GameServer.CreateFolder(options.Data);
    using var folder = options.IsLocal ? LocalServerFile.Lock(options.Data)
        : options.Database == "" ? await LocalServerFile.TakeOver(options.Data) : null;
    if (options.IsLocal && folder is null) return 0;                      // already running
    await using var server = await GameServer.Start(options);
    var address = StartMessage.AddressForPlayers(options, server.Address);
    using var addressFile = folder is null ? null : LocalServerFile.Put(options.Data, server.Address, options.IsLocal ? null : address);
    StartMessage.Print(options, address, server.Address.Port);
    var end = server.Run(options.Idle, options.Game);
    await Task.WhenAny(end, terminal.Closed, options.IsLocal ? addressFile!.WaitForTakeOver() : end);
    return 0;
}
catch (Exception problem) when (problem is FormatException or IOException or UnauthorizedAccessException or InvalidDataException
    or System.Text.Json.JsonException or System.Data.Common.DbException)
{
    Console.Error.WriteLine(problem.Message);
    // After a double click on Windows, the window would close before anybody can read the message.
    if (OperatingSystem.IsWindows() && args.Length == 0 && !Console.IsInputRedirected)
    {
        Console.Error.WriteLine("Press Enter to close.");
        Console.ReadLine();
    }
    return 2;
}
