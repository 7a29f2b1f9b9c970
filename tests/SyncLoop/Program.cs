using Content;
using Engine;
using Game.Core;
using Game.Services;
using Game.Services.Server;
using Network.Service;

// Earns money in every frame and synchronises it with the server, until a test kills the process.
//   SyncLoop FOLDER ADDRESS earn|end [CODE]
// Prints a code for another device, then the earnings that the server has confirmed. "end" synchronises once and exits.
// The earnings of this device are also counted in GamesAtFreeDiamond, which isn't synchronised.
GameContent.Register();
var world = new World();
using var visit = world.Enter();
world.Storage.SetFolder(args[0]);
var data = world.Add("data").Attach(new DataManager());
ServiceConnection.Begin(world, ServerAddress.Read(args[1]), () => throw new ServiceException(null, "There is none."));
var sync = world.Find("service")!.Find<ProgressUploader>()!;
bool isSignedIn = false, isOver = false;
world.Post(SignIn);                                              // so that the code after each await runs in this world, too
for (int frame = 0; !isOver; frame++)
{
    world.Step(World.PhysicsStep);
    if (isSignedIn && args[2] == "earn")
    {
        data.GameData.Cash++;
        data.GameData.GamesAtFreeDiamond++;
    }
    Thread.Sleep(2);
}
world.Storage.Close();

async void SignIn()
{
    var account = OnlineServices.Account;
    while (account.State != OnlineState.SignedIn)
    {
        if (args.Length > 3 && !ServiceConnection.Instance!.IsMember) await account.UseCode(args[3]);
        else if (!ServiceConnection.Instance!.IsMember) await account.SignIn();
        await Task.Delay(20);
    }
    if (args.Length > 3 || args[2] == "earn") Console.WriteLine($"code {await account.CodeForAnotherComputer()}");
    isSignedIn = true;
    while (true)
    {
        int earned = data.GameData.GamesAtFreeDiamond;
        bool isSaved = await sync.SyncNow();
        if (isSaved && args[2] == "end") break;
        if (isSaved) Console.WriteLine(earned);
        await Task.Delay(250);                                    // the server limits a player's requests
    }
    Console.WriteLine($"{data.GameData.GamesAtFreeDiamond} {data.GameData.Cash}");
    isOver = true;
}
