using System.Numerics;

namespace Simulation;

/// <summary>
/// Compares the sounds that each device has played with those of the device that controls the fighter, or with the host's for sounds of the
/// arena. Since almost everything in a match makes a sound, this finds whatever isn't shown to others, or shown at another place or time.
/// </summary>
static class SoundComparison
{
    /// <summary>Largest difference in time and place between two devices.</summary>
    const double MaxDelay = 1;
    const float MaxDistance = 4;

    /// <summary>
    /// Number of sounds of one kind that may differ, and the share of them that may differ in addition. Bullets that a running teammate
    /// deflects differ most, because the teammate isn't at the same place on all devices.
    /// </summary>
    const int AllowedNumber = 12;
    const float AllowedShare = .2f;

    /// <summary>Sounds that only the player's own device plays, and random ones of the scenery.</summary>
    static readonly string[] exceptions = ["Gun Change2", "shell", "neon/spark"];

    public static IEnumerable<(string Fact, string Details)> Differences(MatchView view)
    {
        foreach (var device in view.Devices)
            foreach (var other in device.DevicesInMatch)
                if (other != device && device.IsInRoomMatch)
                    foreach (var difference in Differences(device, other)) yield return difference;
    }

    /// <summary>Compares the sounds on a device that another device decides.</summary>
    static IEnumerable<(string, string)> Differences(DeviceView device, DeviceView authority)
    {
        double since = Math.Max(device.Device.Recorder.MatchSince, authority.Device.Recorder.MatchSince) + MaxDelay;
        var expected = SoundsOf(authority);
        var played = SoundsOf(device);
        foreach (string id in expected.Concat(played).Select(static sound => sound.Id).Distinct().Except(exceptions))
        {
            List<RecordedSound> here = [.. played.Where(sound => sound.Id == id)], there = [.. expected.Where(sound => sound.Id == id)];
            int same = CountSame(here, there), most = Math.Max(here.Count, there.Count);
            if (most - same > AllowedNumber + AllowedShare * most)
                yield return ($"the sound {id}", $"{device.Device.Name} has played {here.Count}, {authority.Device.Name} {there.Count}, "
                    + $"and {same} were the same");
        }

        List<RecordedSound> SoundsOf(DeviceView on) => [.. on.Device.Recorder.Sounds.Where(sound => sound.At > since
            && (sound.Fighter < 0 ? authority.IsHost : Network.ObjectId.OwnerOf(sound.Fighter) == authority.Me))];
    }

    /// <summary>Number of sounds that both devices have played at about the same time and place.</summary>
    static int CountSame(List<RecordedSound> some, IEnumerable<RecordedSound> theirs)
    {
        var others = theirs.ToList();
        int same = 0;
        foreach (var sound in some)
        {
            int index = others.FindIndex(other => other.Fighter == sound.Fighter && Math.Abs(other.At - sound.At) < MaxDelay
                && Vector3.Distance(other.Position, sound.Position) < MaxDistance);
            if (index < 0) continue;
            others.RemoveAt(index);
            same++;
        }
        return same;
    }
}
