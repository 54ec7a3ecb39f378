/*
 * Checks where caption cards appear and who gets one. The constructor sets the language and
 * layers, brings the stored core objects into the world and then takes the caption manager and the
 * player's camera from them. Speak puts a speaker at an angle to the view and lets half a second
 * pass; the tests then measure the card against the eye, against things that must stay visible or
 * against the edges of the picture. The last ones have several speakers compete for the cards.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Audio;

/// <summary>The cards before the player's eyes.</summary>
public sealed class CaptionDisplayTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly CaptionManager manager;
    private readonly Camera eye;

    public CaptionDisplayTests()
    {
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        LayerSettings.Apply(Physics.Layers);
        Assets.Load<SceneObject>("Core/Storage").Copy();
        world.Make<TemperatureSceneArea>();
        manager = CaptionManager.Instance;
        eye = Rig.HMDCamera;
        // A few frames for the rig and manager to settle before positions are taken from the eye.
        world.Step(5);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Searched anew at each use, since cards come and go between steps.
    /// </summary>
    private static CaptionBoxController[] Cards => [.. World.Current.Scenes.FindAll<CaptionBoxController>()];

    /// <summary>Somebody begins to speak, so many degrees to the right of where the player looks.</summary>
    private void Speak(object speaker, string text, float degrees, float distance = 2)
    {
        // The angle is added to the eye's present rotation, so it counts from where the player
        // looks at the moment of the call.
        var way = eye.Transform.Rotation * Quaternion.Euler(0, degrees, 0) * Vector3.Forward;
        manager.AddCaption(new Caption(CaptionType.Speech, text, 0, speaker) { LocalSourcePosition = eye.Transform.Position + (way * distance) });
        world.Run(0.5f);
    }

    [Theory] // degrees to the speaker, to the card; whether it stands there or floats at hand
    [InlineData(10, 10, false)]
    [InlineData(60, 30, true)]
    [InlineData(170, 30, true)]
    [InlineData(-120, -30, true)]
    public void ACardIsWhereItsSpeakerIsOrAtTheEdgeOfTheView(float speaker, float card, bool floats)
    {
        Speak(this, "Here!", speaker);
        var place = eye.Transform.ToLocalPoint(Cards.Single().Transform.Position);
        // The sign of the expected angle turns cards on the left to positive numbers, so one range
        // serves both sides: a card at -32 becomes 32 and lies within 24 to 36.
        Assert.InRange(MathF.Atan2(place.x, place.z) * Maths.ToDegrees * MathF.Sign(card), MathF.Abs(card) - 6, MathF.Abs(card) + 6);
        // Speakers stand 2 m away, so a card less than 0.5 m ahead cannot be standing with one.
        Assert.Equal(floats, place.z < 0.5f);
    }

    [Fact]
    public void NobodyWritesOverWhatAPlayerPaints()
    {
        var hand = Rig.Hands[1].InteractionHandController;
        hand.GrabGrabbable(Assets.Load<PickupableItem>("Studio/PaintBrush").Copy(hand.Transform.Position, Quaternion.Identity));
        Speak(this, "Here!", 10);
        var place = eye.Transform.ToLocalPoint(Cards.Single().Transform.Position);
        // With a brush in hand the card hangs 18 to 28 degrees below the line of sight, although
        // the speaker is at eye level.
        Assert.InRange(MathF.Atan2(place.y, place.z) * Maths.ToDegrees, -28, -18);
    }

    [Theory] // degrees to the right at which something waits
    [InlineData(0)]
    [InlineData(12)]
    [InlineData(25)]
    public void NorOverWhatWaitsForTheHand(float degrees)
    {
        var memory = new Memory(eye.Transform.Position + (eye.Transform.Rotation * Quaternion.Euler(0, degrees, 0) * Vector3.Forward * 0.6f));
        manager.KeptClear.Add(memory);
        Speak(this, "It still hums the old tunes.", 10);
        var card = Cards.Single();
        var way = card.Transform.ToLocalPoint(eye.Transform.Position) - card.Transform.ToLocalPoint(memory.Middle);
        // Goes along the line of sight until z is 0. With the eye at z = -2 and the memory at -1,
        // way.z is -1 and the factor 1, which leads to -1 + 1 = 0.
        var behind = card.Transform.ToLocalPoint(memory.Middle) - (way * (card.Transform.ToLocalPoint(memory.Middle).z / way.z)); // as the eye sees it, in the card's plane
        Assert.True(MathF.Abs(behind.x) > card.Width / 2f || MathF.Abs(behind.y) > card.Height / 2f);
        // Making way must not push the card out of view.
        Assert.InRange(Vector3.Angle(eye.Transform.Forward, card.Transform.Position - eye.Transform.Position), 0f, 35f);
    }

    [Theory] // degrees to the speaker behind the sign
    [InlineData(0)]
    [InlineData(15)]
    public void NorOverTheSignOfWhatOneStandsAt(float degrees)
    {
        // Both are taken before the sign is made, and the check below measures from the same
        // place.
        var (from, ahead) = (eye.Transform.Position, eye.Transform.Forward);
        var sign = Assets.Load<SceneObject>("GamesGarden/HostsSign").Copy(from + ahead - new Vector3(0, 1, 0), Quaternion.LookRotation(ahead));
        world.Step(5);
        Speak(this, "Turn the wheel, and it is evening.", degrees);
        var card = Cards.Single();
        foreach (var words in sign.AllBelow<Engine.Text>())
        {
            var (seen, here) = (card.Transform.ToLocalPoint(words.Transform.Position), card.Transform.ToLocalPoint(from));
            // The line from the eye through the words, stretched to the plane z = 0: with the eye
            // at -2 and the words at -1 the factor is 2, and -2 + 2 × 1 = 0.
            var behind = here + ((seen - here) * (here.z / (here.z - seen.z))); // in the card's plane
            Assert.True(MathF.Abs(behind.x) > card.Width / 2f || MathF.Abs(behind.y) > card.Height / 2f);
        }
    }

    [Theory] // degrees up to the speaker
    [InlineData(0)]
    [InlineData(25)]
    public void NorAreTheyCutOffBesideTheOpenBackpack(float degrees)
    {
        manager.KeptClear.Add(new Memory(eye.Transform.Position + (eye.Transform.Forward * 0.5f)) { HalfSize = new(0.19f, 0.24f) });
        // The eye is tipped while the speaker is placed and then tipped back, which leaves the
        // speaker that many degrees off the level of the view. The card gets another second to
        // follow.
        eye.Transform.Rotate(new(degrees, 0, 0));
        Speak(this, "I can touch my toes. They are in a drawer.", 5);
        eye.Transform.Rotate(new(-degrees, 0, 0));
        world.Run(1f);
        AssertIsWhole(Cards.Single());
    }

    [Theory] // degrees to the speaker
    [InlineData(19)]
    [InlineData(-40)]
    public void NorInANarrowWindow(float degrees)
    {
        // A narrower picture leaves less room at the sides, where cards for speakers off to one
        // side go.
        eye.Aspect = 4f / 3f;
        Speak(this, "Press the button! Copy each tile in the yellow frame.", degrees);
        AssertIsWhole(Cards.Single());
    }

    private void AssertIsWhole(CaptionBoxController card)
    {
        // Two opposite corners stand for the whole card. The viewport runs from 0 to 1, with a
        // hundredth of leeway.
        foreach (float side in (float[])[-1, 1])
        {
            var corner = eye.WorldToViewport(card.Transform.ToWorldPoint(new(side * card.Width / 2, side * card.Height / 2, 0)));
            Assert.InRange(corner.x, -0.01f, 1.01f);
            Assert.InRange(corner.y, -0.01f, 1.01f);
        }
    }

    [Fact]
    public void WhatLiesAtHandStaysInSight()
    {
        Speak("a", "Behind you!", 170);
        // The first card tells where one would appear; the ball is put in that direction, 0.8 m
        // from the eye. Then the captions are removed and the same words spoken again, so that the
        // new card has to deal with the ball.
        var ball = Assets.Load<PickupableItem>("Beach/Ball").Copy(eye.Transform.Position + ((Cards.Single().Transform.Position - eye.Transform.Position).Normalized * 0.8f), Quaternion.Identity);
        // Kinematic, so that the ball stays in the air where it was put.
        ball.Get<Body>().IsKinematic = true;
        manager.RemoveCaptions(manager.GetActiveCaptions());
        world.Run(0.5f);
        Speak("a", "Behind you!", 170);
        var card = Cards.Single();
        AssertIsWhole(card);
        foreach (float side in (float[])[-1, 0, 1])
        {
            // Looks from the eye to the left edge, the middle and the right edge of the card;
            // meeting the ball on the way means that one hides the other.
            var way = card.Transform.ToWorldPoint(new(side * card.Width / 2, 0, 0)) - eye.Transform.Position;
            Assert.False(Physics.Raycast(eye.Transform.Position, way, out var hit, 2) && hit.Body == ball.Get<Body>());
        }
    }

    private sealed record Memory(Vector3 Middle) : IKeptClear
    {
        public Vector2 HalfSize { get; init; } = new(0.09f, 0.1f);
    }

    [Fact]
    public void SpeakersShareTheCards()
    {
        Speak("a", "first", 0);
        Speak("b", "second", 20);
        Speak("c", "third", -20);
        Speak("d", "far away", 0, 30);
        // Four speak but two cards are shown: the third has to wait, and the one 30 m away gets
        // none. The texts are sorted because the order in which cards are found does not matter.
        Assert.Equal(["first", "second"], Cards.Select(static c => c.Caption.Text).Order());
        Assert.Equal([0, 1], Cards.Select(static c => c.Focusedness).Order()); // one is to be read, the other makes way

        manager.RemoveCaptions(manager.GetActiveCaptionsBySpeaker("a"));
        world.Run(0.3f);
        // The freed card goes to the waiting third speaker, and still not to the distant one.
        Assert.Equal(["second", "third"], Cards.Select(static c => c.Caption.Text).Order());
        manager.RemoveCaptions(manager.GetActiveCaptions());
        world.Run(0.3f);
        Assert.Empty(Cards);
    }

    [Fact]
    public void WhereThereIsRoomForOneCardNoneIsSeenThroughAnother()
    {
        // This area, 1 m wide and 0.6 m high, takes up so much of the view that two cards no
        // longer fit beside it.
        manager.KeptClear.Add(new Memory(eye.Transform.Position + (eye.Transform.Forward * 0.6f)) { HalfSize = new(0.5f, 0.3f) });
        Speak("a", "It is far away now.\nFar things look small.", 0);
        Speak("b", "Wise bird! The sea has taught you much.", 2);
        // The later speaker is seen. The earlier caption is hidden, not dropped, and comes back
        // when the other one is removed.
        Assert.Equal("b", Seen().Single().Caption.Speaker);

        manager.RemoveCaptions(manager.GetActiveCaptionsBySpeaker("b"));
        world.Run(0.3f);
        Assert.Equal("a", Seen().Single().Caption.Speaker);

        // A hidden card still exists, so the opacity of its text decides whether it counts as
        // seen.
        static IEnumerable<CaptionBoxController> Seen() => Cards.Where(static c => c.GetBelow<Engine.Text>().Color.a > 0f);
    }

    [Fact]
    public void OneWhoGoesOnKeepsTheCard()
    {
        Speak("a", "first", 0);
        var card = Cards.Single();
        int closed = 0;
        // Counts closings, so that a card closed and opened again between the two looks would be
        // noticed too.
        card.OnFullyClosed += _ => closed++;
        Speak("a", "and then", 0);
        Assert.Same(card, Cards.Single());
        Assert.Equal(("and then", 0), (card.Caption.Text, closed));
    }
}
