/*
 * Tests sign-in through an external provider, from the server's side and from the game's.
 * Configure starts a small web server that plays the provider and writes the provider.json that
 * points to it. A sign-in asks the game server for a start page, follows the redirects through the
 * provider, and ends at an address of the game that carries a code. That code, together with the
 * device's key, then signs the player in. The simulated provider keeps one challenge at a time, so
 * sign-ins within a test have to follow one another.
 */
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Game.Services;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Network.Service;

namespace Tests;

/// <summary>Sign-in with an external provider, simulated by a strict one.</summary>
public sealed class ProviderTests : ServerTest
{
    readonly WebApplication provider = WebApplication.CreateSlimBuilder().Build();
    /// <summary>
    /// Maps a code of the provider to the challenge it was granted for. The code is the same each
    /// time, so a new authorization replaces the previous challenge.
    /// </summary>
    readonly Dictionary<string, string> challenges = [];
    /// <summary>
    /// Account at the provider. It is read when /user is requested, so assigning it between two
    /// sign-ins changes who signs in.
    /// </summary>
    string player = "4711";

    protected override void Configure()
    {
        // Port 0 lets the system choose a free port. The real one is known after the start, which
        // is why the file with the addresses is written last.
        provider.Urls.Add("http://127.0.0.1:0");
        provider.MapGet("/authorize", (HttpRequest request) =>
        {
            Assert.Equal("S256", request.Query["code_challenge_method"]);
            challenges["granted"] = request.Query["code_challenge"]!;
            string state = Uri.EscapeDataString(request.Query["state"]!);
            return Results.Redirect($"{request.Query["redirect_uri"]}?code=granted&state={state}");
        });
        provider.MapPost("/token", async (HttpRequest request) =>
        {
            var form = await request.ReadFormAsync();
            // The challenge is the SHA-256 hash of the verifier in URL-safe Base64 without
            // padding. The same form has to be built here, or the comparison fails for a correct
            // verifier.
            string proof = Convert.ToBase64String(SHA256.HashData(Encoding.ASCII.GetBytes(form["code_verifier"]!))).TrimEnd('=')
                .Replace('+', '-').Replace('/', '_');
            return proof == challenges[form["code"]!] && form["client_secret"] == "secret"
                ? Results.Json(new { access_token = "good", token_type = "Bearer" }) : Results.BadRequest();
        });
        provider.MapGet("/user", (HttpRequest request) => request.Headers.Authorization == "Bearer good"
            ? Results.Json(new { sub = player }) : Results.Unauthorized());
        provider.StartAsync().Wait();
        string url = provider.Urls.First();
        File.WriteAllText(Path.Combine(Folder, "provider.json"),
            $$"""
            { "name": "Stand-in", "clientId": "game", "clientSecret": "secret",
              "authorize": "{{url}}/authorize", "token": "{{url}}/token", "user": "{{url}}/user", "id": "sub" }
            """);
    }

    /// <summary>Goes through the sign-in as a browser. Returns the final address, which the game listens on.</summary>
    async Task<Uri> SignInOnWebsite(ECDsa device, int port = 5000)
    {
        string start = await Connect().Request<string>("POST", "/provider",
            new ProviderSignInRequest(device.ExportSubjectPublicKeyInfo(), port));
        // The walk stops at the port the game would listen on, without requesting that address,
        // since nothing listens there in this test.
        return await Browse(new($"https://{Server.Address.Authority}{start}"), page => page.Port == port);
    }

    /// <summary>Follows redirects from a page until one leads to the game.</summary>
    static async Task<Uri> Browse(Uri page, Predicate<Uri> isGame)
    {
        // Redirects are followed by hand, because an automatic one would also request the game's
        // address. The cookies last for one walk, so separate sign-ins share none.
        using var browser = new HttpClient(new HttpClientHandler
        {
            ServerCertificateCustomValidationCallback = (_, _, _, _) => true, AllowAutoRedirect = false, CookieContainer = new(),
        });
        while (!isGame(page))
        {
            using var answer = await browser.GetAsync(page);
            Assert.Equal(HttpStatusCode.Found, answer.StatusCode);
            // The address must be absolute: both the port check and the next request fail on a
            // relative one.
            page = answer.Headers.Location!;
        }
        return page;
    }

    /// <summary>
    /// Takes the rest of the query, so the code has to be its first and sole parameter.
    /// </summary>
    static string CodeIn(Uri page) => page.Query["?code=".Length..];

    [Fact]
    public async Task An_external_account_signs_in_the_same_player_on_every_device()
    {
        Assert.Equal("Stand-in", (await Connect().Hello()).Provider);
        var ann = await SignIn("Ann");
        string code = CodeIn(await SignInOnWebsite(ann.Key));
        Assert.Equal(ann.Id, (await SignIn(key: ann.Key, code: code)).Id);          // linked to the existing account
        using var second = NewKey();
        Assert.Equal(ann.Id, (await SignIn(key: second, code: CodeIn(await SignInOnWebsite(second)))).Id);

        player = "somebody else";
        var eve = NewKey();
        // This code was issued for the key of the second device. Eve presents it with her own key
        // and has to be refused; a code issued for her key then gives her an account other than
        // Ann's.
        string stolen = CodeIn(await SignInOnWebsite(second));
        Assert.Equal(HttpStatusCode.Forbidden, (await Assert.ThrowsAsync<ServiceException>(() => SignIn(key: eve, code: stolen))).Status);
        Assert.NotEqual(ann.Id, (await SignIn(key: eve, code: CodeIn(await SignInOnWebsite(eve)))).Id);
    }

    [Fact]
    public void Players_who_sign_in_first_on_a_second_computer_learn_the_way_to_their_account()
    {
        OnlineGame desktop = Start("Ann"), laptop = Start("Annie");
        Assert.Equal(Terms.Done, desktop.Run(desktop.Account.SignIn));
        Assert.Equal(Terms.Done, desktop.Run(desktop.Account.SignInWithProvider));
        long number = desktop.Account.Number;
        Assert.Equal("", desktop.Account.Provider);               // nothing left to link

        Assert.Equal(Terms.Done, laptop.Run(laptop.Account.SignIn));
        Assert.Equal("Stand-in", laptop.Account.Provider);
        // The laptop already has an account of its own, while the provider's account belongs to
        // the desktop's. They are not merged: the player has to sign out first, and the provider
        // then leads to the desktop's number.
        Assert.Equal(Terms.LinkedElsewhere, laptop.Run(laptop.Account.SignInWithProvider));
        Assert.Equal(Terms.Done, laptop.Run(laptop.Account.SignOut));
        Assert.Equal(Terms.Done, laptop.Run(laptop.Account.SignInWithProvider));
        Assert.Equal(number, laptop.Account.Number);
    }

    /// <summary>An open account window offers the provider only then.</summary>
    [Fact]
    public void The_game_reports_when_it_knows_the_provider()
    {
        var game = new OnlineGame(null);
        string shown = "";
        game.Account.Changed += () => shown = game.Account.Provider;
        game.Change(() => game.Rooms.Region = new("", Server.Address.ToString()));
        OnlineGame.Until(() => shown == "Stand-in", game);
        game.Change(static () => OnlineServices.Rooms.Region = new("", ""));
        // There is no waiting here, so Changed has to be raised before Change returns.
        Assert.Equal("", shown);                                  // other servers may have none
    }

    OnlineGame Start(string name)
    {
        var game = new OnlineGame(Server.Address, name);
        // Replaces the system's browser for this game. The walk runs in the background and the
        // call returns at once, so that the game can go on and receive the final request.
        using (game.World.Enter()) Browser.System = page =>
        {
            _ = Task.Run(async () =>
            {
                using var browser = new HttpClient();
                // The provider's redirect to the server also begins with ?code=, so the path is
                // needed to recognize the game's address. Requesting that address hands the code
                // to the game.
                await browser.GetAsync(await Browse(page, static at => at.Query.StartsWith("?code=") && at.AbsolutePath == "/"));
            });
            return true;
        };
        return game;
    }

    /// <summary>An incomplete file would let all requests of the server fail.</summary>
    [Theory]
    [InlineData("{ \"name\": \"Club\", \"clientId\": \"game\" }", "provider.json needs name, clientId, authorize, token and user.")]
    [InlineData("{ \"name\": \"Club\",\n clientId }", "provider.json, line 2: ")]
    public void Mistakes_in_the_file_are_reported_at_the_start(string text, string message)
    {
        File.WriteAllText(Path.Combine(Folder, "provider.json"), text);
        Assert.Contains(message, Assert.Throws<FormatException>(() => global::Server.Players.Provider.Read(Folder)).Message);
    }
}
