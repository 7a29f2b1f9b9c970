/*
 * Checks how ServerOptions.Read treats command-line arguments: malformed or out-of-range values
 * end in a FormatException that names the option, the value and what was expected.
 */
using Server;

namespace Tests;

public sealed class ServerOptionsTests
{
    /// <summary>
    /// The arguments are split at each space, so no value in these cases can contain one. The whole
    /// message is compared, including its final full stop.
    /// </summary>
    [Theory]
    [InlineData("--accounts abc", "--accounts abc: expected a whole number from 0 to 2147483647.")]
    [InlineData("--port 70000", "--port 70000: expected a whole number from 0 to 65535.")]
    [InlineData("--to 0", "--to 0: expected a whole number from 1 to 2147483647.")]
    [InlineData("--address a/b", "--address a/b: expected an address like play.example.org or [2001:db8::7]:47800.")]
    [InlineData("--database postgres://me@db/zantorix",
        "--database postgres://me@db/zantorix: expected a connection like Host=...;Database=...;Username=...;Password=....")]
    public void Invalid_options_are_rejected(string arguments, string message) =>
        Assert.Equal(message, Assert.Throws<FormatException>(() => ServerOptions.Read(arguments.Split(' '))).Message);

    [Fact]
    public void A_connection_can_call_the_host_server() =>
        Assert.Equal("Host=db;Database=zantorix", ServerOptions.Read(["--database", "Server=db;Database=zantorix"]).Database);

    /// <summary>
    /// A text of 401 characters is refused, not cut.
    /// </summary>
    [Fact]
    public void A_message_is_rejected_if_players_would_only_see_its_beginning() =>
        Assert.Throws<FormatException>(static () => ServerOptions.Read(["--write", new('a', 401)]));
}
