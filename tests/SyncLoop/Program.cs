using Content;
using Engine;
using Game.Core;
using Game.Services;
using Game.Services.Server;
using Network.Service;

// Earns money in every frame and tells the server of it, until somebody ends the process. It says how much of it the server has
// confirmed. What was earned on this computer is also counted in a value that stays here, so that a test can add up.
//   SyncLoop FOLDER ADDRESS earn|end [CODE]
GameContent.Register();
var world = new World();
using var visit = world.Enter();
world.Storage.SetFolder(args[0]);
var data = world.Add("data").Attach(new DataManager());
ServiceConnection.Begin(world, ServerAddress.Read(args[1]), () => throw new ServiceException(null, "Not here."));
var records = world.Find("service")!.Find<ProgressSync>()!;
bool isIn = false, isOver = false;
world.Post(Come);                                                // what follows an await then runs in the world, too
for (int frame = 0; !isOver; frame++)
{
    world.Step(World.PhysicsStep);
    if (isIn && args[2] == "earn")
    {
        data.Gamedata.Cash++;
        data.Gamedata.EquippedSecondaryGunId++;
    }
    Thread.Sleep(2);
}
world.Storage.Close();

async void Come()
{
    var account = OnlineServices.Account;
    while (account.State != AccountState.SignedIn)
    {
        if (args.Length > 3 && !ServiceConnection.Instance!.IsMember) await account.UseCode(args[3]);
        else if (!ServiceConnection.Instance!.IsMember) await account.SignIn();
        await Task.Delay(20);
    }
    if (args.Length > 3 || args[2] == "earn") Console.WriteLine($"code {await account.CodeForAnotherComputer()}");
    isIn = true;
    while (true)
    {
        int earned = data.Gamedata.EquippedSecondaryGunId;
        bool isSaved = await records.SyncNow();
        if (isSaved && args[2] == "end") break;
        if (isSaved) Console.WriteLine(earned);
        await Task.Delay(250);                                    // the server limits a player's requests
    }
    Console.WriteLine($"{data.Gamedata.EquippedSecondaryGunId} {data.Gamedata.Cash}");
    isOver = true;
}
