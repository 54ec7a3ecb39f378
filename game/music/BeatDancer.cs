/// <summary>Hops to each beat, or to what somebody plays, and sways from one side to the other.</summary>
public class BeatDancer : Component
{
    private const float Settling = 9f; // shares of the way a second

    // Whose beats it hears; without any it listens to instruments.
    [Authored] private DEMO_PartyMusicPlayer party;
    [Authored] private DJStationController station;

    // Metres, and degrees.
    [Authored] private float hop = 0.09f, sway = 12f;

    private Vector3 atRest;
    private Quaternion facing;
    private float height, lean;
    private int notes;

    protected override void OnCreated() => (atRest, facing) = (Transform.LocalPosition, Transform.LocalRotation);

    protected override void OnEnabled()
    {
        if (party) party.OnBeatChange += Hop;
        if (station) station.OnBeat += Hop;
        else LiveMusic.OnNote += Hear;
    }

    protected override void OnDisabled()
    {
        if (party is not null) party.OnBeatChange -= Hop;
        if (station is not null) station.OnBeat -= Hop;
        LiveMusic.OnNote -= Hear;
        (height, lean) = (0f, 0f);
        Transform.SetLocalPose(atRest, facing);
    }

    private void Hear(LiveMusic music) => Hop(++notes);
    private void Hop(int beat) => (height, lean) = (hop, beat % 2 == 0 ? sway : -sway);

    protected override void OnFrame()
    {
        if (height == 0f) return;

        float rest = MathF.Exp(-Settling * Time.Delta);
        (height, lean) = height < 0.001f ? (0f, 0f) : (height * rest, lean * rest);
        Transform.SetLocalPose(atRest + (Vector3.Up * height), facing * Quaternion.Euler(0f, 0f, lean));
    }
}
