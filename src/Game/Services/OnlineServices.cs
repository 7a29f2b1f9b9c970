using Engine;

namespace Game.Services;

/// <summary>
/// Access to all online and system services. Each can be missing: requests then fail immediately as "not available", and the game remains
/// playable. Providers register here at startup.
/// </summary>
public static class OnlineServices
{
    static readonly PerWorld<IAccount> account = new(static () => new NoAccount());
    static readonly PerWorld<IFriends> friends = new(static () => new NoFriends());
    static readonly PerWorld<IRooms> rooms = new(static () => new NoRooms());
    static readonly PerWorld<IRanks> ranks = new(static () => new NoRanks());
    static readonly PerWorld<IAdverts> adverts = new(static () => new NoAdverts());
    static readonly PerWorld<IEventLog> events = new(static () => new NoEventLog());

    public static IAccount Account { get => account.Value; set => account.Value = value; }
    public static IFriends Friends { get => friends.Value; set => friends.Value = value; }
    public static IRooms Rooms { get => rooms.Value; set => rooms.Value = value; }
    public static IRanks Ranks { get => ranks.Value; set => ranks.Value = value; }
    public static IAdverts Adverts { get => adverts.Value; set => adverts.Value = value; }
    public static IEventLog Events { get => events.Value; set => events.Value = value; }

    sealed class NoAccount : IAccount
    {
        public OnlineState State => OnlineState.NoServer;
        public OnlineState SignInState => OnlineState.Unreachable;
        public string Problem => Terms.NoServer;
        public event Action? Changed { add { } remove { } }
        public long Number => 0;
        public string Provider => "";
        public bool IsSavedOnline => false;
        public bool HasUnmergedProgress => false;
        public void MergeProgress() { }
        public IReadOnlyList<KnownAccount> KnownAccounts => [];
        public bool ReportLoss() => false;
        public Task<string> SignIn() => Task.FromResult(Terms.NoServer);
        public Task<string> SignInAs(long number) => Task.FromResult(Terms.NoServer);
        public Task<string> SignInAsActivePlayer() => Task.FromResult(Terms.NoServer);
        public Task<string> SignInWithProvider() => Task.FromResult(Terms.NoServer);
        public Task<string> SignOut() => Task.FromResult(Terms.NoServer);
        public Task<string?> CodeForAnotherComputer() => Task.FromResult<string?>(null);
        public Task<string> UseCode(string code) => Task.FromResult(Terms.NoServer);
        public Task<string> Delete() => Task.FromResult(Terms.NoServer);
    }

    sealed class NoFriends : IFriends
    {
        public IReadOnlyList<Friend> All => [];
        public IReadOnlyList<InboxMessage> Inbox => [];
        public string ServerAddress => "";
        public event Action? Changed { add { } remove { } }
        public Task<FriendRequest> SendRequest(string name) => Task.FromResult(new FriendRequest(Terms.NoServer));
        public Task<string> Invite(Friend friend) => Task.FromResult(Terms.NoServer);
        public void Remove(Friend friend) { }
        public Task<string> Answer(InboxMessage message, bool accept) => Task.FromResult(Terms.NoServer);
    }

    sealed class NoRooms : IRooms
    {
        public IReadOnlyList<Region> Regions => [];
        public Region? Region { get => null; set { } }
        public Task<string> Connect(string address) => Task.FromResult(Terms.NoServer);
        public void ConnectInAdvance() { }
        public Task<JoinResult> QuickPlay(RoomOptions options) => None();
        public Task<JoinResult> Create(RoomOptions options) => None();
        public Task<JoinResult> Join(string room) => None();
        public Task<JoinResult> JoinOrCreate(string room, RoomOptions options) => None();
        static Task<JoinResult> None() => Task.FromResult(new JoinResult(null, Terms.NoServer));
    }

    sealed class NoRanks : IRanks
    {
        public Task<RankList?> Read(RankKind kind) => Task.FromResult<RankList?>(null);
        public void AddTeamWin() { }
    }

    sealed class NoAdverts : IAdverts
    {
        public bool IsReady => false;
        public void Show(string tag, Action watched, Action? notAvailable) => notAvailable?.Invoke();
    }

    sealed class NoEventLog : IEventLog
    {
        public void Write(string name, string parameter, string value) { }
    }
}

/// <summary>Terms of service results that are shown to the player.</summary>
public static class Terms
{
    public const string Done = "", NoServer = "showInternetDefualt", Later = "aWSErrorLater";
    public const string RoomGone = "This room no longer exists.", WrongCode = "This code is wrong or has expired.",
        LinkedElsewhere = "You already have an account with it. Sign out here, then use it to sign in.";
    public const string AccountLost = "The server no longer has your account. Your progress is safe on this computer. If another of your "
        + "computers is still signed in, enter its code under Your account. Otherwise, sign in again to get a new account.";
    public const string OtherServer = "A different server responds at this address. Ask its owner for the address with its key.",
        OtherVersion = "This server runs a different game version. Update the game, or ask its owner to update the server.",
        NoAnswer = "No server answers at this address.",
        InvalidAddress = "This isn't an address. Enter one such as play.example.org.";
    public const string NobodyOfThatName = "No other player has this name or ID.",
        SeveralOfThatName = "Several players have this name. Use the player ID instead.",
        FriendsAlready = "You're already friends.", FriendsFull = "One of you has too many friends or friend requests.";
}
