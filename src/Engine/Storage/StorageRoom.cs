using System.Text.Json.Serialization.Metadata;

namespace Engine.Storage
{
    /// <summary>Where a player's data lives. Nothing is written until the program has named a folder.</summary>
    public sealed class StorageRoom(Log log)
    {
        readonly Dictionary<string, Store> stores = [];
        readonly List<string> reports = [];
        FileStream? mine;

        public string? Folder { get; private set; }
        internal Seal Seal { get; private set; } = null!;

        /// <summary>False when another copy of the game plays with this folder, or when it may only be read.</summary>
        internal bool MayWrite => mine is not null;

        /// <summary>What a player should know about his data: a damaged file, a full disk, a second copy of the game.</summary>
        public IReadOnlyList<string> Reports => reports;

        /// <summary>
        /// The folder, and the password of what is saved; none for a key of the folder's own. Comes before the first store.
        /// </summary>
        public void Use(string folder, string? password = null)
        {
            if (stores.Count > 0) throw new InvalidOperationException("The folder comes before the first store.");
            folder = Path.GetFullPath(folder);
            Directory.CreateDirectory(folder);
            mine = Claim(folder);                                     // first of all: two copies may start at once
            Seal = string.IsNullOrEmpty(password) ? FolderKey.Find(folder, MayWrite, Report) : Seal.OfPassword(password);
            Folder = folder;
        }

        /// <summary>Null, with a report, when the folder is not to be had.</summary>
        FileStream? Claim(string folder)
        {
            try { return new(Path.Combine(folder, "in-use"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
            catch (Exception refused) when (refused is IOException or UnauthorizedAccessException)
            {
                Report((IsHeldByAnother(refused)
                    ? $"{folder} is in use by another copy of the game." : $"Can't save to {folder} ({refused.Message}).")
                    + " Your progress will not be saved. Choose another folder with --data.");
                return null;
            }
        }

        /// <summary>What the system says of a file that is in use: sharing or lock violation on Windows, else EAGAIN.</summary>
        static bool IsHeldByAnother(Exception refused) =>
            refused is IOException && (refused.HResult & 0xffff) is var code
            && (OperatingSystem.IsWindows() ? code is 32 or 33 : code == (OperatingSystem.IsMacOS() ? 35 : 11));

        /// <summary>Small plain values by name: what was chosen last, what was shown already.</summary>
        public Preferences Preferences => new(Open("choices"));

        /// <summary>
        /// The store of that name, always the same one. A higher version keeps earlier versions of the game away from it. Types of
        /// records that are given here are read quickly at the first time; others work too.
        /// </summary>
        public Store Open(string name, byte version = 1, IJsonTypeInfoResolver? types = null)
        {
            if (stores.TryGetValue(name, out var store)) return store;
            if (!name.All(char.IsAsciiLetterOrDigit))
                throw new ArgumentException($"\"{name}\" is no name for a store: letters and digits only.");
            return stores[name] = new(this, name, version, types);
        }

        public void Report(string text)
        {
            if (reports.Contains(text)) return;
            reports.Add(text);
            log.Warning(text);
        }

        /// <summary>Everything that was saved is on the disk, or there is none.</summary>
        public bool IsWritten => stores.Values.All(static store => store.IsWritten);

        internal void Write() { foreach (var store in stores.Values) store.Write(); }

        /// <summary>Returns when everything is on the disk.</summary>
        public void Finish() { foreach (var store in stores.Values) store.Finish(); }

        /// <summary>The end of the game: everything is written, and the folder is free for the next.</summary>
        public void Close()
        {
            Finish();
            mine?.Dispose();
        }
    }
}

namespace Engine
{
    public sealed partial class World
    {
        Storage.StorageRoom? storage;

        /// <summary>Preferences and saved records.</summary>
        public Storage.StorageRoom Storage => storage ??= new(Log);

        partial void WriteStorage() => storage?.Write();
    }
}
