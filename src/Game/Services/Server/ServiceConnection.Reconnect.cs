using System.Net;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Receives events from the server, and reconnects to it.</summary>
public sealed partial class ServiceConnection
{
    /// <summary>Raised when friends or inbox change.</summary>
    internal event Action<News>? News;

    async void Listen()
    {
        if (line is not { } server || server == heard) return;
        heard = server;
        try { await foreach (var news in server.Listen(end.Token)) if (server == line) News?.Invoke(news); }
        catch (ServiceException) { }
        if (!isDeleting) Lose(server);
    }

    /// <summary>Reconnects to the player's server, with increasing pauses between attempts.</summary>
    async void Return()
    {
        if (returning) return;
        returning = true;
        for (int pause = FirstPause; IsAwaited && !end.IsCancellationRequested; pause = Math.Min(pause * 2, LongestPause))
        {
            int mine = lines;
            try
            {
                await Identify();
                if (IsMember) Listen(); else if (State != AccountState.Busy) State = AccountState.SignedOut;
                break;
            }
            catch (ServiceException gone) when (gone.Status == HttpStatusCode.Forbidden) { Forget(); }       // deleted on another device
            catch (ServiceException busy) when (busy.RetryAfter is { } wait)
            {
                pause = (int)Math.Clamp(wait.TotalMilliseconds, pause, LongestPause * 10);
            }
            // After a sign-out, the connection that was just ended says nothing about the server.
            catch (ServiceException) { if (State != AccountState.Busy && mine == lines) State = AccountState.NotAvailable; }
            sooner = new();
            do await Task.Delay(FirstPause); while (State == AccountState.Busy);        // the player is signing in at the moment
            await Task.WhenAny(Task.Delay(pause - FirstPause), sooner.Task);
        }
        returning = false;
    }
}
