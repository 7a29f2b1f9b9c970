using Engine;

// Saves two records in every frame until a test kills the process. Prints the number of the latest save that was written to the disk.
var world = new World();
using var visit = world.Enter();
world.Storage.SetFolder(args[0]);
var store = world.Storage.Open("records");
store.TryLoad("count", out int last);
for (int i = last + 1; ; i++)
{
    store.Save("count", i);
    store.Save("twin", Enumerable.Repeat(i, 5000).ToArray());
    world.Step(World.PhysicsStep);
    if (i % 20 != 0) continue;
    world.Storage.Finish();
    Console.WriteLine(i);
}
