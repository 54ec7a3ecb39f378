namespace Tidewick.Engine
{
    /// <summary>What things are made of, as the ear tells it.</summary>
    public enum SoundMaterial { Metal, Glass, Ceramic, Stone, Wood, Plastic, Rubber, Fruit, Food, Cloth, Paper, Sand, Snow }
}

namespace Tidewick.Engine.Synthesis
{
    /// <summary>The form of a piece, which sets how its overtones lie.</summary>
    internal enum BodyShape { Bar, Plate, Shell, Block, Box, Skin }

    /// <summary>How a material sounds.</summary>
    /// <param name="Pitch">Hz of the lowest mode of a piece of 1 m.</param>
    /// <param name="Loss">Loss factor: how soon it stops ringing.</param>
    /// <param name="Contact">Milliseconds that a piece of 10 cm touches at 1 m/s. Long ones strike dull.</param>
    /// <param name="Ring">How loud it rings, beside its grains.</param>
    /// <param name="Softness">dB by which even a hard blow of it, or on it, is softer than one among hard things.</param>
    /// <param name="Grit">The grains that soft and loose matter gives off: so many, over so many seconds.</param>
    internal sealed record MaterialSound(
        double Pitch, double Loss, double Contact, BodyShape Shape, double Ring, double Softness = 0, Grain? Grit = null, int Grits = 0, double GritSeconds = 0)
    {
        private static readonly MaterialSound[] All = new MaterialSound[Enum.GetValues<SoundMaterial>().Length];

        static MaterialSound()
        {
            All[(int)SoundMaterial.Metal] = new(240, 0.0003, 0.05, BodyShape.Plate, 1);
            All[(int)SoundMaterial.Glass] = new(215, 0.0012, 0.07, BodyShape.Shell, 1);
            All[(int)SoundMaterial.Ceramic] = new(170, 0.0040, 0.10, BodyShape.Shell, 1);
            All[(int)SoundMaterial.Stone] = new(150, 0.0110, 0.12, BodyShape.Block, 0.8);
            All[(int)SoundMaterial.Wood] = new(70, 0.0170, 0.35, BodyShape.Bar, 1);
            All[(int)SoundMaterial.Plastic] = new(52, 0.0500, 0.45, BodyShape.Box, 1);
            All[(int)SoundMaterial.Rubber] = new(18, 0.1600, 2.5, BodyShape.Block, 1, 3);
            All[(int)SoundMaterial.Fruit] = new(24, 0.2500, 1.6, BodyShape.Block, 0.7, 3, new(350, 1600, 3, 0.3), 16, 0.07);
            All[(int)SoundMaterial.Food] = new(20, 0.3500, 2.0, BodyShape.Block, 0.6, 5, new(300, 2200, 2), 26, 0.09);
            All[(int)SoundMaterial.Cloth] = new(17, 0.4000, 3.0, BodyShape.Block, 0.6, 8, new(160, 800, 1.5), 24, 0.035);
            All[(int)SoundMaterial.Paper] = new(60, 0.3000, 0.30, BodyShape.Plate, 0.1, 6, new(1500, 8000, 2), 50, 0.10);
            All[(int)SoundMaterial.Sand] = new(18, 0.5000, 2.5, BodyShape.Block, 0.12, 4, new(1800, 9000, 2), 260, 0.13);
            All[(int)SoundMaterial.Snow] = new(18, 0.5000, 3.0, BodyShape.Block, 0.15, 5, new(700, 3800, 2.5, 0.2), 120, 0.17);
        }

        public static MaterialSound Of(SoundMaterial material) => All[(int)material];
    }
}
