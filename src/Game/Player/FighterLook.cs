using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core.Tables;

namespace Game.Player;

/// <summary>A texture by itself: the colours of its plates and of the trim. Content offers one as "Colours/" and its number.</summary>
public sealed record FighterColours(uint Plates, uint Trim)
{
    static readonly FighterColours none = new(Engine.Drawing.Colour.White, Engine.Drawing.Colour.White);

    public static FighterColours Of(int texture) => Resources.Load<FighterColours>($"Colours/{texture}") ?? none;
}

/// <summary>
/// How somebody looks in an outfit: his body, and the linear colour of its plates, which a team may replace by its own. Content
/// offers one as "Fighter/", the character's number and the texture's.
/// </summary>
public sealed record FighterLook(Mesh Body, Vector3 Colour)
{
    static readonly FighterLook none = new(new Mesh([], [], true), Vector3.One);

    /// <summary>Who wears a texture that nobody knows is shown in his first one.</summary>
    public static FighterLook Of(Outfit outfit)
    {
        var character = PlayerCombinationsHolder.Instance.GetPlayer(Math.Max(1, outfit.Character));
        return Resources.Load<FighterLook>($"Fighter/{outfit.Character}/{outfit.Texture}")
            ?? Resources.Load<FighterLook>($"Fighter/{character.PlayerCombinationId}/{character.DefaultTextureId}") ?? none;
    }
}
