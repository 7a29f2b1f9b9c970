using Engine;

namespace Game.Core;

/// <summary>Onboarding of a new player: a first battle until it is won or skipped. After a victory, the menu highlights buttons.</summary>
public static class OnboardingProgress
{
    /// <summary>Scene of the first battle.</summary>
    public const string TutorialScene = "TutorialScene";

    const string TutorialKey = "Tutorial", MenuKey = "NewTutorial", ProfileKey = "languageSelected";

    static readonly PerWorld<bool> enabled = new();

    static Engine.Storage.Preferences Preferences => World.Current.Storage.Preferences;

    /// <summary>True if onboarding is enabled. Tests and tools switch it off.</summary>
    public static bool IsEnabled { get => enabled.Value; set => enabled.Value = value; }

    /// <summary>True until the first battle has been completed or skipped, even after a restart.</summary>
    public static bool NeedsTutorial => IsEnabled && !IsTutorialOver && DataManager.Instance!.GameData.GamesPlayed == 0;

    /// <summary>True if language, country and character have been chosen.</summary>
    public static bool HasChosenProfile => Preferences.Int(ProfileKey) != 0;

    /// <summary>True if the first battle was won or left.</summary>
    public static bool IsTutorialOver => Preferences.Int(TutorialKey) != 0;

    /// <summary>True while the menu highlights the next button.</summary>
    public static bool HighlightsMenu => Preferences.Int(MenuKey) == 1;

    /// <summary>Call it when language, country and character have been chosen.</summary>
    public static void SetProfileChosen() => Preferences.Set(ProfileKey, 1);

    /// <summary>Ends the first battle. The menu highlights buttons next.</summary>
    public static void EndTutorial()
    {
        Preferences.Set(TutorialKey, 1);
        Preferences.Set(MenuKey, IsEnabled ? 1 : 2);
    }

    /// <summary>Ends all onboarding.</summary>
    public static void End()
    {
        Preferences.Set(TutorialKey, 1);
        Preferences.Set(MenuKey, 2);
    }
}
