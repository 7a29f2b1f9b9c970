using Engine;

var world = new World();
world.Run(1);
Console.WriteLine($"{world.Time:0.0} s");
