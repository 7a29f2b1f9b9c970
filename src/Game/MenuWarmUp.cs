using System.Numerics;
using Engine;
using Engine.Interface;
using Game.Menu;
using SkiaSharp;

namespace Game;

/// <summary>
/// Opens every page once in an invisible world, on a background thread. This compiles the code and renders
/// the pictures before the player needs them.
/// </summary>
public static class MenuWarmUp
{
    const float Frame = 1 / 60f;

    /// <summary>Cancel it and join the thread before the program ends: the graphics library must not be in use then.</summary>
    public static Thread Begin(CancellationToken stop)
    {
        var thread = new Thread(() => OpenAll(stop))
        {
            IsBackground = true, Priority = ThreadPriority.Lowest, Name = "menu warm-up",
        };
        thread.Start();
        return thread;
    }

    public static void OpenAll(CancellationToken stop = default)
    {
        var world = new World();
        world.Log.Sink = static (_, _) => { };
        using var entered = world.Enter();
        GameRoot.Build(world);
        var (menu, list) = (MainMenuManager.Instance!, new DrawList());
        var renderedSprites = new HashSet<string>();               // pictures rendered from models are cached
        using var bitmap = new SKBitmap(64, 64);
        using var canvas = new SKCanvas(bitmap);
        menu.ShowMenu();
        foreach (var page in MenuPages.All())
        {
            if (stop.IsCancellationRequested) return;
            menu.Open(page);
            Show();
        }
        foreach (var window in MenuPages.Windows)
        {
            if (stop.IsCancellationRequested) return;
            menu.Open(window);
            Show();
            window.Close();
        }

        void Show()
        {
            world.Step(Frame);
            foreach (var screen in world.Interface.Canvases)
            {
                screen.Paint(list, new Vector2(1280, 720));
                foreach (ref readonly var quad in list.Quads)
                    if (quad.Kind == QuadKind.Sprite && renderedSprites.Add((string)quad.Source!))
                        Resources.Load<Sprite>((string)quad.Source!)?.Paint(canvas);
            }
        }
    }
}
