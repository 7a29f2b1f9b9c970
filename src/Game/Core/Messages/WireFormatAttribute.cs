namespace Game.Core.Messages;

/// <summary>
/// Marks types whose code defines the message format. Any change to it changes <see cref="Protocol.Number"/>, so that incompatible builds
/// don't connect.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
sealed class WireFormatAttribute : Attribute;
