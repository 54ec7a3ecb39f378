namespace Tidewick.Engine.Synthesis;

/// <summary>One thing moves along another: it scrapes, rolls (with a turn) or creaks (with a slip).</summary>
internal sealed class Rub : SoundLayer
{
    public SoundMaterial what = SoundMaterial.Wood, on = SoundMaterial.Wood;
    public BodyShape? shape, onShape;

    /// <summary>Metres.</summary>
    public Sweep size = 0.1, onSize = 0.5;

    /// <summary>Metres a second.</summary>
    public Sweep speed = 0.5;

    /// <summary>Seconds; a loop is filled.</summary>
    public Sweep? length;
    public Sweep attack = 0.04, release = 0.1;

    /// <summary>The longest fall that the hand or the floor allows, in seconds.</summary>
    public Sweep hold = 0.12;

    /// <summary>Turns a second of something that rolls.</summary>
    public Sweep turn;

    /// <summary>How often a second it sticks and slips: 30 to 90 groans, 150 to 400 squeaks.</summary>
    public Sweep slip;

    protected override void Draw(Tape tape, double start, double gain, Random dice)
    {
        MaterialSound mover = MaterialSound.Of(what), ground = MaterialSound.Of(on);
        double seconds = length?.Draw(dice) ?? (tape.IsLoop ? tape.Seconds : 0.6), speed = this.speed.Draw(dice), hold = this.hold.Draw(dice);

        var push = new double[(int)(seconds * Tape.Rate)];
        if (slip.From > 0) Creak(push, dice);
        else Scrape(push, speed, tape.Fit(turn.Draw(dice)), mover.Contact + ground.Contact, dice);
        bool isEndless = tape.IsLoop && seconds >= tape.Seconds;
        if (!isEndless)
        {
            double attack = this.attack.Draw(dice), release = this.release.Draw(dice);
            for (int i = 0; i < push.Length; i++) push[i] *= Envelope((double)i / Tape.Rate, seconds, attack, release);
        }

        Resonator.Ring(tape, start, Resonator.Modes(mover, size.Draw(dice), shape ?? mover.Shape, hold, dice), push, gain);
        Resonator.Ring(tape, start, Resonator.Modes(ground, onSize.Draw(dice), onShape ?? ground.Shape, hold, dice), push, gain * 0.7);
        Scatter(mover);
        Scatter(ground);

        void Scatter(MaterialSound material)
        {
            if (material.Grit is null) return;

            double rate = material.Grits / material.GritSeconds * speed;
            Grains.Scatter(tape, material.Grit, start, seconds, (rate, rate), (1, 1), gain * 0.02, dice);
        }
    }

    /// <summary>Clicks, each a little early or late: the surfaces hold, then give way.</summary>
    private void Creak(double[] push, Random dice)
    {
        var (from, to) = slip.DrawEnds(dice);
        double phase = 0, strength = 1;
        for (int i = 0; i < push.Length; i++)
        {
            phase += from * Math.Pow(to / from, (double)i / push.Length) / Tape.Rate * strength;
            if (phase < 1) continue;

            phase--;
            strength = 0.95 + (0.1 * dice.NextDouble());
            push[i] = strength;
        }
    }

    /// <summary>Dull noise that jumps with every bump, and comes round with each turn of something that rolls.</summary>
    private static void Scrape(double[] push, double speed, double turn, double contact, Random dice)
    {
        double follow = Math.Clamp(speed * (turn > 0 ? 0.15 : 1.6) / contact, 0.02, 0.9), bump = 1, level = 0;
        for (int i = 0; i < push.Length; i++)
        {
            if (dice.NextDouble() < 900 * speed / Tape.Rate) bump = 0.3 + (2 * dice.NextDouble());
            level += follow * ((((dice.NextDouble() * 2) - 1) * bump) - level);
            push[i] = level * 0.08;
            if (turn > 0) push[i] *= 0.45 + (0.55 * Math.Pow(Math.Sin(Math.PI * turn * i / Tape.Rate), 2));
        }
    }
}
