using Game.Core;
using Game.Menu.Play;
using Game.Menu.Popups;
using Game.Modes;
using Game.Online;

namespace Game.Menu;

/// <summary>Starts matches from the menu and returns from them.</summary>
public sealed partial class MainMenuManager
{
    /// <summary>Starts a match against bots with the last settings.</summary>
    /// <param name="mode">Replaces the selected mode for this match.</param>
    public void StartBattle(GameMode? mode = null)
    {
        EndGuide();
        MatchPreferences.Apply();
        var settings = MatchSettings.Current;
        (settings.Mode, settings.BotCount) = (mode ?? settings.Mode, MatchLimits.MaxBots);
        LoadMatch(settings.ArenaName, picture: settings.ArenaName);
    }

    /// <summary>
    /// Joins an online match of the selected mode. The loading screen appears at once, and the search
    /// can be cancelled until a match is found.
    /// </summary>
    public async Task QuickPlay()
    {
        var loading = LoadingScreen.Instance!;
        if (loading.IsRequested) return;
        EndGuide();
        MatchPreferences.Apply();
        loading.Show(cancel: GiveUp);
        string problem = await OnlinePlay.Quick();
        if (problem == "") return;
        GiveUp();
        Open(MessagePopup.NoNetwork(problem, () => _ = QuickPlay()));

        void GiveUp()
        {
            RoomMembership.LeaveOrCancel();
            loading.Hide();
        }
    }

    /// <summary>Ends the guide for new players, but not by a press before it appears.</summary>
    void EndGuide() { if (OnboardingProgress.HighlightsMenu && shell.HasGuide) OnboardingProgress.End(); }

    /// <summary>Starts the tutorial match, unless the player has already completed or skipped the introduction.</summary>
    public void StartTutorial() { if (!OnboardingProgress.IsTutorialOver) LoadMatch(OnboardingProgress.TutorialScene, picture: ""); }

    /// <summary>Loads a match. Repeated presses are ignored while the loading screen is open.</summary>
    void LoadMatch(string sceneName, string picture)
    {
        var loading = LoadingScreen.Instance!;
        if (loading.IsRequested) return;
        RoomMembership.LeaveOrCancel();
        loading.Show(picture, HideMenu, () => World.LoadScene(sceneName));
    }

    /// <summary>
    /// Leaves the match and opens the menu. The room is left at once, so that it can't take the player along to the next arena.
    /// </summary>
    public void ReturnToMenu()
    {
        RoomMembership.LeaveOrCancel();
        var loading = LoadingScreen.Instance!;
        if (!loading.IsRequested) loading.Show(afterwards: () => World.LoadScene(MenuScene.Name), fadeOut: .5f);
    }
}
