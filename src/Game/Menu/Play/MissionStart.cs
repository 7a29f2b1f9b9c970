using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;
using Game.Modes;

namespace Game.Menu.Play;

/// <summary>
/// Lets a start button lead into a match in which the current mission can be done. If the player carries the wrong gun, the button names
/// the right one and equips it, or shows where to get it.
/// </summary>
static class MissionStart
{
    static MissionTask? Find(Func<MissionTask, bool> condition) => MissionsManager.Instance?.FindOpenTask(condition);

    /// <summary>The selected mode, or another one if a task doesn't count in it.</summary>
    static GameMode Mode => !MatchPreferences.Mode.Respawns && Find(static task => task.Rule.HasRoundLimit) is not null
        ? Array.Find(GameMode.All, static mode => mode.Respawns)! : MatchPreferences.Mode;

    /// <summary>Shows on a start button in the menu what it will do.</summary>
    public static void Show(CaptionButton button)
    {
        if (GunShop.MissingGun is { } gun && !GunShop.IsOwned(gun))
            Set(button, Texts.Of("Get {[GUNNAME]}", new(GunId: gun)), replacesGun: false);
        else if (Mode != MatchPreferences.Mode && GunShop.MissingGun is null)
            Set(button, Texts.Of("Play {[STATIC]}", new(Static: Texts.Of(Mode.Name))), replacesGun: false);
        else Show(button, "START", "START with {[GUNNAME]}");
    }

    /// <summary>Shows on a start button whether it equips a gun that the player owns.</summary>
    public static void Show(CaptionButton button, string start, string startWithGun)
    {
        bool replacesGun = GunShop.MissingGun is { } needed && GunShop.IsOwned(needed);
        Set(button, replacesGun ? Texts.Of(startWithGun, new(GunId: GunShop.MissingGun!.Value)) : Texts.Of(start), replacesGun);
    }

    static void Set(CaptionButton button, string caption, bool replacesGun)
    {
        if (button.Caption.Text.SequenceEqual(caption)) return;
        button.Caption.Set(caption);
        button.IsConsequential = replacesGun;
        button.ChangeAction();
    }

    /// <summary>Equips the gun that the mission requires. Returns false if the player doesn't own it.</summary>
    public static bool EquipGun()
    {
        if (GunShop.MissingGun is not { } gun) return true;
        if (!GunShop.IsOwned(gun)) return false;
        GunShop.Instance!.EquipForMission(gun);
        return true;
    }

    public static void Start()
    {
        if (EquipGun()) MainMenuManager.Instance!.StartBattle(Mode); else MainMenuManager.Instance!.GoToGun(GunShop.MissingGun!.Value);
    }
}
