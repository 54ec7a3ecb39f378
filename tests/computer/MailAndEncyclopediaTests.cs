/*
 * Works the mail and encyclopedia programs on a TestDesk, clicking their widgets and typing, and
 * checks the text, the visible parts and what is printed. The constructor opens the scene, builds
 * the desk and copies a printer, which it connects to the desk's operating system after one step.
 * Tests find widgets by path or through AllBelow, and read them with Words and IsShown. Mail
 * records and unlocked entries live in their managers, so a test can change them while a program
 * is open.
 */
using QuillfenVR.UI;

namespace Tidewick.Tests.Computer;

/// <summary>The programs in which the player reads, writes and prints.</summary>
public sealed class MailAndEncyclopediaTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly TestDesk desk;
    private readonly ItemPrinterController printer;

    public MailAndEncyclopediaTests()
    {
        Resort.Open("Square");
        desk = new TestDesk(world);
        printer = Assets.Load<ItemPrinterController>("Computer/Printer").Copy(new Vector3(0f, 20f, 0f), Quaternion.Identity);
        world.Step();
        desk.OS.ConnectHardware(printer, 0);
    }

    public void Dispose() => world.Dispose();

    private static string Words(Component program, string path) => program.Transform.Find(path).Get<Engine.Text>().Value;
    private static bool IsShown(Component program, string path) => program.Transform.Find(path).SceneObject.ActiveInHierarchy;

    [Fact]
    public void AnEmailIsReadAnsweredAndGone()
    {
        var records = EmailManager.Instance.GetAllEmailRecords();
        var mail = desk.Run<ComputerProgram_Email>("email");
        // Looks the lines up anew at each call, because the list grows as mails arrive and shrinks
        // when one is answered.
        Widget_EmailEntry[] Lines() => mail.AllBelow<Widget_EmailEntry>();
        Assert.Equal(["MissingLunch", "YouHaveMail"], Lines().Select(static l => l.EmailRecord.EmailDataName));
        for (int i = 0; i < 3; i++) EmailManager.Instance.SendNextEmailToPlayer();
        Assert.Equal(5, Lines().Length);

        // Coral sends a hat.
        desk.Click(Lines()[0].Button);
        world.Run(0.3f);
        Assert.Equal("He needs a hat. Obviously.", Words(mail, "Thread/Subject"));
        desk.Click(mail.Transform.Find("Thread/Attachment/Print"));
        Assert.True(printer.IsPrintingItem && records[^1].WasAttachmentDownloaded && !IsShown(mail, "Thread/Attachment"));

        desk.Type("1"); // there is only one way to begin
        desk.Type("00"); // too fast for two
        // Neither zero was taken: keys that follow too soon after one that chose are dropped, so
        // the text stops after the greeting and the mark for the next words.
        Assert.Equal("Dear Coral,\n<b><color=red>_</color></b>", Words(mail, "Thread/Compose/Words"));
        Assert.False(IsShown(mail, "Thread/Send"));
        world.Run(0.3f);
        desk.Type("1");
        world.Run(0.3f);
        desk.Click(mail.Transform.Find("Thread/Compose/Entry/Choices/Zero"));
        world.Run(0.4f);
        desk.Click(mail.Transform.Find("Thread/Send"));
        // A second click while the reply goes out must change nothing.
        desk.Click(mail.Transform.Find("Thread/Send"));
        Assert.Equal("Dear Coral,\nGlitter goes with nothing. Wear more. I wear my hat on my head.", records[^1].Reply);
        world.Run(1.1f);
        // Sending takes about a second, after which the answered mail has left the list: five
        // lines become four.
        Assert.Equal(4, Lines().Length);

        desk.Click(Lines()[^1].Button);
        world.Run(0.3f);
        desk.Type("0");
        world.Run(0.3f);
        desk.Click(mail.Transform.Find("Thread/Back"));
        Assert.Equal(("", 4), (Words(mail, "Thread/Compose/Words"), Lines().Length)); // an unfinished reply is forgotten
    }

    [Fact]
    public void WhoOpensAnEmailWhileAReplyGoesOutMayReadIt()
    {
        var mail = desk.Run<ComputerProgram_Email>("email");
        desk.Click(mail.AllBelow<Widget_EmailEntry>()[0].Button);
        // Goes on choosing until the reply is complete and can be sent. The pause keeps a key from
        // being dropped as too fast, and ten tries end the loop if Send doesn't appear.
        for (int i = 0; i < 10 && !IsShown(mail, "Thread/Send"); i++)
        {
            world.Run(0.3f);
            desk.Type("0");
        }
        desk.Click(mail.Transform.Find("Thread/Send"));
        desk.Click(mail.Transform.Find("Thread/Back"));
        desk.Click(mail.AllBelow<Widget_EmailEntry>()[0].Button);
        // Longer than sending takes, so if its end threw the player back to the list, that would
        // have happened by now.
        world.Run(1.2f);
        Assert.True(IsShown(mail, "Thread"));
    }

    [Fact]
    public void TheEncyclopediaShowsWhatThePlayerHasMet()
    {
        var all = EncyclopediaManager.Instance;
        var printed = new List<string>();
        var book = desk.Run<ComputerProgram_Encyclopedia>("encyclopedia");
        book.OnCreatedCollectionItem += (_, item) => printed.Add(item.Data.Name);
        Assert.Equal("Completeness: 0%", Words(book, "Directory/Share"));

        // Sections lie in alphabetical order, so P minus A gives index 15.
        desk.Click(book.AllBelow<Widget_EncyclopediaSectionButton>()['P' - 'A'].Button);
        Assert.True(IsShown(book, "Section/Empty"));
        // The section is already open, so it has to fill itself when entries are unlocked, not
        // just when it is entered.
        foreach (var entry in all.GetAllEntries().Where(static e => e.worldItemData.ItemFullName[0] == 'P')) all.SetEntryUnlocked(entry.worldItemData, true);
        world.Step(2);
        string First() => book.AllBelow<Widget_EncyclopediaEntryButton>()[0].Entry.worldItemData.Name;
        Assert.Equal(("Packet", false, true), (First(), IsShown(book, "Section/Empty"), IsShown(book, "Section/Bar")));

        // Drags the grid to its end.
        desk.PointAt(book.Transform.Find("Section/Bar/Track"));
        desk.Hold(true);
        // Moving with the button held is a drag, and the 1.5 seconds give the grid time to follow.
        desk.PointAt(book.Transform.Find("Section/Bar/Down"));
        world.Run(1.5f);
        desk.Hold(false);
        Assert.NotEqual("Packet", First());
        var last = book.AllBelow<Widget_EncyclopediaEntryButton>()[^1];
        // Min.y is the lower edge of the button relative to its position, so the last entry's
        // bottom has to stay above the mark.
        Assert.True(last.Transform.Position.y + last.Button.HitBounds.Min.y > book.Transform.Find("Section/Below").Position.y + 0.31f); // all of it is in view
        desk.Click(book.Transform.Find("Section/Back"));
        desk.Click(book.AllBelow<Widget_EncyclopediaSectionButton>()['P' - 'A'].Button);
        world.Step(30);
        Assert.Equal("Packet", First()); // from the top again

        desk.Click(book.AllBelow<Widget_EncyclopediaEntryButton>()[1].Button);
        Assert.Equal(("Paddle", true), (Words(book, "Entry/Name"), IsShown(book, "Entry/Print")));
        desk.Click(book.Transform.Find("Entry/Print"));
        desk.Click(book.Transform.Find("Entry/Print")); // it is busy
        Assert.Equal(["Paddle"], printed);
    }

    [Fact]
    public void APrintedPhotoShowsSomething()
    {
        EncyclopediaManager.Instance.SetEntryUnlocked(Assets.Load<QuillfenVR.WorldItemData>("Photos/CameraPicture"), true);
        var book = desk.Run<ComputerProgram_Encyclopedia>("encyclopedia");
        CameraPicture photo = null;
        book.OnCreatedCollectionItem += (_, item) => photo = item.GetPropertyItem<CameraPicture>();
        desk.Click(book.AllBelow<Widget_EncyclopediaSectionButton>()['P' - 'A'].Button);
        world.Step(2);
        desk.Click(book.AllBelow<Widget_EncyclopediaEntryButton>()[0].Button);
        desk.Click(book.Transform.Find("Entry/Print"));
        Assert.NotNull(photo.PictureTexture);
    }

    [Fact]
    public void WhoLeavesASectionBeforeItIsFullCanOpenAnother()
    {
        foreach (var entry in EncyclopediaManager.Instance.GetAllEntries()) EncyclopediaManager.Instance.SetEntryUnlocked(entry.worldItemData, true);
        var book = desk.Run<ComputerProgram_Encyclopedia>("encyclopedia");
        UIButton SectionOf(char letter) => book.AllBelow<Widget_EncyclopediaSectionButton>()[letter - 'A'].Button;
        desk.Click(SectionOf('S'));
        // Back comes right after the click, before the entries of S are all there; what is left of
        // that filling must not turn up under P.
        desk.Click(book.Transform.Find("Section/Back"));
        desk.Click(SectionOf('P'));
        world.Step(60);
        Assert.Equal("Packet", book.AllBelow<Widget_EncyclopediaEntryButton>()[0].Entry.worldItemData.Name);
    }
}
