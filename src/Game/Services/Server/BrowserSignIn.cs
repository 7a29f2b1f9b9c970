using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Game.Services.Server;

/// <summary>Opens the identity provider's sign-in page in the browser, and waits on a local port for its redirect.</summary>
sealed class BrowserSignIn : IDisposable
{
    const string Answer = "You're signed in. You can close this page and go back to the game.";
    static readonly TimeSpan patience = TimeSpan.FromMinutes(5);

    readonly TcpListener door = new(IPAddress.Loopback, 0);

    public BrowserSignIn() => door.Start();

    public int Port => ((IPEndPoint)door.LocalEndpoint).Port;

    /// <summary>Returns the code from the redirect, or null if sign-in failed or was cancelled.</summary>
    public async Task<string?> Code(string page, CancellationToken end)
    {
        if (!Browser.Open(page)) return null;
        using var late = CancellationTokenSource.CreateLinkedTokenSource(end);
        late.CancelAfter(patience);
        try
        {
            while (true)
            {
                using var visitor = await door.AcceptTcpClientAsync(late.Token).ConfigureAwait(false);
                if (await Read(visitor, late.Token).ConfigureAwait(false) is { } code) return code;
            }
        }
        catch (OperationCanceledException) { return null; }
    }

    /// <summary>Reads the redirect. Any local program can connect, so requests without a code are ignored.</summary>
    static async Task<string?> Read(TcpClient visitor, CancellationToken late)
    {
        const string Begins = "GET /?code=";
        using var brief = CancellationTokenSource.CreateLinkedTokenSource(late);
        brief.CancelAfter(2000);
        try
        {
            var stream = visitor.GetStream();
            byte[] request = new byte[2048];
            int length = await stream.ReadAsync(request, brief.Token).ConfigureAwait(false);
            string text = Encoding.ASCII.GetString(request, 0, length);
            string? code = text.StartsWith(Begins, StringComparison.Ordinal)
                ? new([.. text.Skip(Begins.Length).TakeWhile(char.IsAsciiLetterOrDigit)]) : null;
            string status = code is null ? "404 Not Found" : "200 OK";
            await stream.WriteAsync(Encoding.ASCII.GetBytes(
                $"HTTP/1.1 {status}\r\nContent-Type: text/plain\r\nContent-Length: {Answer.Length}\r\nConnection: close\r\n\r\n{Answer}"),
                    brief.Token).ConfigureAwait(false);
            return code;
        }
        catch (Exception silent) when (silent is IOException or OperationCanceledException) { return null; }
    }

    public void Dispose() => door.Stop();
}
