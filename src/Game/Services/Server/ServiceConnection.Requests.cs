using System.Net;
using Game.Core.Saved;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Requests to the server, repeated once if the token has expired or the server has restarted.</summary>
public sealed partial class ServiceConnection
{
    internal Task<T> Request<T>(string method, string path, object? body = null) => Use(server => server.Request<T>(method, path, body));

    internal Task Request(string method, string path, object? body = null) => Use(async server =>
    {
        await server.Request(method, path, body);
        return true;
    });

    /// <summary>Sends changes of the player's progress. Returns all progress of the account, unless it is impossible.</summary>
    internal async Task<ProgressAnswer> RequestProgress(Dictionary<string, ProgressEntry> changes)
    {
        var answer = await Request<ProgressAnswer>("POST", "/progress", changes);
        return SyncedProgress.IsPossible(answer.Entries) ? answer
            : throw new ServiceException(HttpStatusCode.ServiceUnavailable, "The server has sent impossible progress.");
    }

    internal Task<(FriendRequestResult Result, long Player)> RequestFriend(string name) => Use(server => server.RequestFriend(name));

    async Task<T> Use<T>(Func<ServiceClient, Task<T>> request)
    {
        bool isOld = Server.Client is not null;
        try { return await Use(await Server.Connect(), request); }
        catch (ServiceException gone) when (isOld && gone.IsUnreachable)
        {
            // the server has shut down since, such as the one on this computer: use the new one
            return await Use(await Server.Connect(), request);
        }
    }

    async Task<T> Use<T>(ServiceClient server, Func<ServiceClient, Task<T>> request)
    {
        try
        {
            try
            {
                await AddMissingToken(server);
                return await request(server);
            }
            catch (ServiceException old) when (old.Status == HttpStatusCode.Unauthorized && IsMember)
            {
                await Authenticate(server, Account!, begins: false); // the token had expired
                return await request(server);
            }
        }
        catch (ServiceException lost) when (lost.Status is null)
        {
            OnConnectionLost(server);
            throw;
        }
    }

    /// <summary>
    /// Signs in a player whose reconnect hasn't finished yet. Otherwise they would join a match as a guest, whom friends can't find. If the
    /// server refuses, the request is sent without a token.
    /// </summary>
    async Task AddMissingToken(ServiceClient server)
    {
        if (server.Token != "" || !IsMember || Session == OnlineState.Connecting) return;
        try { await Authenticate(server, Account!, begins: false); }
        catch (ServiceException refused) when (refused.Status is not null) { }
    }
}
