using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core.Tables;

namespace Game.Player;

/// <summary>Colours of an outfit texture: armour plates and trim. Loaded from "Colours/{texture id}".</summary>
public sealed record CharacterColours(uint Plates, uint Trim)
{
    static readonly CharacterColours none = new(Engine.Drawing.Colour.White, Engine.Drawing.Colour.White);

    public static CharacterColours Of(int texture) => Resources.Load<CharacterColours>($"Colours/{texture}") ?? none;
}

/// <summary>
/// Body mesh and linear plate colour of an outfit; team colours can override the latter. Loaded from "Fighter/{character id}/{texture id}".
/// </summary>
public sealed record CharacterLook(Mesh Body, Vector3 Colour)
{
    static readonly CharacterLook none = new(new Mesh([], [], true), Vector3.One);

    /// <summary>Look of an outfit. Unknown textures fall back to the character's default one.</summary>
    public static CharacterLook Of(Outfit outfit)
    {
        var character = CharacterTable.Instance.Get(Math.Max(1, outfit.Character));
        return Resources.TryLoad<CharacterLook>($"Fighter/{outfit.Character}/{outfit.Texture}")
            ?? Resources.Load<CharacterLook>($"Fighter/{character.Id}/{character.DefaultTextureId}") ?? none;
    }
}
