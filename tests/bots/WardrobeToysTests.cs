using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Bots;

/// <summary>What stands around Coral's wardrobe, played with the mouse alone.</summary>
public sealed class WardrobeToysTests : IDisposable
{
    private readonly TestWorld world = new();

    public WardrobeToysTests()
    {
        Resort.Open("Stage");
        world.GoTo("Stage/AtTheWardrobe");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ThePetalsOfTheDaisyAnswerInTurn()
    {
        var (likes, likesNot) = (Find<Renderer>("Likes"), Find<Renderer>("LikesNot"));
        Assert.Equal((true, false), (likes.Enabled, likesNot.Enabled));
        Play("""
            0: { mouse: { push: [760 0] in: 110 } }
            140: { mouse: { aim: DaisyPetal in: 40 } }
            240: { mouse: { left: down } }
            255: { mouse: { push: [-200 80] in: 40 } }
            310: { mouse: { left: up } }
            """, 400);
        Assert.Equal((false, true), (likes.Enabled, likesNot.Enabled));
        Assert.True(likes.Transform.Parent.Find("Gap").Get<AttachPoint>().HasChildren); // there is always another one
    }

    [Fact]
    public void CoralIsSurprisedByAButton()
    {
        var coral = Find<Bot>("TheCoral");
        Play("0: { mouse: { aim: Button in: 40 } } 100: { mouse: { left: down } } 140: { mouse: { left: up } }", 180);
        Assert.True(coral.GlassesAttachPoint.HasChildren);
        Assert.True(coral.MouthAttachPoint.HasChildren);
    }
}
