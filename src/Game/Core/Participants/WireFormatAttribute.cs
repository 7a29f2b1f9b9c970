namespace Game.Core.Participants;

/// <summary>
/// The code of this type decides how messages are written or read. Any change to it changes <see cref="Protocol.Number"/>, so that
/// different builds don't misread each other.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
sealed class WireFormatAttribute : Attribute;
