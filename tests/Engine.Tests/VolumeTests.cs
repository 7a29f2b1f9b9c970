using Engine;
using Engine.Physics;

namespace Tests;

/// <summary>Enter, stay and exit events of triggers.</summary>
public sealed class VolumeTests : GameTest
{
    sealed class Ear : Component, ITriggerListener
    {
        public string Heard = "";
        public Action? OnStay, OnLeft;
        public void TriggerEntered(Collider volume, Collider other) => Heard += "in ";
        public void TriggerStays(Collider volume, Collider other) => OnStay?.Invoke();

        public void TriggerLeft(Collider volume, Collider other)
        {
            Heard += "out ";
            OnLeft?.Invoke();
        }
    }

    readonly Ear ear = new(), second = new();
    readonly SceneObject volume = new("volume"), walker = new("walker") { LocalPosition = new(0, -1, 0) };

    void Begin()
    {
        volume.Attach(new BoxCollider(new(4, 4, 4)) { IsTrigger = true });
        volume.Attach(ear);
        volume.Attach(second);
        World.Add(volume);
        walker.Attach(new CharacterController());
        World.Add(walker);
        World.Run(.1f);
    }

    [Theory]
    [InlineData("walks away"), InlineData("is switched off"), InlineData("is destroyed"), InlineData("dies")]
    [InlineData("the volume is switched off")]
    public void Every_trigger_enter_has_an_exit(string how)
    {
        Begin();
        Assert.Equal("in ", ear.Heard);
        if (how == "walks away") walker.Find<CharacterController>()!.Teleport(new(30, 0, 0));
        else if (how == "is switched off") walker.Active = false;
        else if (how == "is destroyed") walker.Destroy();
        else if (how == "dies") walker.Find<CharacterController>()!.DetectCollisions = false;
        else volume.Active = false;
        World.Run(.1f);
        Assert.Equal("in out ", ear.Heard);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void Trigger_callbacks_may_destroy_either_object(bool endsVolume)
    {
        int stays = 0;
        ear.OnStay = () => (endsVolume ? volume : walker).Destroy();
        second.OnStay = () => stays++;
        Begin();
        Assert.Equal("in out ", second.Heard);
        Assert.InRange(stays, 0, 1);
    }

    /// <summary>For example a crate that is destroyed together with the player who found it.</summary>
    [Fact]
    public void A_trigger_may_be_destroyed_together_with_its_visitor()
    {
        Begin();
        var beside = World.Add("beside").Attach(new Ear());
        beside.Object.Attach(new BoxCollider(new(4, 4, 4)) { IsTrigger = true });
        World.Run(.1f);
        ear.OnLeft = () => volume.Active = false;
        walker.Active = false;
        Assert.Equal(("in out ", "in out "), (ear.Heard, beside.Heard));
        walker.Active = true;
        World.Run(.1f);
        Assert.Equal("in out in ", beside.Heard);
    }

    [Fact]
    public void A_carried_trigger_ignores_its_carrier()
    {
        walker.Attach(ear);
        var reach = walker.Add(new SceneObject("reach") { Layer = 7 });
        reach.Attach(new SphereCollider(2) { IsTrigger = true });
        walker.Attach(new CharacterController());
        World.Add(walker);
        World.Run(.1f);
        Assert.Equal("", ear.Heard);
        var gun = World.Add(new SceneObject("gun") { Layer = 7, LocalPosition = new(1, 0, 0) });
        gun.Attach(new SphereCollider(.5f));
        World.Run(.1f);
        Assert.Equal("in ", ear.Heard);
        gun.Destroy();
        World.Run(.1f);
        Assert.Equal("in out ", ear.Heard);
    }
}
