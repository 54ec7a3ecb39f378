namespace Tidewick.Engine.Synthesis;

/// <summary>One thing strikes another.</summary>
internal sealed class Hit : SoundLayer
{
    public SoundMaterial what = SoundMaterial.Wood, on = SoundMaterial.Wood;
    public BodyShape? shape, onShape;

    /// <summary>Metres.</summary>
    public Sweep size = 0.1, onSize = 0.5;

    /// <summary>Metres a second.</summary>
    public Sweep speed = 1;

    /// <summary>The longest fall that the hand or the floor allows, in seconds.</summary>
    public Sweep hold = 2, onHold = 0.16;

    /// <summary>A single blow by itself.</summary>
    public static float[] Render(SoundMaterial what, SoundMaterial on, double size, double speed)
    {
        var tape = new Tape(0, isLoop: false);
        new Hit { what = what, on = on, size = size, speed = speed }.Play(tape, 0, 1, new Random(Seed.Of($"{what}{on}")));
        return Levels.Finish(tape, SoundKind.Impact, -Math.Max(MaterialSound.Of(what).Softness, MaterialSound.Of(on).Softness));
    }

    protected override void Draw(Tape tape, double start, double gain, Random dice)
    {
        MaterialSound striker = MaterialSound.Of(what), struck = MaterialSound.Of(on);
        double size = this.size.Draw(dice), speed = this.speed.Draw(dice);

        // The longer the two touch, the duller the sound: soft and slow things need no filter of their own.
        double touch = (striker.Contact + struck.Contact) / 1000 * Math.Sqrt(size / 0.1) * Math.Pow(speed, -0.3);
        var push = new double[Math.Max(2, (int)(touch * Tape.Rate))];
        for (int i = 0; i < push.Length; i++)
            push[i] = Math.Sin(Math.PI * (i + 0.5) / push.Length) * (1 + (0.4 * (dice.NextDouble() - 0.5))) * 1.57 / push.Length;

        Resonator.Ring(tape, start, Resonator.Modes(striker, size, shape ?? striker.Shape, hold.Draw(dice), dice), push, gain);
        Resonator.Ring(tape, start, Resonator.Modes(struck, onSize.Draw(dice), onShape ?? struck.Shape, onHold.Draw(dice), dice), push, gain * 0.5);
        Scatter(striker);
        Scatter(struck);

        void Scatter(MaterialSound material)
        {
            if (material.Grit is null) return;

            double rate = 2 * material.Grits / material.GritSeconds * Math.Sqrt(speed);
            Grains.Scatter(tape, material.Grit, start, material.GritSeconds, (rate, 0), (1, 1), gain * 0.5, dice);
        }
    }
}
