using Engine;
using Game.Core.Tables;
using Game.Player;

namespace Tests;

/// <summary>Base class for tests that take guns into the hand and fire them.</summary>
public abstract class WeaponTest : MatchTest
{
    protected static int Any(WeaponKind kind) => WeaponTable.Instance.All.First(w => w.Kind == kind).WeaponId;

    protected void Hold(PlayerManager me, int weaponId)
    {
        me.WeaponManager.PickUpGun(weaponId, -1);
        Assert.True(World.RunUntil(() => me.WeaponManager.CurrentWeaponId == weaponId && me.WeaponManager.Selector.CanSwitch, 3));
    }

    protected void Fire(PlayerManager me)
    {
        me.WeaponManager.Gun.FireInput = true;
        World.Step(World.PhysicsStep);
    }
}
