using System.Numerics;
using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Player;

namespace Game.Hud;

/// <summary>What one did for one's team in a round, shown before the lists: kills, deaths, and each accomplishment popping in.</summary>
sealed class TeamResult : Element
{
    const float Before = 1, Each = .5f, After = 2, Pop = .2f, PopScale = 1.5f;

    readonly Label title = Ui.Heading("", 46), own = Ui.Text("", Theme.Large, Theme.Soft, Weight.Bold);
    readonly Grid icons = new(9, new(104, 104), 12);
    Routine playing;

    public TeamResult() =>
        this.Fill(0, 90, 0, 0).With(new Stack(gap: 26) { Align = .5f }.Across(0, 20, 0).With(title, own, icons)).Hidden();

    /// <summary>False when there is nothing to show: then the lists come at once.</summary>
    public bool Play(PlayerManager player, bool won, Action whenShown)
    {
        var earned = player.GamePlayEventSync.GetEarnedAchievements();
        Active = earned.Count > 0;
        playing.Stop();
        if (!Active) return false;
        title.Set(Texts.Of(won ? "YOUR TEAM HAS WON" : "YOUR TEAM HAS LOST"));
        title.Ink = won ? Theme.Gold : Theme.Danger;
        var done = player.PlayerMissionProgress;
        own.Set($"{Texts.Of("KILL")} : {done.NoOfKills}      {Texts.Of("DEATH")} : {done.NoOfDeaths}");
        foreach (var old in icons.Children) old.Destroy();
        playing = World.Current.Routines.Run(Show(earned, whenShown));
        return true;
    }

    IEnumerator<Wait> Show(List<string> earned, Action done)
    {
        yield return Wait.Seconds(Before);
        foreach (string title in earned)
        {
            if (!ActiveInHierarchy) yield break;                  // closed meanwhile
            var icon = icons.Add(new Picture("UI/" + title));
            World.Current.Tweens.Scale(icon, new Vector3(PopScale), Pop)
                .OnComplete(() => World.Current.Tweens.Scale(icon, Vector3.One, Pop));
            yield return Wait.Seconds(Each);
        }
        yield return Wait.Seconds(After);
        if (!ActiveInHierarchy) yield break;
        Active = false;
        done();
    }
}
