using Engine;

// Plays, and saves two records in every frame, until somebody ends the process. Now and then it says which save is on the disk:
// a test ends it at any moment and looks at what is left.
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
