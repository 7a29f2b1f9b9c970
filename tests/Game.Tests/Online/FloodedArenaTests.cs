using System.Reflection;
using Engine;
using Game.Arena;
using Game.Core;
using Game.Core.Messages;
using Game.Match;
using Game.Weapons.Explosives;
using Game.Weapons.Scenery;

namespace Tests;

/// <summary>
/// A modified client sends many valid messages, each of which adds something to the arena. On other devices that must stay within limits,
/// or their games would freeze.
/// </summary>
public sealed class FloodedArenaTests() : MultiDeviceTest(new(4, loss: 0, latency: .02))
{
    const int Host = 0, Guest = 1;

    /// <summary>Sends 300 messages within three seconds, and returns the number of objects that they added on the other device.</summary>
    int Flood(int attacker, Action<int> send)
    {
        Join();
        Join();
        int CountObjects() => In(worlds[1 - attacker], static () => World.Current.CountObjects());
        int before = CountObjects();
        for (int i = 0; i < 300; i++)
        {
            Do(worlds[attacker], () => send(i));
            Play(.01f);
        }
        Play(.2f);
        return CountObjects() - before;
    }

    static T Private<T>(object owner, string field) =>
        (T)owner.GetType().GetField(field, BindingFlags.NonPublic | BindingFlags.Instance)!.GetValue(owner)!;

    [Fact]
    public void Clouds_need_a_grenade() => Assert.InRange(Flood(Guest, static i => Me.WeaponManager.Projectiles.SendExplosion(
        Explosive.Of(WeaponIds.SmokeGrenade)!, new((byte)WeaponIds.SmokeGrenade, (byte)i), default, null)), 0, 5);

    [Fact]
    public void Bombs_have_a_cooldown() => Assert.InRange(Flood(Guest, static _ =>
    {
        Me.BombPlanter.Place();
        Me.BombPlanter.Detonate();
    }), 0, 10);

    [Fact]
    public void Hosts_can_not_add_many_guns() => Assert.InRange(Flood(Host, static i =>
    {
        int second = GameManager.Instance!.SecondsLeft + 1;
        Private<Message<string>>(GunPickupManager.Instance!, "sendDropped")
            .Send(string.Concat(Enumerable.Range(i * 8 + 5000, 8).Select(id => $"{id},4,0,0,0,0,{second};")));
    }), 0, 100);

    [Fact]
    public void Lists_of_used_objects_stay_short()
    {
        static UsedObjects Crates() => Private<UsedObjects>(CrateManager.Instance!, "opened");
        Flood(Host, static i => Private<Message<int, string>>(Crates(), "sendAll").Send(0, string.Join(',', Enumerable.Range(i * 30, 30))));
        Assert.InRange(In(worlds[Guest], static () => Private<List<int>>(Crates(), "numbers").Count), 0, 200);
    }
}
