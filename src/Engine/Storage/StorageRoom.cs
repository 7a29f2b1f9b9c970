namespace Engine.Storage
{
    /// <summary>Where a player's data lives. Nothing is written until the program has named a folder.</summary>
    public sealed class StorageRoom(Log log)
    {
        readonly Dictionary<string, Store> stores = [];
        byte[] key = new byte[32];
        string? folder;
        Preferences? preferences;

        /// <summary>The folder, and the password of its records; none for a key of this machine's own.</summary>
        public void Use(string dataFolder, string? password = null)
        {
            folder = dataFolder;
            Directory.CreateDirectory(dataFolder);
            key = string.IsNullOrEmpty(password) ? StoreKey.OfThisMachine(dataFolder) : StoreKey.FromPassword(password);
            preferences = null;
            stores.Clear();
        }


        public Preferences Preferences => preferences ??= new(folder, log);

        /// <summary>The store of that name, always the same one.</summary>
        public Store Open(string name)
        {
            if (!stores.TryGetValue(name, out var store)) stores[name] = store = new(folder is null ? null : Path.Combine(folder, name), key, log);
            return store;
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
    }
}
