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

    /// <summary>Starts the thread. Cancel it and join it before the program ends, since it uses the graphics library.</summary>
    public static Thread Start(CancellationToken cancellation)
    {
        var thread = new Thread(() => OpenAll(cancellation))
        {
            IsBackground = true, Priority = ThreadPriority.Lowest, Name = "menu warm-up",
        };
        thread.Start();
        return thread;
    }

    /// <summary>Opens all pages and windows on the current thread.</summary>
    public static void OpenAll(CancellationToken cancellation = default)
    {
        var world = new World();
        world.Log.Sink = static (_, _) => { };
        using var entered = world.Enter();
        world.Drawing.HasRenderer = false;
        Fonts.FindSystemFonts();                                  // for emoji in chat, and names in any script
        GameRoot.Build(world);
        var (menu, list) = (MainMenuManager.Instance!, new DrawList());
        var renderedSprites = new HashSet<string>();              // pictures rendered from models are cached
        using var bitmap = new SKBitmap(64, 64);
        using var canvas = new SKCanvas(bitmap);
        menu.ShowMenu();
        foreach (var page in MenuPages.All())
        {
            if (cancellation.IsCancellationRequested) return;
            menu.Open(page);
            RunFrame();
        }
        foreach (var window in MenuPages.Windows)
        {
            if (cancellation.IsCancellationRequested) return;
            menu.Open(window);
            RunFrame();
            window.Close();
        }

        void RunFrame()
        {
            world.Step(Frame);
            foreach (var screen in world.Interface.Canvases)
            {
                screen.Paint(list, new Vector2(1280, 720));
                foreach (ref readonly var quad in list.Quads)
                    if (quad.Kind == QuadKind.Sprite && renderedSprites.Add((string)quad.Source!))
                        Resources.TryLoad<Sprite>((string)quad.Source!)?.Paint(canvas);
            }
        }
    }
}
