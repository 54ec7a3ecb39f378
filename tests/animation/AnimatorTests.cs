/*
 * Drives an animator through a small box whose lid is bent by clips, and reads the result from the
 * lid's angles and the name of the current state. The constructor writes clips, animator and
 * template as content before it loads the box, since the loaded template names the others, and
 * then steps once so that a first state is entered. The tests then set switches, triggers or layer
 * weights, let world time pass and look again.
 */
namespace Tidewick.Tests;

public sealed class AnimatorTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Animator animator;
    private readonly Transform lid;

    public AnimatorTests()
    {
        world.WriteContent(
            "box.clips",
            "shut: { Lid: { bend: 0 } } open: { ease: linear Lid: { bend: { 0: 0 1: 80 } } } shake: { length: .5 Lid: { bend: 10 } } twist: { Lid: { turn: 40 } }");
        // Shaken can be entered from Shut alone and goes back there when its clip ends. With a
        // fade of 0 a state shows its own pose at once, so the angles below need no blending.
        world.WriteContent("Box.animator", """
            Shut: { clip: shut when: !IsOpen from: Open fade: 0 }
            Open: { clip: open when: IsOpen fade: 0 }
            Shaken: { clip: shake when: Knock from: Shut then: Shut fade: 0 }
            layers: { Twist: { weight: 0 Twisted: { clip: twist } } }
            """);
        world.WriteContent("Box.template", "Animator: Box inside: { Lid: {} }");
        animator = Assets.Load<SceneObject>("Box").Copy().Get<Animator>();
        lid = animator.Transform.Find("Lid");
        world.Step();
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void SwitchesAndTriggersLeadToStates()
    {
        Assert.True(animator.CurrentState().IsName("Shut"));

        animator.SetTrigger("Knock");
        world.Run(0.2f);
        Assert.True(animator.CurrentState().IsName("Shaken"));
        Assert.Equal(10, lid.LocalEulerAngles.x, 0.1);
        // The shake lasts 0.5 s and 0.2 s have passed, so 0.7 s is beyond its end.
        world.Run(0.5f);
        Assert.True(animator.CurrentState().IsName("Shut"));

        animator.SetBool("IsOpen", true);
        world.Run(0.5f);
        // The lid opens 80 degrees in one second, so half a second gives 40; the tolerance of 1
        // leaves room for the frame on which the state changes.
        Assert.Equal(40, lid.LocalEulerAngles.x, 1);
        world.Run(2);
        Assert.Equal(80, lid.LocalEulerAngles.x, 0.1);
        // The time goes on counting past the end of the clip: about 2.5 s on a clip of one second.
        Assert.True(animator.CurrentState().NormalizedTime > 2);

        // Nothing leads from open to shaken: the knock waits.
        animator.SetTrigger("Knock");
        world.Run(0.2f);
        Assert.True(animator.CurrentState().IsName("Open"));
    }

    [Fact]
    public void CodeNamesAStateAndItsTime()
    {
        // Without this switch the condition of Shut, !IsOpen from Open, would lead straight out of
        // the state that Play enters.
        animator.SetBool("IsOpen", true);
        animator.Play("Open", 0, 1);
        world.Step();
        Assert.Equal(80, lid.LocalEulerAngles.x, 0.1);

        animator.SetLayerWeight(animator.LayerIndex("Twist"), 1);
        world.Step();
        // The upper layer at full weight replaces the whole rotation: the bend of 80 is gone, not
        // combined with the turn of 40.
        Assert.Equal(new Vector3(0, 40, 0), lid.LocalEulerAngles, (a, b) => Vector3.Distance(a, b) < 0.1f);

        animator.Play("Nowhere");
        Assert.Contains("Box(Clone) has no animator state 'Nowhere'", world.Warnings);
    }

    [Fact]
    public void ADampedNumberComesNearWithinItsTime()
    {
        // Nine steps of 1/90 s add up to the damping time of 0.1 s, after which 95% of the way
        // must be covered.
        for (int i = 0; i < 9; i++) animator.SetFloat("Spread", 1, 0.1f, 1f / 90f);
        Assert.Equal(0.95f, animator.GetFloat("Spread"), 0.01);
    }
}
