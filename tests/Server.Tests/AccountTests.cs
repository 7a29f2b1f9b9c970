using System.Net;
using Network.Service;
using Server.Data;

namespace Tests;

public sealed class AccountTests : ServerTest
{
    [Fact]
    public async Task A_device_signs_in_with_its_key_and_a_second_device_with_a_one_time_code()
    {
        var ann = await SignIn("Ann");
        Assert.Equal(ann.Id, (await SignIn(key: ann.Key)).Id);

        string code = await ann.Client.Request<string>("POST", "/code");
        var second = await SignIn(code: $"{code[..4]} {code[4..].ToLowerInvariant()}");
        Assert.Equal((ann.Id, ann.Number), (second.Id, second.Number));
        Assert.Equal("Ann", (await second.Save()).Entries["name"].Text);
        Assert.Equal(HttpStatusCode.Forbidden, (await Assert.ThrowsAsync<ServiceException>(() => SignIn(code: code))).Status);
    }

    [Fact]
    public async Task A_code_never_moves_a_key_to_another_account()
    {
        var (ann, eve) = (await SignIn("Ann"), await SignIn("Eve"));
        string code = await eve.Client.Request<string>("POST", "/code");
        Assert.Equal(HttpStatusCode.Forbidden, (await Assert.ThrowsAsync<ServiceException>(() => SignIn(key: ann.Key, code: code))).Status);
        Assert.Equal(ann.Id, (await SignIn(key: ann.Key)).Id);
        Assert.Equal(eve.Id, (await SignIn(code: code)).Id);         // the code is still valid
    }

    [Fact]
    public async Task Invalid_signatures_are_rejected()
    {
        var (ann, client) = (await SignIn("Ann"), Connect());
        var hello = await client.Hello();
        byte[] key = ann.Key.ExportSubjectPublicKeyInfo();
        byte[] Signed(string server, string challenge) =>
            ann.Key.SignData(ServiceClient.BytesToSign(server, challenge), System.Security.Cryptography.HashAlgorithmName.SHA256);
        SignIn[] wrong =
        [
            new(key, hello.Challenge, NewKey().SignData(ServiceClient.BytesToSign(Server.Address.Key, hello.Challenge),
                System.Security.Cryptography.HashAlgorithmName.SHA256), true),
            new(key, hello.Challenge, Signed("another server's key", hello.Challenge), true),      // a signature for another server
            new(key, "made up", Signed(Server.Address.Key, "made up"), true),
            new([1, 2, 3], hello.Challenge, Signed(Server.Address.Key, hello.Challenge), true),
            new(NewKey().ExportSubjectPublicKeyInfo(), hello.Challenge, [], true),
        ];
        foreach (var request in wrong)                            // not Forbidden, or a game would forget its account
            Assert.Equal(HttpStatusCode.Unauthorized,
                (await Assert.ThrowsAsync<ServiceException>(() => client.Request("POST", "/sign-in", request))).Status);

        string token = ann.Client.Token;
        foreach (string bad in (string[])["", "x", token[..^1], token[..20] + (token[20] == 'A' ? 'B' : 'A') + token[21..]])
        {
            client.Token = bad;
            Assert.Equal(HttpStatusCode.Unauthorized,
                (await Assert.ThrowsAsync<ServiceException>(
                    () => client.Request("POST", "/progress", new Dictionary<string, ProgressEntry>()))).Status);
            Assert.Equal(HttpStatusCode.Unauthorized,
                (await Assert.ThrowsAsync<ServiceException>(() => client.Request("DELETE", "/me"))).Status);
        }
        Assert.False((await SignIn(key: ann.Key)).Id == "");
        Assert.Equal("Ann", (await ann.Save()).Entries["name"].Text);
    }

    [Fact]
    public async Task A_server_with_a_different_key_is_rejected()
    {
        var known = Connect(Server.Address with { Key = "" });
        await known.Hello();
        Assert.Equal(Server.Address.Key, known.Address.Key);       // the client remembers the key
        await Assert.ThrowsAsync<ServiceException>(() => Connect(Server.Address with { Key = new('0', 64) }).Hello());
    }

    [Fact]
    public async Task Deleting_an_account_removes_all_its_data()
    {
        var (ann, ben) = (await SignIn("Ann", kills: 3), await SignIn("Ben"));
        await ann.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName("Ben"));
        var message = (await ben.WaitForNews(n => n.Messages.Count == 1)).Messages[0];
        await ben.Client.Request("POST", $"/letters/{message.Id}", new MessageResponse(true));
        await ann.Client.Request<string>("POST", "/code");
        await ben.WaitForNews(n => n.Friends.Count == 1);

        await ann.Client.Request("DELETE", "/me");
        Assert.Equal(HttpStatusCode.Unauthorized, (await Assert.ThrowsAsync<ServiceException>(() => ann.Save(("cash", "5")))).Status);
        // The player's other devices must not create the account again.
        Assert.Equal(HttpStatusCode.Forbidden,
            (await Assert.ThrowsAsync<ServiceException>(() => Connect().SignIn(ann.Key, begins: false))).Status);

        await using var data = new Database(DatabaseName);
        foreach (string table in (string[])["player", "proof", "code", "progress", "friend", "letter", "presence", "inside"])
            foreach (IDictionary<string, object> row in await data.Read<dynamic>($"SELECT * FROM {table}"))
                Assert.DoesNotContain(row.Values, value => value is string text && (text.Contains(ann.Id) || text == "Ann"));
        Assert.Empty((await ben.WaitForNews(n => true)).Friends);
    }

    string DatabaseName => global::Server.GameServer.DatabaseOf(Options);
}
