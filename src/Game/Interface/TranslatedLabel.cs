using System.Numerics;
using Engine.Interface;
using Game.Core;

namespace Game.Interface;

/// <summary>A label that translates its text key and follows changes of the language.</summary>
public sealed class TranslatedLabel : Label
{
    string translation = "", language = "";

    public TranslatedLabel(string term, float size, Weight weight, uint colour, float align) : base("", size, weight, colour, align)
    {
        Term = term;
        Translate();
    }

    public string Term { get; }

    /// <summary>Labels whose text was replaced keep it.</summary>
    void Translate()
    {
        if (ReferenceEquals(language, Texts.Language)) return;
        language = Texts.Language;
        if (!Text.SequenceEqual(translation)) return;
        translation = Texts.Of(Term);
        Set(translation);
    }

    protected override Vector2 Measure()
    {
        Translate();
        return base.Measure();
    }

    protected override void Draw(DrawList list)
    {
        Translate();
        base.Draw(list);
    }
}
