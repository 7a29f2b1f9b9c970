using Engine;

// Saves one record again and again until somebody ends the process, and says which save is done: a test ends it at any moment.
var world = new World();
world.Storage.Use(args[0]);
var store = world.Storage.Open("records");
for (int i = 1; ; i++)
{
    store.Save("counter", Enumerable.Repeat(i, 20_000).ToArray());
    Console.WriteLine(i);
}
