using System.Text.Json.Serialization.Metadata;

namespace Engine.Storage
{
    /// <summary>Saved data of a world. Nothing is written until a folder was set with <see cref="SetFolder"/>.</summary>
    public sealed class StorageSystem(Log log)
    {
        readonly Dictionary<string, Store> stores = [];
        readonly List<FormattableString> reports = [];
        FileStream? folderLock;

        public string? Folder { get; private set; }
        internal SaveCipher Cipher { get; private set; } = null!;

        /// <summary>Whether this process may write. False if another instance of the game uses the folder, or if it is read-only.</summary>
        internal bool CanWrite => folderLock is not null;

        /// <summary>Whether another instance of the game uses the folder.</summary>
        public bool IsInUse { get; private set; }

        /// <summary>
        /// Messages for the player about saved data, such as a damaged file, a full disk or a second instance of the game. The format
        /// of each is the key of its translations.
        /// </summary>
        public IReadOnlyList<FormattableString> Reports => reports;

        /// <summary>
        /// Sets the data folder. Call it before opening a store. Without a password, the folder gets its own encryption key.
        /// </summary>
        public void SetFolder(string folder, string? password = null)
        {
            if (stores.Count > 0) throw new InvalidOperationException("The folder comes before the first store.");
            folder = Path.GetFullPath(folder);
            Directory.CreateDirectory(folder);
            folderLock = LockFolder(folder);                      // first, because two instances may start at the same time
            Cipher = string.IsNullOrEmpty(password) ? FindKey(folder) : SaveCipher.FromPassword(password);
            Folder = folder;
        }

        /// <summary>
        /// Locks the folder for this process. Waits for a game that the player has just closed, since it may still send its progress.
        /// Returns null and reports the problem if that fails.
        /// </summary>
        FileStream? LockFolder(string folder)
        {
            const int timeout = 3000, interval = 50;
            for (int waited = 0; ; waited += interval)
            {
                try { return new(Path.Combine(folder, "in-use"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
                catch (IOException held) when (waited < timeout && IsHeldByAnother(held)) { Thread.Sleep(interval); }
                catch (Exception refused) when (refused is IOException or UnauthorizedAccessException)
                {
                    ReportReadOnly(folder, refused);
                    return null;
                }
            }
        }

        /// <summary>If the key of a new folder can't be saved, for example on a full disk, nothing may be saved with it.</summary>
        SaveCipher FindKey(string folder)
        {
            try { return FolderKey.Find(folder, CanWrite, Report); }
            catch (Exception refused) when (refused is IOException or UnauthorizedAccessException)
            {
                ReportReadOnly(folder, refused);
                folderLock?.Dispose();
                folderLock = null;
                return FolderKey.Find(folder, owned: false, Report);
            }
        }

        void ReportReadOnly(string folder, Exception refused)
        {
            IsInUse = IsHeldByAnother(refused);
            if (IsInUse)
                Report($"{folder} is in use by another copy of the game. Close it and start again, or your progress will not be saved.");
            else Report($"Can't save to {folder} ({refused.Message}). Your progress will not be saved.");
        }

        /// <summary>
        /// Whether the error means that another process has locked the file: a sharing or lock violation on Windows, EAGAIN
        /// elsewhere.
        /// </summary>
        static bool IsHeldByAnother(Exception refused) =>
            refused is IOException && (refused.HResult & 0xffff) is var code
            && (OperatingSystem.IsWindows() ? code is 32 or 33 : code == (OperatingSystem.IsMacOS() ? 35 : 11));

        /// <summary>Simple values by name, such as the last selection.</summary>
        public Preferences Preferences => new(Open("choices"));

        /// <summary>
        /// Opens a store by name; the same name always returns the same store. A higher version prevents earlier versions of the
        /// game from reading it. Types from a source-generated resolver load faster the first time; other types work too.
        /// </summary>
        public Store Open(string name, byte version = 1, IJsonTypeInfoResolver? types = null)
        {
            if (stores.TryGetValue(name, out var store)) return store;
            if (!name.All(char.IsAsciiLetterOrDigit))
                throw new ArgumentException($"\"{name}\" can't be the name of a store: use only letters and digits.");
            return stores[name] = new(this, name, version, types);
        }

        public void Report(FormattableString message)
        {
            string text = FormattableString.Invariant(message);
            if (reports.Exists(earlier => FormattableString.Invariant(earlier) == text)) return;
            reports.Add(message);
            log.Warning(text);
        }

        /// <summary>Whether all saved data is on disk. Also true if there is none.</summary>
        public bool IsWritten => stores.Values.All(static store => store.IsWritten);

        internal void Write() { foreach (var store in stores.Values) store.Write(); }

        /// <summary>Blocks until all saved data is on disk.</summary>
        public void Finish() { foreach (var store in stores.Values) store.Finish(); }

        /// <summary>Writes all data and unlocks the folder for the next instance of the game.</summary>
        public void Close()
        {
            Finish();
            folderLock?.Dispose();
        }
    }
}

namespace Engine
{
    public sealed partial class World
    {
        Storage.StorageSystem? storage;

        /// <summary>Preferences and saved records.</summary>
        public Storage.StorageSystem Storage => storage ??= new(Log);

        partial void WriteStorage() => storage?.Write();
    }
}
