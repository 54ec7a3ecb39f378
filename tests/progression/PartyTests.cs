/*
 * Invites the player, sets off the party's button and checks that fireworks, night and music begin
 * together, then end together when the party's object is switched off.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Progression;

/// <summary>Whoever is invited can begin the party.</summary>
public sealed class PartyTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheInvitedTurnDayIntoNight()
    {
        Resort.Open("Square");
        world.Step(10);
        var party = World.Current.Scenes.FindAll<Fireworks>().Single();
        var button = party.GetBelow<PushableButton>();
        int pushed = 0;
        button.OnButtonPushed += _ => pushed++;

        GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>("Goals/InvitedToParty"));
        button.LockUpper();
        world.Run(seconds: 3);
        // Exactly one push is expected over the three seconds, so the button must not fire again
        // while it is locked.
        Assert.Equal(1, pushed);
        Assert.True(party.IsOn);
        Assert.Equal(TimeOfDay.Night, TimeOfDayManager.Instance.TimeOfDay);

        // One music at a time: the party's takes the place of the quay's.
        var music = World.Current.Scenes.FindAll<FinaleMusicController>().Single();
        Assert.True(music.IsMusicPlaying);
        Assert.False(MusicManager.Instance.IsPlaying);

        party.SceneObject.SetActive(false); // the player leaves
        // Checked without a step in between, so music and time of day have to be put back during
        // the deactivation itself.
        Assert.False(music.IsMusicPlaying);
        Assert.Equal(TimeOfDay.Day, TimeOfDayManager.Instance.TimeOfDay);
    }
}
