using Engine;
using Game.Core.Tables;

namespace Content.Tables;

/// <summary>Registers each table in this folder by its name, with the name of its subfolder in front.</summary>
static class TableFiles
{
    const string Folder = "Tables/";

    public static void Register()
    {
        var assembly = typeof(TableFiles).Assembly;
        foreach (string resource in assembly.GetManifestResourceNames().Where(n => n.StartsWith(Folder)))
        {
            string file = resource[Folder.Length..].Replace('\\', '/');
            Resources.Register(Path.ChangeExtension(file, null), () =>
            {
                using var stream = assembly.GetManifestResourceStream(resource)!;
                return new TableText(file, new StreamReader(stream).ReadToEnd());
            });
        }
    }
}
