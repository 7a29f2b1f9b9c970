namespace Content.Fighters;

enum Head { Crest, Brim, Aerial, Hood, Horns, Comb }
enum Back { Tanks, Bedroll, Radio, Quiver, Reactor, Blades }
enum Shoulder { Round, Broad, Plates, Slim, Spiked, Winged }

/// <summary>What makes one of the six fighters another than the rest.</summary>
sealed record FighterStyle(Head Head, Back Back, Shoulder Shoulder, float Broad = 1)
{
    public static readonly FighterStyle[] All =
    [
        new(Head.Crest, Back.Tanks, Shoulder.Round),
        new(Head.Brim, Back.Bedroll, Shoulder.Plates, 1.03f),
        new(Head.Aerial, Back.Radio, Shoulder.Slim, .95f),
        new(Head.Hood, Back.Quiver, Shoulder.Slim, .94f),
        new(Head.Horns, Back.Reactor, Shoulder.Spiked, 1.12f),
        new(Head.Comb, Back.Blades, Shoulder.Winged),
    ];
}
