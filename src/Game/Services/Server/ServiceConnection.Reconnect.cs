using System.Net;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Receives events from the server, and reconnects to it.</summary>
public sealed partial class ServiceConnection
{
    /// <summary>Raised when friends or inbox change.</summary>
    internal event Action<News>? News;

    async void ReceiveNews()
    {
        if (Server.Client is not { } server || server == newsClient) return;
        newsClient = server;
        try { await foreach (var news in server.StreamNews(end.Token)) if (server == Server.Client) News?.Invoke(news); }
        catch (ServiceException) { }
        if (!isDeleting) OnConnectionLost(server);
    }

    /// <summary>Reconnects to the player's server, with increasing pauses between attempts.</summary>
    async void Reconnect()
    {
        if (isReconnecting) return;
        isReconnecting = true;
        for (int pause = FirstPause; StaysConnected && !end.IsCancellationRequested; pause = Math.Min(pause * 2, LongestPause))
        {
            int closedBefore = Server.ClosedCount;
            try
            {
                await Authenticate();
                if (IsMember) ReceiveNews(); else if (State != AccountState.Busy) State = AccountState.SignedOut;
                break;
            }
            catch (ServiceException gone) when (gone.Status == HttpStatusCode.Forbidden) { LoseAccount(); }
            catch (ServiceException busy) when (busy.RetryAfter is { } wait)
            {
                pause = (int)Math.Clamp(wait.TotalMilliseconds, pause, LongestPause * 10);
            }
            // After a sign-out, the failure may only come from the closed connection.
            catch (ServiceException)
            {
                if (State != AccountState.Busy && closedBefore == Server.ClosedCount) State = AccountState.NotAvailable;
            }
            retryNow = new();
            do await Task.Delay(FirstPause); while (State == AccountState.Busy); // while the player is signing in
            await Task.WhenAny(Task.Delay(pause - FirstPause), retryNow.Task);
        }
        isReconnecting = false;
    }
}
