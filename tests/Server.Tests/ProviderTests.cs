using System.Net;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Network.Service;

namespace Tests;

/// <summary>Sign-in with an external provider, simulated by a strict one.</summary>
public sealed class ProviderTests : ServerTest
{
    readonly WebApplication provider = WebApplication.CreateSlimBuilder().Build();
    readonly Dictionary<string, string> challenges = [];
    string player = "4711";

    protected override void Prepare()
    {
        provider.Urls.Add("http://127.0.0.1:0");
        provider.MapGet("/authorize", (HttpRequest asked) =>
        {
            Assert.Equal("S256", asked.Query["code_challenge_method"]);
            challenges["said yes"] = asked.Query["code_challenge"]!;
            return Results.Redirect($"{asked.Query["redirect_uri"]}?code=said%20yes&state={Uri.EscapeDataString(asked.Query["state"]!)}");
        });
        provider.MapPost("/token", async (HttpRequest asked) =>
        {
            var form = await asked.ReadFormAsync();
            string proof = Convert.ToBase64String(SHA256.HashData(Encoding.ASCII.GetBytes(form["code_verifier"]!))).TrimEnd('=')
                .Replace('+', '-').Replace('/', '_');
            return proof == challenges[form["code"]!] && form["client_secret"] == "secret"
                ? Results.Json(new { access_token = "good", token_type = "Bearer" }) : Results.BadRequest();
        });
        provider.MapGet("/user", (HttpRequest asked) => asked.Headers.Authorization == "Bearer good"
            ? Results.Json(new { sub = player }) : Results.Unauthorized());
        provider.StartAsync().Wait();
        string at = provider.Urls.First();
        File.WriteAllText(Path.Combine(Folder, "provider.json"),
            $$"""
            { "name": "Stand-in", "clientId": "game", "clientSecret": "secret",
              "authorize": "{{at}}/authorize", "token": "{{at}}/token", "user": "{{at}}/user", "id": "sub" }
            """);
    }

    /// <summary>Goes through the sign-in as a browser. Returns the final address, which the game listens on.</summary>
    async Task<Uri> Visit(ECDsa computer, int port = 5000)
    {
        string start = await Line().Ask<string>("POST", "/provider",
            new ProviderSignInRequest(computer.ExportSubjectPublicKeyInfo(), port));
        using var browser = new HttpClient(new HttpClientHandler
        {
            ServerCertificateCustomValidationCallback = (_, _, _, _) => true, AllowAutoRedirect = false, CookieContainer = new(),
        });
        var page = new Uri($"https://{Server.Address.Place}{start}");
        while (page.Port != port)
        {
            using var answer = await browser.GetAsync(page);
            Assert.Equal(HttpStatusCode.Found, answer.StatusCode);
            page = answer.Headers.Location!;
        }
        return page;
    }

    static string CodeIn(Uri page) => page.Query["?code=".Length..];

    [Fact]
    public async Task An_external_account_signs_in_the_same_player_on_every_device()
    {
        Assert.Equal("Stand-in", (await Line().Hello()).Provider);
        var ann = await Come("Ann");
        Assert.Equal(ann.Id, (await Come(key: ann.Key, code: CodeIn(await Visit(ann.Key)))).Id);          // linked to the existing account
        using var second = NewKey();
        Assert.Equal(ann.Id, (await Come(key: second, code: CodeIn(await Visit(second)))).Id);

        player = "somebody else";
        var eve = NewKey();
        string stolen = CodeIn(await Visit(second));
        Assert.Equal(HttpStatusCode.Forbidden, (await Assert.ThrowsAsync<ServiceException>(() => Come(key: eve, code: stolen))).Status);
        Assert.NotEqual(ann.Id, (await Come(key: eve, code: CodeIn(await Visit(eve)))).Id);
    }
}
