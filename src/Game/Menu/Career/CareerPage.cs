using Engine.Interface;
using Game.Interface;
using Game.Services;

namespace Game.Menu;

/// <summary>The player's profile, statistics and ranking.</summary>
public sealed class CareerPage() : MenuPage(MenuSection.Career)
{
    readonly Identity identity = new();
    readonly StatisticsPane figures = new();
    readonly RankingPane standing = new();

    protected override Element Layout() => new Element().Fill().With(new Box(Theme.Veil).Fill(), MenuUi.IsUpright
        ? MenuUi.Frame(new Stack(gap: 16).Fill(Edge, Top, Edge, Bottom).With(
            new Stack(across: true, gap: 16) { Grow = 1 }.With(identity.Sized(300, 0), standing.Growing()), figures))
        : MenuUi.Frame(identity.Down(0, Edge, 300, Top + 4, Bottom), figures.Fill(356, Top + 4, 396, Bottom),
            standing.Down(1, -Edge, 340, Top + 4, Bottom)));

    protected override void OnEnabled() => Bind(OnlineServices.Account, Refresh);

    void Refresh()
    {
        identity.Refresh();
        figures.Refresh();
        standing.Refresh();
    }
}
