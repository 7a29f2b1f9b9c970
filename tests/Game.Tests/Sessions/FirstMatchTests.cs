using Engine;
using Engine.Input;
using Game.Control.Cameras;
using Game.Core;
using Game.Interface;
using Game.Match;
using Game.Menu;
using Game.Modes;
using Game.Player;

namespace Tests;

/// <summary>Basic controls in a first match.</summary>
public sealed class FirstMatchTests : PlayTest
{
    [Fact]
    public void Mouse_and_keyboard_run_aim_shoot_reload_and_change_the_view()
    {
        MatchSettings.Current.Mode = GameMode.Of("DeathMatch")!;
        MatchSettings.Current.BotCount = 0;
        World.LoadScene("RuinKorrid");
        WaitUntil("the player is in the arena", () => GameManager.Instance is { } match && match.LocalPlayer.Exists());
        PlayerManager me = GameManager.Instance!.LocalPlayer!;
        var from = me.Object.Position;
        Press(Key.W, 1);
        Assert.True((me.Object.Position - from).Length() > 1, "one can run while the others wait");
        WaitUntil("weapons work", () => me.Life.CanUseWeapons, 10);

        var weapon = me.WeaponManager.CurrentWeapon!;
        World.Input.Feed(InputEvent.Down(MouseButton.Left, default));
        Wait(.5f);
        World.Input.Feed(InputEvent.Up(MouseButton.Left, default));
        Wait(.2f);
        Assert.InRange(weapon.ClipAmmo, 20, weapon.ClipSize - 2);
        Press(Key.R);
        WaitUntil("the clip is full again", () => weapon.ClipAmmo == weapon.ClipSize && !me.WeaponManager.Gun.IsReloading, 4);

        Press(Key.Q);
        WaitUntil("the other gun is in hand", () => me.WeaponManager is { CurrentWeaponId: 22, Selector.CanSwitch: true }, 2);

        var view = CameraManager.Instance!.CameraMode;
        Press(Key.V);
        Assert.Equal(CameraManager.NextCameraMode(view), CameraManager.Instance.CameraMode);
    }

    [Fact]
    public void The_tip_of_the_loading_screen_stays_until_weapons_work()
    {
        const string tip = "Look around with the mouse. Move with W, A, S and D.";
        Step();
        LoadingScreen.Instance!.Show("RuinKorrid", afterwards: () => World.LoadScene("RuinKorrid"));
        WaitUntil("the match shows the tip", () => LoadingScreen.Instance.IsHidden && AllWords().Contains(tip));
        WaitUntil("weapons work", () => GameManager.Instance!.LocalPlayer!.Life.CanUseWeapons, 10);
        Assert.DoesNotContain(tip, AllWords());
    }

    /// <summary>Players who have skipped the tutorial learn these keys only before matches.</summary>
    [Theory]
    [InlineData("en"), InlineData("de")]
    public void Tips_name_the_keys_for_everything_that_missions_ask_to_use(string language)
    {
        const int tipCount = 6;
        Texts.Language = language;
        Step();
        var texts = new HashSet<string>();
        for (int i = 0; i < tipCount; i++)
        {
            LoadingScreen.Instance!.Show("RuinKorrid");
            World.Run(.3f);
            texts.UnionWith(AllWords());
            LoadingScreen.Instance.Hide();
            World.Run(.3f);
        }
        Assert.DoesNotContain(texts, static text => text.Contains("{["));
        Assert.All((string[])["HudThrow", "HudNextExplosive", "HudMedKit"], control =>
            Assert.Contains(texts, text => text.Contains($" {Keycap.For(control, isGamepad: false)} ")));
    }
}
