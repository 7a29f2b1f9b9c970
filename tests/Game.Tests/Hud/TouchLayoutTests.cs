using System.Numerics;
using Engine.Input;
using Engine.Interface;
using Game.Core;
using Game.Hud;
using Game.Menu;

namespace Tests;

/// <summary>Touch controls and their layout editor.</summary>
public sealed class TouchLayoutTests : MatchTest
{
    void Finger(InputKind kind, Vector2 at)
    {
        World.Input.Feed(InputEvent.Touch(kind, 1, at));
        World.Run(.06f);
    }

    /// <summary>The visible control.</summary>
    Element Fire(string above)
    {
        World.Run(.06f);
        return (Element)World.Find(above)!.Descendant("HudFire")!;
    }

    static TouchLayoutPanel OpenEditor()
    {
        var editor = new TouchLayoutPanel();
        MainMenuManager.Instance!.Open(editor);
        return editor;
    }

    [Fact]
    public void The_move_stick_appears_at_the_first_touch()
    {
        Begin(bots: 0);
        World.Input.Feed(InputEvent.Touch(InputKind.TouchDown, 1, new(200, 500)));
        World.Input.Feed(InputEvent.Touch(InputKind.TouchMove, 1, new(200, 430)));
        World.Run(.06f);
        Assert.Equal(1, World.Input.Axis("HudVertical"));
    }

    [Fact]
    public void Edited_touch_layouts_apply_in_matches_until_reset()
    {
        Begin(bots: 0);
        Finger(InputKind.TouchDown, new(300, 400));
        Finger(InputKind.TouchUp, new(300, 400));
        var designed = Fire("hud").CanvasBounds.Centre;
        var editor = OpenEditor();
        var control = Fire(nameof(TouchLayoutPanel));
        Assert.Equal(designed, control.CanvasBounds.Centre);
        Finger(InputKind.TouchDown, designed);
        Finger(InputKind.TouchMove, new(640, 300));
        Finger(InputKind.TouchUp, new(640, 300));
        editor.Close();
        Assert.True(Vector2.Distance(new(640, 300), Fire("hud").CanvasBounds.Centre) < 1);
        Assert.True(DataManager.Instance!.ExistsData("HudFirePosition", usePreferencesStore: false));
        editor = OpenEditor();
        World.Run(.06f);
        new Screen(World).Click("Reset");
        editor.Close();
        Assert.Equal(designed, Fire("hud").CanvasBounds.Centre);
    }
}
