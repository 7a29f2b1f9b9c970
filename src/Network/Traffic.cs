namespace Network;

/// <summary>Traffic of a connection since it was created, without the 28 bytes of IP and UDP headers per datagram.</summary>
public readonly record struct Traffic(long BytesSent, long BytesReceived, long DatagramsSent, long DatagramsReceived)
{
    public Traffic Since(in Traffic then) => new(BytesSent - then.BytesSent, BytesReceived - then.BytesReceived,
        DatagramsSent - then.DatagramsSent, DatagramsReceived - then.DatagramsReceived);
}
