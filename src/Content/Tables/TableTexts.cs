using Engine;
using Game.Core.Tables;

namespace Content.Tables;

/// <summary>Offers each table beside this file under its name.</summary>
static class TableTexts
{
    public static void Offer()
    {
        var assembly = typeof(TableTexts).Assembly;
        foreach (string resource in assembly.GetManifestResourceNames().Where(n => n.StartsWith("Tables/")))
        {
            string file = Path.GetFileName(resource);
            Resources.Offer(Path.GetFileNameWithoutExtension(file), () =>
            {
                using var stream = assembly.GetManifestResourceStream(resource)!;
                return new TableText(file, new StreamReader(stream).ReadToEnd());
            });
        }
    }
}
