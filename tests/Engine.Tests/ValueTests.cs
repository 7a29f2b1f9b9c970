using Engine;
using Engine.Interface;

namespace Tests;

public class ValueTests : GameTest
{
    readonly Canvas canvas;

    public ValueTests() => canvas = World.Add(new Canvas("test", 0));

    [Fact]
    public void Controls_follow_a_value_while_visible_and_change_it()
    {
        var volume = new Value<float>(8, 0, 10);
        int moved = 0;
        var slider = new Slider(0, 10, default, default, default) { Step = 1 }.Bind(volume);
        slider.Changed += _ => moved++;
        canvas.Add(slider.At(0, 0, width: 100, height: 20));
        Assert.Equal(8, slider.Value);
        volume.Current = 40;
        Assert.Equal((10, 10, 0), (volume.Current, slider.Value, moved));
        slider.Active = false;
        volume.Current = 2;
        Assert.Equal(10, slider.Value);
        slider.Active = true;
        Assert.Equal(2, slider.Value);
        slider.Name = "volume";
        World.Step(.02f);
        new Screen(World).Click("volume");                         // in its middle
        Assert.Equal((5, 1), (volume.Current, moved));
    }

    sealed class Source : INotifyChanged
    {
        Action? changed;
        public int Subscribers => changed?.GetInvocationList().Length ?? 0;
        public event Action? Changed { add => changed += value; remove => changed -= value; }
        public void Change() => changed?.Invoke();
    }

    sealed class Page(Source source) : Panel
    {
        public int Updates { get; private set; }
        protected override Element Layout() => new();
        protected override void OnEnabled() => Bind([source, source], () => { if (++Updates == 3) Close(); });
    }

    [Fact]
    public void Hidden_and_destroyed_panels_are_not_subscribed()
    {
        var source = new Source();
        var page = new Page(source);
        canvas.Add(page.Build());
        Assert.Equal((0, 0), (source.Subscribers, page.Updates));
        page.Show();
        Assert.Equal((2, 1), (source.Subscribers, page.Updates));
        source.Change();                                           // the second update closes the page
        Assert.Equal((0, 3), (source.Subscribers, page.Updates));
        page.Show();
        source.Change();
        page.Object.Destroy();
        World.Step(.02f);
        Assert.Equal((0, 6), (source.Subscribers, page.Updates));
    }
}
