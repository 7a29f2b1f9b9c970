namespace Game.Campaign;

/// <summary>What bots are called.</summary>
static class BotNames
{
    static readonly string[] names = ("Aiko Alba Amir Anya Arlo Asha Astrid Bela Bodil Bruno Callum Carmen Cato Cleo Dario Dunja Eero Elias Elif Emre Enzo Esra Fabian Farid Fenja Finn Freya "
        + "Gael Greta Hanna Haruki Hugo Ida Idris Ilya Imani Ines Ivo Jana Jonas Jorin Jun Kaia Kenji Kira Lars Leila Lena Leon Levi Lida Lior Luca Luka Maja Malik Mara Marek Mateo Mika Milan Mina "
        + "Mira Nadia Naoki Nia Nico Nils Noa Nora Odin Olga Omar Orla Oskar Otto Pablo Petra Pia Rafa Rania Remy Rhea Rosa Ruben Runa Sami Sanna Selma Silas Sofia Soren Suri Tariq Tessa Theo "
        + "Tilda Timur Tove Uma Vera Viggo Wanda Xenia Yara Yuki Yuri Zane Zara Zoe").Split(' ');

    public static string Draw(Random random) => names[random.Next(names.Length)];
}
