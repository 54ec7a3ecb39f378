/*
 * Runs the computer's programs through a TestDesk, mostly by pointing, clicking and typing as a
 * guest would. The constructor sets up the goal manager and a started computer, so a test begins
 * by running its program by file name. Components are found by their path below the program, and
 * simulated time has to pass between input and result wherever a program animates or loads. The
 * tests cover window order, redrawing, captchas, browser history, the quiz and the card game.
 */
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

namespace Tidewick.Tests.Computer;

public sealed class ProgramTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly TestDesk desk;

    public ProgramTests()
    {
        // This comes before the desk because the TestDesk constructor already starts the computer
        // and runs it for several seconds.
        new SceneObject("Goals").Add<GoalManager>();
        desk = new TestDesk(world);
    }

    public void Dispose() => world.Dispose();

    private static T Below<T>(ComputerProgram program, string path) where T : Component => program.Transform.Find(path).Get<T>();

    private void Click(ComputerProgram program, string path)
    {
        desk.Click(Below<UIButton>(program, path));
        // Two more steps follow the click, so that its consequences have arrived when the caller
        // looks.
        world.Step(2);
    }

    [Fact]
    public void ProgramsCoverEachOtherAndUncover()
    {
        var quiz = desk.Run<ComputerProgram_Quiz>("quiz");
        var web = desk.Run<ComputerProgram_WebBrowser>("web");
        var root = desk.Screen.Container;
        Assert.Equal((false, true), (Shows(quiz), Shows(web)));
        desk.Click(web.TitleBar.CloseButton);
        Assert.Equal((true, false, false), (Shows(quiz), Shows(web), web.IsRunning));

        // A program counts as shown if its main container is a direct child of the screen's root;
        // a covered program keeps running but is taken out of there.
        bool Shows(ComputerProgram program) => Enumerable.Range(0, root.ChildElementCount).Any(i => root.GetChildElement(i) == program.MainUIContainer);
    }

    [Fact]
    public void DrawsOnlyWhatHasChanged()
    {
        desk.Run<ComputerProgram_Quiz>("quiz");
        // The first second lets drawing after the start settle; the next one must then add nothing
        // to the count.
        world.Run(1f);
        int drawn = desk.Screen.DrawCount;
        world.Run(1f);
        Assert.Equal(drawn, desk.Screen.DrawCount);
        desk.PointAt(desk.OS.GetProgram("quiz").TitleBar.CloseButton);
        Assert.True(desk.Screen.DrawCount > drawn);
    }

    [Fact]
    public void OnlyAGuestSolvesThePuzzles()
    {
        var doctor = desk.Run<ComputerProgram_FloppyEditor>("diskdoctor");
        // The proof page is opened by switching objects directly, which skips the steps that would
        // normally lead a guest there.
        Below<UIContainer>(doctor, "Main").SceneObject.SetActive(false);
        Below<UIContainer>(doctor, "Proof").SceneObject.SetActive(true);
        Solves("Box", "Box/Square");
        Fails("Faces", "Faces/Coral");
        Solves("Faces", "Faces/Gull");
        Fails("Code", "Code/Submit");
        // Code is still the active captcha after the failed try. The backspace takes the last
        // digit from 10111 and the 0 follows, so 10110 is submitted.
        foreach (char key in "10111\b0") Below<Captcha>(doctor, "Proof/Code").ProcessKeyDown(key);
        Solves("Code", "Code/Submit");

        void Fails(string captcha, string button) => Assert.False(Try(captcha, button));
        void Solves(string captcha, string button) => Assert.True(Try(captcha, button));

        bool Try(string name, string button)
        {
            var captcha = Below<Captcha>(doctor, $"Proof/{name}");
            bool isSolved = false;
            captcha.OnCompleted += Solved;
            // The other captchas are switched off so that the one under test stands alone.
            foreach (var other in doctor.AllBelow<Captcha>(includeInactive: true)) other.SceneObject.SetActive(other == captcha);
            world.Step(2);
            Click(doctor, $"Proof/{button}");
            world.Run(1.2f);
            // The handler is removed because the same captcha may be tried again, as Faces and
            // Code are, and each try must count its own completion.
            captcha.OnCompleted -= Solved;
            return isSolved;

            void Solved(Captcha solved) => isSolved = true;
        }
    }

    [Fact]
    public void TheWebRemembersTheWay()
    {
        var web = desk.Run<ComputerProgram_WebBrowser>("web");
        Assert.Null(web.CurrentPage);
        Click(web, "Terms/Agree");
        // The history becomes tide, snow, sand, and the capitals in the address make no
        // difference. Going back twice from sand therefore ends at tide.
        web.GoToPage("SNOW.wick");
        web.GoToPage("sand.wick");
        world.Run(4f);
        Click(web, "Toolbar/Back");
        Click(web, "Toolbar/Back");
        Assert.Equal("tide.wick", web.CurrentPage.Address);
        // Snow is already the next entry, so visiting it keeps what lies beyond. If the visit cut
        // the history off, the On button could not reach sand.
        web.GoToPage("snow.wick"); // which follows anyway
        Click(web, "Toolbar/On");
        Assert.Equal("sand.wick", web.CurrentPage.Address);
        Click(web, "Toolbar/Address");
        world.Run(0.3f);
        Click(web, "List/4");
        Assert.Equal("work.wick", web.CurrentPage.Address);
        world.Run(4f);
        Click(web, "Pages/Work/Error/Home");
        Assert.Equal("tide.wick", web.CurrentPage.Address);
    }

    [Theory] // answers, result
    [InlineData("000", "Lemonade")]
    [InlineData("101", "Cocoa")]
    [InlineData("111", "Coffee")]
    public void AnswersLeadToAResult(string answers, string result)
    {
        var quiz = desk.Run<ComputerProgram_Quiz>("quiz");
        Click(quiz, "Home/1");
        foreach (char answer in answers)
        {
            // The quiz needs this pause before it takes an answer, and once more after the last
            // answer before the result is read.
            world.Run(1.2f);
            desk.Type(answer);
        }
        world.Run(1.2f);
        Assert.Equal(result, Below<Engine.Text>(quiz, "Result/Name").Value);
    }

    [Fact]
    public void CardsGoToTheirSuit()
    {
        var game = desk.Run<ComputerProgram_CardGame>("cards");
        int all = game.CardsLeft;
        var stacks = game.AllBelow<ComputerPlayingCardStackController>();
        var deck = stacks.Single(s => s.StackSize == all);
        // Sorted from left to right, the index of a place equals the suit number it accepts.
        var places = stacks.Where(s => s != deck).OrderBy(s => s.Transform.Position.x).ToArray();
        int suit = deck.TopCard.Info.Suit;
        // With suit 3, (3 + 1) % 4 gives place 0, so the index stays within the four places and is
        // still wrong.
        Drag(places[(suit + 1) % 4]); // the wrong one: it flies back
        Assert.Equal(all, game.CardsLeft);
        while (game.CardsLeft > 0) Drag(places[deck.TopCard.Info.Suit]);
        Assert.All(places, static s => Assert.Equal(6, s.StackSize));
        world.Step(2);
        Click(game, "Over/Again");
        Assert.Equal(all, game.CardsLeft);

        void Drag(ComputerPlayingCardStackController to)
        {
            desk.PointAt(deck.TopCard);
            desk.Hold(true);
            desk.PointAt(to);
            desk.Hold(false);
            // The card needs this time to land or fly back before the next drag asks for the
            // deck's top card.
            world.Run(0.3f);
        }
    }
}
